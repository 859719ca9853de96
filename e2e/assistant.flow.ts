import {flow} from './harness';

export default [
  flow('the assistant answers with charts, tables and cards', async ({open, shot}) => {
    const phone = await open('/?gallery=Templates');
    const {page} = phone;
    const show = async (text: string, name: string) => {
      await page.getByText(text).first().scrollIntoViewIfNeeded();
      await shot(phone, name);
    };
    await page.getByRole('img', {name: /^Opened: January to March 120/}).waitFor();
    await show('Reopened', 'bars');
    await show('Stickers 120', 'pie');

    const table = page.getByRole('columnheader', {name: 'Responsible'});
    await table.scrollIntoViewIfNeeded();
    const edge = (await table.boundingBox())!;
    if (edge.x + edge.width > 390) throw new Error('The last column of a wide table is out of reach');
    await shot(phone, 'table');

    await page.getByRole('button', {name: '3', exact: true}).click();
    await page.getByText('We are looking for a singer').waitFor();
    await page.getByRole('button', {name: 'Sign up'}).last().click();
    await page.getByText('carousel: {"type":"postback","title":"Sign up","payload":"Sign up"}').waitFor();
    await shot(phone, 'cards');

    await page.getByRole('tab', {name: 'Assistant'}).click();
    await page.getByText('+46 8 555 010 20').click();
    await page.getByRole('button', {name: 'Call'}).waitFor();
    await shot(phone, 'phone-number');
  }),
];
