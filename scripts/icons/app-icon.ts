// Draws src/native/assets/app-icon.png from app-icon.svg: npx tsx scripts/icons/app-icon.ts
import {readFileSync} from 'node:fs';
import {join} from 'node:path';
import {chromium} from 'playwright-core';

async function draw() {
  const browser = await chromium.launch({executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium'});
  try {
    const page = await browser.newPage({viewport: {width: 1024, height: 1024}});
    const drawing = readFileSync(join(__dirname, 'app-icon.svg'), 'utf8');
    await page.setContent(`<style>body{margin:0}svg{display:block}</style>${drawing}`);
    await page.screenshot({path: join(__dirname, '../../src/native/assets/app-icon.png')});
  } finally {
    await browser.close();
  }
}

void draw();
