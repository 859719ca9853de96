// Creates the app's icon font and its definition from open-source icons: npx tsx scripts/icons/font.ts
// Both files are committed, so that building the app doesn't need this script.
import {readFileSync, writeFileSync} from 'node:fs';
import {join} from 'node:path';
import CanvasKitInit, {type CanvasKit, type Path} from 'canvaskit-wasm';
import * as prettier from 'prettier';
import svg2ttf from 'svg2ttf';
import {GLYPHS} from './glyphs';

const EM = 1024;
const BASELINE_PERCENT = 6.25;
const DESCENT = (EM * BASELINE_PERCENT) / 100;
const GRID = 24; // the icons are drawn on 24 by 24
const STROKE_WIDTH = 1.85;
const FIRST_FREE_CODE = 0xea0a;
const FIRST_FREE_ORDER = 549;
const FAMILY = 'Icomoon';
const FONTS = join(__dirname, '../../src/native/assets/fonts');
const ICONS = join(__dirname, '../../node_modules/@tabler/icons/icons');

const readPicture = (picture: string) =>
  readFileSync(
    picture.startsWith('glyphs/') ? join(__dirname, `${picture}.svg`) : join(ICONS, `${picture}.svg`),
    'utf8',
  );

/**
 * Returns the paths of an icon. Lines are converted to filled outlines, because a font can't contain lines.
 */
function outlines(kit: CanvasKit, picture: string): Path[] {
  const isStroked = picture.startsWith('outline/');
  return [...readPicture(picture).matchAll(/<path([^>]*?)\/>/g)]
    .map(([, attributes]) => attributes)
    .filter(attributes => !attributes.includes('stroke="none"')) // the invisible frame of each icon
    .map(attributes => {
      const path = kit.Path.MakeFromSVGString(/\bd="([^"]+)"/.exec(attributes)![1])!;
      return isStroked
        ? path.stroke({width: STROKE_WIDTH, cap: kit.StrokeCap.Round, join: kit.StrokeJoin.Round})!
        : path;
    });
}

/** Combines the paths into one without overlaps. It has to be filled with the even-odd rule. */
function united(kit: CanvasKit, paths: Path[]): Path {
  const sum = new kit.Path();
  for (const path of paths) {
    const next = path.copy();
    next.simplify();
    // If two paths don't touch, Skia copies them unchanged. So both must use the same rule for holes.
    next.setFillType(kit.FillType.EvenOdd);
    sum.setFillType(kit.FillType.EvenOdd);
    sum.op(next, kit.PathOp.Union);
  }
  return sum;
}

type Point = [x: number, y: number];
interface Contour {
  start: Point;
  /**
   * The lines and curves of the outline. Each one starts where the one before ends, and contains its control
   * points (none for a line), then its end point.
   */
  segments: Point[][];
}

function contours(path: Path): Contour[] {
  return [...path.toSVGString().matchAll(/M([^M]+)/g)].map(([, data]) => {
    const [[start], ...segments] = data.split(/[LQCZ]/).map(numbers => {
      const values = (numbers.match(/-?[\d.]+(e-?\d+)?/g) ?? []).map(Number);
      return values.flatMap((x, i): Point[] => (i % 2 ? [] : [[x, values[i + 1]]]));
    });
    return {start, segments: segments.filter(points => points.length > 0)};
  });
}

const corners = ({start, segments}: Contour) => [start, ...segments.flat()];

const isClockwise = (contour: Contour) =>
  corners(contour).reduce((area, [x, y], i, all) => {
    const [nextX, nextY] = all[(i + 1) % all.length];
    return area + x * nextY - nextX * y;
  }, 0) > 0;

function reversed({start, segments}: Contour): Contour {
  const points = [start, ...segments.flat()].reverse();
  let used = 1;
  return {
    start: points[0],
    segments: segments.toReversed().map(({length}) => points.slice(used, (used += length))),
  };
}

const drawn = ({start, segments}: Contour) =>
  `M${start.join(' ')}${segments.map(points => `${' LQC'[points.length]}${points.flat().join(' ')}`).join('')}Z`;

/**
 * Returns path data in whole font units. In a font, the outline of a hole must be drawn in the opposite
 * direction to the outline around it, clockwise or anticlockwise.
 */
