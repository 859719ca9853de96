import type {Page} from 'playwright-core';
import {flow, type Flow, type Phone} from './harness';
import {signIn} from './signIn';
import {expect, settled} from './steps';

const MONTH_MS = 33 * 86400_000;
const SEARCH = 'advancedSearch';

/**
 * Moves the first messages of the long chat to last month and gives some of them these texts. The app hasn't
 * loaded them yet.
 */
function writeLastMonth({controls}: Flow['server'], texts: string[]) {
  const {organisation} = controls.world;
  const chat = [...organisation.boards.values()].find(({name}) => name === 'Long history')!;
  const early = organisation.messagesFor(chat, 'u-demo').slice(0, 40);
  for (const message of early) message.createdOn -= MONTH_MS;
  for (const [at, text] of texts.entries()) early[20 + at].components[0].componentBody = text;
}

const box = (page: Page) => page.getByPlaceholder('Search everything...');
const tab = (page: Page, name: string) => page.getByRole('tab', {name: new RegExp(`^${name}`)});
/** The first result with this text in the visible tab. */
const hit = (page: Page, text: string | RegExp) => page.getByRole('button', {name: text}).first();

async function search({page}: Phone, text: string) {
  await box(page).fill(text);
  await box(page).press('Enter');
}

async function searchFromHeader(phone: Phone, text: string) {
  const {page} = phone;
  await page.getByRole('button', {name: 'Search', exact: true}).click();
  await page.getByPlaceholder('Search...').fill(text);
  await page.getByPlaceholder('Search...').press('Enter');
  await box(page).waitFor();
}

async function chooseOption({page}: Phone, name: 'Best match' | 'Filter by') {
  await page.getByRole('button', {name: 'Sort and filter'}).click();
  await page.getByRole('button', {name, exact: true}).click();
}

