const MEDIA_WORDS = [
  ['image', 'image'],
  ['audio', 'audio'],
  ['attachment', 'file'],
  ['video', 'video'],
];

/** Returns the number of attachments of each type, such as " 2 images 1 file ". */
export function getAttachmentCount(components?: readonly {componentType?: string}[] | null): string {
  return MEDIA_WORDS.map(([type, word]) => {
    const count = components?.filter(({componentType}) => componentType === type).length ?? 0;
    if (count === 0) return '';
    return count === 1 ? ` 1 ${word} ` : ` ${count} ${word}s`;
  }).join('');
}

type ByteCount = number | string | null | undefined;

const sizeText = (bytes: ByteCount, unit: number, name: string) =>
  `${((Number(bytes) || 0) / unit).toFixed(2)} ${name}`;

export const getFileKilobyteSize = (bytes: ByteCount) => sizeText(bytes, 1024, 'kb');
/** Uses kB for small files, which would otherwise be shown as "0.00 MB". */
export const getPrettifiedFileSize = (bytes: ByteCount) =>
  Number(bytes) < 0.1 * 1024 * 1024 ? sizeText(bytes, 1024, 'kB') : sizeText(bytes, 1024 * 1024, 'MB');
