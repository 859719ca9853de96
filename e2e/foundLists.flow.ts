import {flow} from './harness';

export default [
  flow('the assistant shows everything that it has found in lists and tabs', async ({open, shot}) => {
    const phone = await open('/?gallery=Found lists');
    const {page} = phone;
    await page.getByRole('button', {name: 'FAQs'}).click();
    await page.getByText('How do I book a room?').waitFor();
    await shot(phone, 'sections');
    await page.getByRole('tab', {name: 'WEB'}).click();
    await page.getByText('The new office').waitFor();
    await shot(phone, 'web');
    for (const last of ['Your request', 'Teaser.mp4', 'How to book a room', 'Fire drill', 'greetingHeader']) {
      await page.getByText(last).last().scrollIntoViewIfNeeded();
      await shot(phone, last);
    }
    await page.getByRole('tab', {name: 'Available widgets'}).click();
    await page.getByText('upcomingMeetings').click();
    await shot(phone, 'widgets');
  }),
];
