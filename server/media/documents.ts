const RATE = 8000;
const HEADER = 44;
export const voiceClipSize = (seconds: number) => HEADER + Math.round(seconds * RATE);

/** Returns a WAV file with a short melody that sounds a little like a voice. */
export function voiceClip(seconds: number, pitch = 180): Buffer {
  const length = Math.round(seconds * RATE);
  const sound = Buffer.alloc(HEADER + length);
  sound.write('RIFF', 0);
  sound.writeUInt32LE(HEADER - 8 + length, 4);
  sound.write('WAVEfmt ', 8);
  sound.writeUInt32LE(16, 16);
  sound.writeUInt16LE(1, 20); // uncompressed samples
  sound.writeUInt16LE(1, 22); // one channel
  sound.writeUInt32LE(RATE, 24);
  sound.writeUInt32LE(RATE, 28);
  sound.writeUInt16LE(1, 32);
  sound.writeUInt16LE(8, 34);
  sound.write('data', 36);
  sound.writeUInt32LE(length, 40);
  let phase = 0;
  for (let at = 0; at < length; at++) {
    const time = at / RATE;
    const syllable = Math.max(0, Math.sin(time * 11)) * (0.6 + 0.4 * Math.sin(time * 1.7));
    phase += (2 * Math.PI * (pitch + 40 * Math.sin(time * 2.3) + 25 * Math.sin(time * 5.1))) / RATE;
    sound[HEADER + at] =
      128 + 60 * syllable * (Math.sin(phase) + 0.4 * Math.sin(2 * phase) + 0.2 * Math.sin(3 * phase));
  }
  return sound;
}

/** Returns a PDF with one page: a heading and lines of text. */
export function pdf(title: string, lines: string[]): Buffer {
  const safe = (text: string) => text.replace(/[\\()]/g, '\\$&').replace(/[^\x20-\x7e]/g, '-');
  const text = [
    `BT /F1 22 Tf 60 760 Td (${safe(title)}) Tj ET`,
    ...lines.map((line, at) => `BT /F2 12 Tf 60 ${720 - at * 20} Td (${safe(line)}) Tj ET`),
  ].join('\n');
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R /F2 6 0 R >> >> >>',
    `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica-Bold >>',
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ];
  let file = '%PDF-1.4\n';
  const offsets = objects.map((object, at) => {
    const offset = file.length;
    file += `${at + 1} 0 obj\n${object}\nendobj\n`;
    return offset;
  });
  const start = file.length;
  const entries = offsets.map(offset => `${String(offset).padStart(10, '0')} 00000 n \n`).join('');
  file += `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${entries}`;
  file += `trailer << /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${start}\n%%EOF\n`;
  return Buffer.from(file, 'latin1');
}
