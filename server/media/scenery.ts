import {colour, length, mix, png, type Colour} from './png';

const SCENES = {
  sunset: {
    sky: ['#2E3A6E', '#F08A5D', '#FFD29D'],
    sun: '#FFF3D6',
    hills: ['#B86B77', '#7B4B73', '#4A335C', '#251F3D'],
  },
  morning: {
    sky: ['#6FB1E8', '#BFE0F5', '#FDF3DF'],
    sun: '#FFFFFF',
    hills: ['#A9C9C4', '#6FA39B', '#3F7A6E', '#1E4D45'],
  },
  coast: {
    sky: ['#1F7BB6', '#7CC6E6', '#E4F5F7'],
    sun: '#FFF7C9',
    hills: ['#8EC3D4', '#4C9FBE', '#2A7A9E', '#E9CF9C'],
  },
  dusk: {
    sky: ['#141C3A', '#4B3F72', '#C9709B'],
    sun: '#FFE1EC',
    hills: ['#5B4A82', '#3D3566', '#272449', '#14142B'],
  },
} as const;
export type Scene = keyof typeof SCENES;

const pictures = new Map<string, Buffer>();
const remembered = (name: string, make: () => Buffer): Buffer => {
  const known = pictures.get(name) ?? make();
  pictures.set(name, known);
  return known;
};

/** Returns a picture of hills under a low sun. */
export function scenery(scene: Scene, width = 720, height = 480): Buffer {
  return remembered(`${scene} ${width}`, () => {
    const {sky, sun, hills} = SCENES[scene];
    const [high, middle, low] = sky.map(colour);
    const layers = hills.map(colour);
    const light = colour(sun);
    const scale = width / 720;
    const ridges = layers.map((_, layer) =>
      Array.from({length: width}, (__, px) => {
        const x = px / scale;
        const wave =
          Math.sin(x / (90 - layer * 12) + layer * 2.1) + Math.sin(x / (37 - layer * 4) + layer) * 0.4;
        return (230 + layer * 62 + wave * (26 - layer * 3)) * scale;
      }),
    );
    return png(width, height, (x, y) => {
      for (let layer = layers.length - 1; layer >= 0; layer--) {
        const depth = y - ridges[layer][x];
        if (depth > 0) return mix(layers[layer], low, Math.max(0, 0.22 - depth / (320 * scale)));
      }
      const part = y / (290 * scale);
      const air: Colour =
        part < 0.55 ? mix(high, middle, part / 0.55) : mix(middle, low, (part - 0.55) / 0.45);
      const away = length(x - 500 * scale, y - 175 * scale) / scale;
      return mix(air, light, away < 34 ? 1 : away < 35 ? 35 - away : Math.max(0, 0.42 - away / 420));
    });
  });
}

export function chartPicture(width = 720, height = 480): Buffer {
  return remembered(`chart ${width}`, () => {
    const columns = [0.32, 0.41, 0.38, 0.52, 0.58, 0.55, 0.68, 0.81];
    const [paper, line, from, to] = ['#FBFCFE', '#E6EAF2', '#8FB4FF', '#3F6FE8'].map(colour);
    return png(width, height, (px, py) => {
      const [x, y] = [px / width, py / height];
      const column = Math.floor((x - 0.08) / 0.107);
      const inside = (x - 0.08) / 0.107 - column;
      const rises = columns[column] ?? 0;
      const isColumn = inside > 0.2 && inside < 0.8 && y < 0.9 && y > 0.9 - rises * 0.85;
      if (isColumn) return mix(from, to, (0.9 - y) / 0.8);
      return Math.abs(((y - 0.9) / 0.16) % 1) < 0.012 && x > 0.06 && x < 0.94 ? line : paper;
    });
  });
}
