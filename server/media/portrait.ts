import {colour, length, mix, png, type Colour} from './png';

interface Look {
  back: [string, string];
  skin: string;
  hair: string;
  shirt: string;
  style: 'short' | 'long' | 'bun' | 'curly' | 'scarf' | 'bald';
  beard?: boolean;
  glasses?: boolean;
}

const LOOKS: Look[] = [
  {back: ['#FFE3C2', '#FFB88A'], skin: '#E8B38E', hair: '#3B2A20', shirt: '#2F5D8C', style: 'short'},
  {back: ['#D9ECFF', '#9CC6F5'], skin: '#F3C9A9', hair: '#8A4B2A', shirt: '#E4572E', style: 'long'},
  {back: ['#E6DDFF', '#B9A3F2'], skin: '#8D5A3B', hair: '#1C1512', shirt: '#F2C14E', style: 'curly'},
  {back: ['#D4F5E4', '#8ED9B4'], skin: '#D9A07A', hair: '#2A6F97', shirt: '#1B4965', style: 'scarf'},
  {
    back: ['#FFE0E6', '#F5A3B5'],
    skin: '#F0C6A4',
    hair: '#1F1A1A',
    shirt: '#5B8E7D',
    style: 'bun',
    glasses: true,
  },
  {
    back: ['#E3EDD3', '#B4CE8B'],
    skin: '#C98F66',
    hair: '#20170F',
    shirt: '#7A4E9C',
    style: 'short',
    beard: true,
  },
  {
    back: ['#FFF0C9', '#F7CF6B'],
    skin: '#F5D0B5',
    hair: '#D9A441',
    shirt: '#3D5A80',
    style: 'long',
    glasses: true,
  },
  {
    back: ['#D6F2F5', '#86CBD6'],
    skin: '#A8714C',
    hair: '#2B1D14',
    shirt: '#F4F1DE',
    style: 'bald',
    beard: true,
  },
  {back: ['#F0E0D2', '#D1A98A'], skin: '#F1C7A6', hair: '#B5532B', shirt: '#2A9D8F', style: 'curly'},
  {
    back: ['#DFE5F7', '#A2B3E3'],
    skin: '#EBC09B',
    hair: '#5A5D66',
    shirt: '#8D2F3C',
    style: 'short',
    glasses: true,
  },
  {back: ['#FBE1F2', '#E29CCB'], skin: '#6F432B', hair: '#150F0D', shirt: '#EE8959', style: 'bun'},
  {
    back: ['#E2F4D8', '#9BD08A'],
    skin: '#EDBE97',
    hair: '#6B4226',
    shirt: '#264653',
    style: 'short',
    beard: true,
  },
];

const pictures = new Map<number, Buffer>();

/** Returns a drawn portrait. Each number gives another face. After the last face they repeat. */
export function portrait(look: number): Buffer {
  const at = look % LOOKS.length;
  const known = pictures.get(at) ?? draw(LOOKS[at]);
  pictures.set(at, known);
  return known;
}

const SIZE = 192;

/** One pixel of the portrait. Lengths are fractions of the picture's width, and `x` is 0 in the middle. */
class Brush {
  readonly side = Math.abs(this.x);
  constructor(
    readonly x: number,
    readonly y: number,
    public colour: Colour,
  ) {}

  /** Paints over the pixel if it lies inside a shape, where `distance` is negative. The edge is soft. */
  lay(what: Colour, distance: number, strength = 1) {
    const cover = Math.min(1, 0.5 - distance * SIZE) * strength;
    if (cover > 0) this.colour = cover === 1 ? what : mix(this.colour, what, cover);
  }
  oval(cx: number, cy: number, rx: number, ry: number) {
    return (length((this.x - cx) / rx, (this.y - cy) / ry) - 1) * Math.min(rx, ry);
  }
}

function draw(look: Look): Buffer {
  const [top, bottom] = look.back.map(colour);
  const [skin, hair, shirt, dark] = [look.skin, look.hair, look.shirt, '#2B2324'].map(colour);
  const shade = mix(skin, [90, 40, 30], 0.22);
  const glass = colour('#3A3F4B');

  return png(SIZE, SIZE, (px, py) => {
    const brush = new Brush((px + 0.5) / SIZE - 0.5, (py + 0.5) / SIZE, mix(top, bottom, (py + 0.5) / SIZE));
    const {x, y, side} = brush;

    if (look.style === 'long')
      brush.lay(hair, Math.min(brush.oval(0, 0.43, 0.235, 0.27), box(side, y, 0.235, 0.43, 0.74)));
    if (look.style === 'curly')
      brush.lay(hair, brush.oval(0, 0.37, 0.27 + Math.sin(Math.atan2(y - 0.37, x) * 11) * 0.012, 0.25));
    if (look.style === 'bun') brush.lay(hair, brush.oval(0, 0.13, 0.085, 0.075));
    if (look.style === 'scarf')
      brush.lay(hair, Math.min(brush.oval(0, 0.44, 0.235, 0.29), brush.oval(0, 0.74, 0.25, 0.16)));

    brush.lay(shirt, brush.oval(0, 1.06, 0.4, 0.32));
    if (look.style !== 'scarf') {
      brush.lay(shade, box(side, y, 0.07, 0.55, 0.76));
      brush.lay(skin, brush.oval(0, 0.76, 0.1, 0.055));
      brush.lay(skin, brush.oval(0.172, 0.46, 0.03, 0.045));
      brush.lay(skin, brush.oval(-0.172, 0.46, 0.03, 0.045));
    }
    brush.lay(skin, brush.oval(0, 0.45, 0.17, 0.215));

    if (look.beard)
      brush.lay(hair, Math.max(brush.oval(0, 0.47, 0.172, 0.215), 0.53 - y + side * 0.15), 0.92);
    if (look.style === 'scarf')
      brush.lay(hair, Math.max(brush.oval(0, 0.4, 0.2, 0.21), y - 0.29 - side * side * 4));
    else if (look.style !== 'bald') {
      const fringe = look.style === 'long' ? 0.3 + x * 0.25 + side * 0.35 : 0.3 + side * side * 3.4;
      brush.lay(hair, Math.max(brush.oval(0, 0.38, 0.188, 0.185), y - fringe));
    }

    brush.lay(dark, brush.oval(0.067, 0.445, 0.0145, 0.018));
    brush.lay(dark, brush.oval(-0.067, 0.445, 0.0145, 0.018));
    brush.lay(
      mix(hair, dark, 0.4),
      Math.max(Math.abs(y - 0.4 - (side - 0.067) ** 2 * 4) - 0.006, Math.abs(side - 0.067) - 0.032),
    );
    brush.lay(shade, Math.max(Math.abs(y - 0.505 + x * x * 10) - 0.005, side - 0.018));
    const smile = Math.abs(length(x, y - 0.5) - 0.075) - 0.0065;
    brush.lay(look.beard ? colour('#F6E4DC') : colour('#A3423C'), Math.max(smile, 0.548 - y));
    brush.lay(colour('#F08A7B'), brush.oval(0.105, 0.515, 0.03, 0.022), 0.25);
    brush.lay(colour('#F08A7B'), brush.oval(-0.105, 0.515, 0.03, 0.022), 0.25);
    if (look.glasses) {
      brush.lay(glass, Math.abs(length(side - 0.068, y - 0.447) - 0.046) - 0.005);
      brush.lay(glass, Math.max(Math.abs(y - 0.44) - 0.004, side - 0.024));
    }
    return brush.colour;
  });
}

function box(side: number, y: number, half: number, from: number, to: number) {
  return Math.max(side - half, from - y, y - to);
}
