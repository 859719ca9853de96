import {flow} from './harness';

export default [
  flow("the assistant's home panel shows the day and reacts to taps", async ({open, shot}) => {
    const phone = await open('/?gallery=Home panel');
    const {page} = phone;
    await page.getByText('120 Tasks overdue').click();
    await page.getByText('"Show my overdue task"').waitFor();
    await shot(phone, 'full');
    await page.getByText('See more').click();
    await page.getByText('Who is away?').scrollIntoViewIfNeeded();
    await shot(phone, 'questions');
    await page.getByText('2 More meetings today').click();
    await page.getByText('Coffee with Zuri').scrollIntoViewIfNeeded();
    await shot(phone, 'meetings');
    for (const state of ['empty', 'failed', 'loading']) {
      await page.getByText(state, {exact: true}).click();
      await shot(phone, state);
    }
  }),
];
