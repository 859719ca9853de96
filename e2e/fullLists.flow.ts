import {flow} from './harness';

export default [
  flow('the assistant shows a full list on its own screen, also to select tasks', async ({open, shot}) => {
    const phone = await open('/?gallery=Full lists');
    const {page} = phone;
    await page.getByText('Book the venue').click({delay: 800});
    await page.getByText('1 items selected').waitFor();
    await page.getByText('Translate the guide').click();
    await shot(phone, 'selected');
    await page.getByRole('button', {name: 'Change due date'}).click();
    await page.getByText('"back"', {exact: true}).waitFor();
    await page.getByRole('button', {name: 'Close', exact: true}).click();
    await page.getByText('2 items selected').waitFor({state: 'detached'});
    await shot(phone, 'tasks');
    await page.getByText('Holiday').scrollIntoViewIfNeeded();
    await shot(phone, 'meetings');
    await page.getByRole('heading', {name: 'OTHER TIMES'}).scrollIntoViewIfNeeded();
    await shot(phone, 'slots');
    await page.getByText('Photos of the summer party').scrollIntoViewIfNeeded();
    await shot(phone, 'template');
  }),
];