export default [
  flow(
    'a search finds a message of last month and opens it in its chat',
    async ({open, server, shot}) => {
      writeLastMonth(server, ['The lighthouse is 100% ours', "Ask o'neil about the lighthouse"]);
      const phone = await open();
      const {page} = phone;
      await signIn(phone);
      await searchFromHeader(phone, 'lighthouse');
      await hit(page, /100% ours/).waitFor();
      await tab(page, 'Messages 2').waitFor();
      await shot(phone, 'messages');

      await hit(page, /100% ours/).click();
      await page.getByPlaceholder('Type your message').waitFor();
      await page.getByText('The lighthouse is 100% ours').last().waitFor();
      await settled(page);
      await shot(phone, 'in-its-chat');
      await page.getByRole('button', {name: 'Back'}).last().click();
      await hit(page, /100% ours/).waitFor();

      for (const text of ['100%', "o'neil"]) {
        await search(phone, text);
        await hit(page, text === '100%' ? /100% ours/ : /Ask o'neil/).waitFor();
        await tab(page, 'Messages 1').waitFor();
      }
      await page.getByRole('button', {name: 'Back'}).last().click();
      await box(page).waitFor({state: 'detached'});
    },
    {messages: 160},
  ),

  flow(
    'every tab of the search shows its results, and the search says if there are none or it fails',
    async ({open, server, shot}) => {
      const phone = await open();
      const {page} = phone;
      await signIn(phone);
      await searchFromHeader(phone, 'launch');
      await hit(page, /Launch crew/i).waitFor();
      for (const [name, found] of [
        ['Workspace', /Launch tasks/],
        ['Tasks', /launch screenshots/],
        ['Event', /Launch review/],
        ['Drive', /Launch plan/],
        ['Email', /Launch press list/],
        ['Faq', /workshop room/],
        ['File', /Launch tasks/],
      ] as const) {
        await tab(page, name).click();
        await hit(page, found).waitFor();
        await shot(phone, name);
      }

      await search(phone, 'nothing like this');
      await page.getByRole('img', {name: 'No results found'}).waitFor();
      for (const name of ['Workspace 0', 'Email 0', 'File 0']) await tab(page, name).waitFor();
      await shot(phone, 'nothing');
      await search(phone, 'help');
      await hit(page, /Help pages/).waitFor();
      await shot(phone, 'page-of-the-web');
      await hit(page, /Help pages/).click();
      await page.frameLocator('iframe').getByText('Hello, Alex!').waitFor();
      await page.getByRole('button', {name: 'Back'}).last().click();
      // The access token has expired, and so has the JWT with which the app requests a new one. After the app
      // has renewed both, the search itself fails.
      server.controls.expireGrants();
      server.controls.fail({path: SEARCH, status: 500, skip: 1});
      await search(phone, 'guide');
      await page.getByText('The results could not be loaded.').waitFor();
      await shot(phone, 'failed');
      await page.getByRole('button', {name: 'Try again'}).click();
      await hit(page, /Brand guide/).waitFor();
    },
  ),

  flow(
    'search results are sorted and filtered, and a slow response never replaces a newer one',
    async ({open, server, shot}) => {
      const phone = await open();
      const {page} = phone;
      const searchRequests = () =>
        server.controls.requests.filter(({path}) => path.endsWith(SEARCH)).map(({body}) => body as any);
      await signIn(phone);
      await searchFromHeader(phone, 'the');
      await hit(page, /the/).waitFor();

      await chooseOption(phone, 'Best match');
      await settled(page);
      await shot(phone, 'sort');
      await page.getByRole('button', {name: 'Created: Oldest'}).click();
      await page.getByRole('button', {name: 'Created: Oldest'}).waitFor({state: 'detached'});
      await hit(page, /the/).waitFor();
      expect(searchRequests().at(-1).sort, [{fieldName: 'cOn', order: 'asc'}]);

      await chooseOption(phone, 'Filter by');
      await page.getByRole('checkbox', {name: 'Chat', exact: true}).click();
      await shot(phone, 'filter-types');
      await page.getByRole('tab', {name: 'From user'}).click();
      await page.getByRole('textbox', {name: 'Search', exact: true}).last().fill('mira l');
      await page.getByRole('checkbox', {name: 'Mira Lindholm'}).click();
      await shot(phone, 'filter-people');
      await page.getByRole('tab', {name: 'Workspace', exact: true}).last().click();
      await page.getByRole('checkbox', {name: 'Northwind Studio'}).waitFor();
      await shot(phone, 'filter-workspaces');
      await page.getByRole('tab', {name: 'Date range'}).click();
      await page.getByRole('button', {name: 'Select date range'}).click();
      await page.getByText('Please choose').waitFor();
      await settled(page);
      await shot(phone, 'filter-dates');
      await page.getByRole('button', {name: 'Close', exact: true}).last().click();
      await page.getByRole('button', {name: 'Apply Filters'}).click();
      await hit(page, /Mira Lindholm/).waitFor();
      expect(await page.getByRole('button', {name: /Amara|Samuel|Nora/}).count(), 0);
      await shot(phone, 'filtered');

      await chooseOption(phone, 'Filter by');
      await page.getByRole('button', {name: 'Reset Filters'}).click();
      await page.getByRole('button', {name: 'Back'}).last().click();
      await hit(page, /Samuel|Nora|Amara/).waitFor();

      server.controls.fail({path: SEARCH, delayMs: 1500});
      await search(phone, 'lake');
      await shot(phone, 'loading');
      await search(phone, 'expenses');
      await hit(page, /expenses/).waitFor();
      expect(await page.getByRole('button', {name: /the lake/}).count(), 0);

      await page.getByRole('button', {name: 'Clear'}).click();
      await page.getByText('You have not given any input').last().waitFor();
      await tab(page, 'Explore').click();
      await page.getByRole('button', {name: 'roadmap'}).waitFor();
      await shot(phone, 'explore');
      await page.getByRole('button', {name: 'roadmap'}).click();
      await hit(page, /Roadmap/).waitFor();
      await shot(phone, 'workspace');
      await page.getByRole('button', {name: /Roadmap.*Members/}).click();
      await page
        .getByText(/autumn plan/)
        .first()
        .waitFor();
    },
  ),
];
