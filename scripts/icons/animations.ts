// Converts the animated SVG files in ./animations to GIF files: npx tsx scripts/icons/animations.ts
// The GIF files are committed, so that building the app doesn't need this script.
import {mkdirSync, readdirSync, readFileSync, writeFileSync} from 'node:fs';
import {join} from 'node:path';
import CanvasKitInit from 'canvaskit-wasm';
import {applyPalette, GIFEncoder, quantize} from 'gifenc';
import {chromium} from 'playwright-core';

const SOURCES = join(__dirname, 'animations');
const TARGET = join(__dirname, '../../src/native/assets/gifs');
const SCALE = 2;
const FRAME_MS = 60;
const COLORS = 64;

async function build() {
  const kit = await CanvasKitInit();
  const browser = await chromium.launch({executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium'});
  try {
    const page = await browser.newPage({deviceScaleFactor: SCALE});
    for (const file of readdirSync(SOURCES)) {
      const drawing = readFileSync(join(SOURCES, file), 'utf8');
      const lengthMs = Number(/dur="([\d.]+)s"/.exec(drawing)![1]) * 1000;
      await page.setContent(`<style>body{margin:0}svg{display:block}</style>${drawing}`);
      const gif = GIFEncoder();
      let palette: number[][] | undefined;
      for (let time = 0; time < lengthMs; time += FRAME_MS) {
        await page.evaluate(seconds => {
          const svg = document.querySelector('svg')!;
          svg.pauseAnimations();
          svg.setCurrentTime(seconds);
        }, time / 1000);
        const image = kit.MakeImageFromEncoded(await page.locator('svg').screenshot())!;
        const [width, height] = [image.width(), image.height()];
        const pixels = image.readPixels(0, 0, {
          width,
          height,
          colorType: kit.ColorType.RGBA_8888,
          alphaType: kit.AlphaType.Unpremul,
          colorSpace: kit.ColorSpace.SRGB,
        }) as Uint8Array;
        // All frames use the colours of the first one.
        const first = !palette;
        palette ??= quantize(pixels, COLORS);
        gif.writeFrame(applyPalette(pixels, palette), width, height, {
          palette: first ? palette : undefined,
          delay: FRAME_MS,
        });
        image.delete();
      }
      gif.finish();
      mkdirSync(TARGET, {recursive: true});
      writeFileSync(join(TARGET, file.replace(/\.svg$/, '.gif')), gif.bytes());
    }
  } finally {
    await browser.close();
  }
}

void build();
