import assert from 'node:assert/strict';
import {flow} from './harness';
import {fallSilent, say, spokenTexts, substituteSpeech} from './speech';

export default [
  flow('the assistant listens, speaks unless muted, and helps with examples', async ({open, shot}) => {
    const phone = await open('/?gallery=Chat parts');
    const {page} = phone;
    await substituteSpeech(page);
    const composer = page.getByPlaceholder('Ask anything');
    const go = page.getByRole('button', {name: 'Go', exact: true});
    await page.getByText('Mo, 15 Jan').waitFor();
    await shot(phone, 'rows');

    await page.getByRole('button', {name: 'Speak', exact: true}).click();
    await say(page, 'show');
    await say(page, 'show my');
    await page.getByRole('button', {name: 'Show my tasks'}).waitFor();
    assert.equal(await composer.inputValue(), 'show my');
    await shot(phone, 'listening');
    await fallSilent(page);
    await page.getByRole('button', {name: 'Speak', exact: true}).waitFor();

    await page.getByRole('button', {name: 'Show my tasks'}).click();
    await page.waitForFunction(() => document.querySelector('textarea')?.value === 'Show my tasks ');
    await go.click();
    await page.getByText('Two meetings today.').waitFor();
    assert.deepEqual(await spokenTexts(page), []);
    await page.getByText('Speak the answers').click();
    await composer.fill('Once more');
    await go.click();
    await page.waitForFunction('window.spoken.length');
    assert.deepEqual(await spokenTexts(page), ['You have two meetings today']);
    await shot(phone, 'sent');

    await page.getByRole('button', {name: 'Examples', exact: true}).click();
    await page.getByText('What you ask will stand here').waitFor();
    await page.getByRole('tab', {name: 'Meetings', exact: true}).click();
    await page.getByText('VIEW', {exact: true}).waitFor();
    await shot(phone, 'help');
    await page.getByText('"Create meeting"').click();
    await page.getByRole('button', {name: 'Create meeting', exact: true}).waitFor();
  }),
];
