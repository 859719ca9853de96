import {flow} from './harness';
import {signIn} from './signIn';

export default [
  flow('asking the assistant', async ({open, shot}) => {
    const phone = await open();
    const {page} = phone;
    await signIn(phone);
    await page.getByRole('button', {name: 'Vantu', exact: true}).click();
    await page.getByPlaceholder('Ask anything').waitFor();
    await page.waitForTimeout(2500);
    await shot(phone, 'home');
    const ask = async (text: string, wait = 2000) => {
      await page.getByPlaceholder('Ask anything').fill(text);
      await page.getByRole('button', {name: 'Go', exact: true}).click();
      await page.waitForTimeout(150);
      await shot(phone, 'waiting');
      await page.waitForTimeout(wait);
      await shot(phone, text.replace(/\W+/g, '-'));
    };
    await ask('hello');
    await ask('What meetings do I have today?');
    await ask('Show my tasks');
    await ask('which day');
    await page.getByRole('button', {name: 'Confirm'}).click();
    await page.waitForTimeout(2000);
    await shot(phone, 'date');
    await ask('days off');
    await page.getByRole('button', {name: 'Close'}).last().click();
    await page.waitForTimeout(1000);
    await ask('show mails');
    await page.getByRole('button', {name: 'Options'}).click();
    await page.waitForTimeout(700);
    await shot(phone, 'options');
    await page.getByText('Clear Screen').click();
    await page.waitForTimeout(1500);
    await shot(phone, 'clearing');
    await page.waitForTimeout(3500);
    await shot(phone, 'cleared');
    await page.getByRole('button', {name: 'Examples'}).click();
    await page.waitForTimeout(1000);
    await shot(phone, 'help');
  }),
];
