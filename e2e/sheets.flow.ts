import type {Page} from 'playwright-core';
import {flow} from './harness';
import {openPage} from './pages';
import {expect, settled} from './steps';

const press = (page: Page, name: string) => page.getByRole('button', {name, exact: true}).last().click();
const waitForAnswer = (page: Page, text: string) =>
  page.getByText(`Answer: ${text}`, {exact: true}).waitFor();
const waitUntilGone = (page: Page, text: string) =>
  page.getByText(text, {exact: true}).waitFor({state: 'detached'});

async function drag(page: Page, from: number, to: number) {
  await page.mouse.move(195, from);
  await page.mouse.down();
  await page.mouse.move(195, to, {steps: 8});
  await page.mouse.up();
}

export default [
  flow('sheets open over the screen and close as users expect', async ({open, shot}) => {
    const phone = await openPage(open, 'gallery/page');
    const {page} = phone;
    await press(page, 'Menu');
    await page.getByText('Design team').waitFor();
    await settled(page);
    await shot(phone, 'menu');
    expect(await page.getByRole('slider').count(), 0); // by default, screen readers call the sheet a slider
    await page.mouse.click(100, 100);
    await waitUntilGone(page, 'Design team');

    await press(page, 'Delete a message');
    await press(page, 'Delete for me');
    await waitForAnswer(page, '[{"name":"Delete for me","key":2}]');
    await waitUntilGone(page, 'Delete this message?');

    await press(page, 'Tall sheet');
    await page.getByText('Drag me').waitFor();
    await settled(page);
    await drag(page, 844 - 340 + 12, 820);
    await waitForAnswer(page, '["dismissed"]');
    await waitUntilGone(page, 'Drag me');

    await press(page, 'Days');
    await page.getByText('When will you be away?').waitFor();
    await settled(page);
    await shot(phone, 'days');
    await page.mouse.click(100, 20);
    await page.keyboard.press('Escape');
    await page.getByRole('button', {name: 'Confirm', disabled: true}).waitFor(); // no days are chosen yet
    await settled(page);
    await page.getByText('When will you be away?').waitFor();
    await press(page, 'Close');
    await waitUntilGone(page, 'When will you be away?');
  }),

  flow('files picked in the browser are stored and can be read in chunks', async ({open}) => {
    const {page} = await openPage(open, 'gallery/page');
    await press(page, 'Attachment');
    const chooser = page.waitForEvent('filechooser');
    await press(page, 'Files');
    await (
      await chooser
    ).setFiles([
      {name: 'Report 100%.pdf', mimeType: 'application/pdf', buffer: Buffer.from('hello world')},
      {name: 'empty.txt', mimeType: 'text/plain', buffer: Buffer.alloc(0)},
    ]);
    const hello = Buffer.from('hello ').toString('base64');
    await waitForAnswer(
      page,
      `["typed",["Report 100%.pdf","application/pdf",11,"${hello}"],["empty.txt","text/plain",0,""]]`,
    );
  }),
];
