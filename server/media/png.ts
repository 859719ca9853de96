import {crc32, deflateSync} from 'node:zlib';

export type Colour = [red: number, green: number, blue: number];

export const colour = (hex: string): Colour =>
  [1, 3, 5].map(at => parseInt(hex.slice(at, at + 2), 16)) as Colour;
export const mix = (from: Colour, to: Colour, part: number): Colour => {
  const share = Math.min(1, Math.max(0, part));
  return [
    from[0] + (to[0] - from[0]) * share,
    from[1] + (to[1] - from[1]) * share,
    from[2] + (to[2] - from[2]) * share,
  ];
};

/** Returns a PNG image. `pixel` returns the colour of each point. */
export function png(width: number, height: number, pixel: (x: number, y: number) => Colour): Buffer {
  const row = 1 + width * 3;
  const data = Buffer.alloc(row * height);
  for (let y = 0; y < height; y++) {
    // Filter type 1: each pixel is stored as the difference to its left neighbour. This compresses smooth
    // pictures well.
    data[y * row] = 1;
    let before: Colour = [0, 0, 0];
    for (let x = 0; x < width; x++) {
      const at = y * row + 1 + x * 3;
      const [red, green, blue] = pixel(x, y);
      const now: Colour = [Math.round(red), Math.round(green), Math.round(blue)];
      for (let part = 0; part < 3; part++) data[at + part] = now[part] - before[part];
      before = now;
    }
  }
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, 2, 0, 0, 0], 8);
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(data, {level: 4})),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

function chunk(type: string, data: Buffer): Buffer {
  const content = Buffer.concat([Buffer.from(type), data]);
  const length = Buffer.alloc(4);
  length.writeUInt32BE(data.length);
  const sum = Buffer.alloc(4);
  sum.writeUInt32BE(crc32(content));
  return Buffer.concat([length, content, sum]);
}

/** Replaces `Math.hypot`, which is several times slower. This function is called for every pixel. */
export const length = (x: number, y: number) => Math.sqrt(x * x + y * y);