function pathData(kit: CanvasKit, path: Path, width: number): string {
  // Scales the path to a size of 1, because Skia then converts arcs to fewer curves. These are still precise
  // enough.
  const unit = path.copy().transform([1 / GRID, 0, (width - EM) / 2 / EM, 0, 1 / GRID, 0, 0, 0, 1]);
  const all = contours(unit).filter(contour => contour.segments.length > 1);
  const areas = all.map(contour => kit.Path.MakeFromSVGString(drawn(contour))!);
  const round = ([x, y]: Point): Point => [Math.round(x * EM), Math.round(y * EM)];
  return all
    .map((contour, i) => {
      const isHole = areas.filter((area, j) => j !== i && area.contains(...contour.start)).length % 2 === 1;
      return isClockwise(contour) === isHole ? reversed(contour) : contour;
    })
    .map(({start, segments}) =>
      drawn({start: round(start), segments: segments.map(points => points.map(round))}),
    )
    .join('');
}

/** Converts the y coordinates: in a font they count upwards from the baseline. */
const upwards = (data: string) =>
  data.replace(/(-?\d+) (-?\d+)/g, (_, x, y) => `${x} ${EM - DESCENT - Number(y)}`);

async function build() {
  const kit = await CanvasKitInit();
  const glyphs = GLYPHS.map((glyph, position) => {
    const width = glyph.width ?? EM;
    const paths = outlines(kit, glyph.picture);
    const whole = united(kit, paths);
    const layers = glyph.picture.startsWith('glyphs/') ? paths.map(path => united(kit, [path])) : [whole];
    return {
      ...glyph,
      width,
      code: glyph.code ?? FIRST_FREE_CODE + position,
      order: glyph.order ?? FIRST_FREE_ORDER + position,
      paths: layers.map(layer => pathData(kit, layer, width)),
      outline: pathData(kit, whole, width),
    };
  });

  const svgFont = `<svg xmlns="http://www.w3.org/2000/svg"><defs>
<font id="${FAMILY}" horiz-adv-x="${EM}">
<font-face font-family="${FAMILY}" units-per-em="${EM}" ascent="${EM - DESCENT}" descent="${-DESCENT}"/>
<missing-glyph horiz-adv-x="${EM}"/>
${glyphs
  .map(
    ({name, code, width, outline}) =>
      `<glyph glyph-name="${name}" unicode="&#x${code.toString(16)};" horiz-adv-x="${width}" d="${upwards(outline)}"/>`,
  )
  .join('\n')}
</font></defs></svg>`;
  writeFileSync(join(FONTS, `${FAMILY}.ttf`), svg2ttf(svgFont, {ts: 0, version: '1.0'}).buffer);

  const selection = {
    IcoMoonType: 'selection',
    icons: glyphs.map(({name, code, order, width, paths}, position) => {
      const attrs = position < 2 ? paths.map(() => ({fill: 'rgb(13, 110, 253)'})) : [];
      return {
        icon: {
          paths,
          ...(width !== EM && {width}),
          attrs,
          isMulticolor: false,
          isMulticolor2: false,
          tags: [name.replace(/^qn-/, '').replace(/[-_]/g, ' ')],
          grid: 0,
        },
        attrs,
        properties: {order, id: position, name, prevSize: 32, code},
        setIdx: 0,
        setId: 13,
        iconIdx: position,
      };
    }),
    height: EM,
    metadata: {name: FAMILY},
    preferences: {
      showGlyphs: true,
      showQuickUse: true,
      showQuickUse2: true,
      showSVGs: true,
      fontPref: {
        prefix: 'qn-',
        metadata: {fontFamily: FAMILY, majorVersion: 1, minorVersion: 0},
        metrics: {emSize: EM, baseline: BASELINE_PERCENT, whitespace: 50},
        embed: false,
      },
      imagePref: {prefix: 'icon-', png: true, useClassSelector: true, color: 0, bgColor: 16777215},
      historySize: 50,
      showCodes: true,
      gridSize: 16,
    },
  };
  const file = join(FONTS, 'iconFontSelection.json');
  writeFileSync(
    file,
    await prettier.format(JSON.stringify(selection), {
      ...(await prettier.resolveConfig(file)),
      parser: 'json',
    }),
  );
}

void build();
