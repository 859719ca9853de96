import type {Locator} from 'playwright-core';
import {flow, type Flow, type Phone} from './harness';
import {signIn} from './signIn';

const button = ({page}: Phone, name: string | RegExp) => page.getByRole('button', {name, exact: true}).last();

/** Where the server was asked to forward to, in order. */
const asked = ({controls}: Flow['server']) =>
  controls.requests.filter(({path}) => path.endsWith('/forward')).map(({body}) => body.forwardTo);

/** Holds the bubble around a picture until its options rise, and chooses one of them. */
async function choose(phone: Phone, picture: Locator, option: string) {
  const {mouse} = phone.page;
  await picture.scrollIntoViewIfNeeded();
  const {x, y, height} = (await picture.boundingBox())!;
  await mouse.move(x - 5, y + height / 2);
  await mouse.down();
  await button(phone, option).waitFor();
  await mouse.up();
  await button(phone, option).click();
}

export default [
  flow('a picture is forwarded to a chat, a room and new people, each once', async ({open, server, shot}) => {
    const alex = await open();
    const {page} = alex;
    const look = async (name: string) => {
      await page.waitForTimeout(600); // it slides in
      await shot(alex, name);
    };
    await signIn(alex);
    await button(alex, /^Mira Lindholm, /).click();
    await choose(alex, page.getByRole('button', {name: /\.png$/}).first(), 'Forward');
    await button(alex, 'Send to Launch crew').waitFor();
    await look('newest');

    server.controls.fail({path: '/forward', status: 500});
    await button(alex, 'Send to Launch crew').click();
    await page.getByText('Something went wrong.').waitFor();
    await button(alex, 'Send to Launch crew').click();
    await page.getByText('Forwarded successfully').waitFor();
    await button(alex, 'Sent to Launch crew').click();

    await page.getByLabel('Search', {exact: true}).last().fill('road');
    await button(alex, 'Send to Roadmap').click();
    await button(alex, 'Sent to Roadmap').waitFor();
    await look('found');

    await button(alex, 'Start a new Chat').click();
    await page.getByLabel('Add People').fill('zuri');
    await button(alex, /zuri@example.com/).click();
    await page.getByLabel('Add People').fill('henrik');
    await button(alex, /henrik@example.com/).click();
    await look('new chat');
    await button(alex, 'Done').click();
    await page.getByRole('heading', {name: 'Forward Message'}).waitFor();
    await look('back');

    const {boards, entries} = server.controls.world.organisation;
    const copies = [...entries.values()]
      .filter(({forward}) => forward)
      .map(({boardId}) => boards.get(boardId)!);
    const places = copies.map(({name, members}) => name || [...members.keys()].sort().join());
    const wanted = 'Launch crew|Roadmap|u-demo,u-henrik,u-zuri';
    if (places.join('|') !== wanted) throw new Error(`It went to ${places.join('|')}.`);
    if (asked(server).length !== 4) throw new Error(`Asked ${JSON.stringify(asked(server))}.`);
  }),
];
