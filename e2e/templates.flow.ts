import {flow} from './harness';

export default [
  flow(
    'the assistant’s templates expand, react to taps and work with missing fields',
    async ({open, shot}) => {
      const phone = await open('/?gallery=Templates');
      const {page} = phone;
      await page.getByRole('button', {name: 'Show more'}).first().click();
      await page.getByText('Mira, Omar').scrollIntoViewIfNeeded();
      await shot(phone, 'unfolded');
      await page.getByText('Book the venue', {exact: true}).nth(1).click();
      await page.getByText('task_list_full_preview: {"title":"Book the venue"').waitFor();
      await page.getByRole('button', {name: 'Assignees'}).last().click();
      await page.getByText('task_list_full_preview: {"list":').waitFor();
      await shot(phone, 'tasks');

      // A chart only shows the names of its lines and bars after a tap.
      for (const name of ['Opened', 'Web page']) {
        const drawing = page.getByRole('img', {name: `${name}: `});
        await drawing.tap();
        await drawing.getByText(name, {exact: true}).waitFor();
      }
      await shot(phone, 'chart');

      for (const form of ['long', 'arabic', 'missing']) {
        await page.getByRole('button', {name: form, exact: true}).click();
        await page.getByText('calendar_events', {exact: true}).waitFor();
        if (await page.getByText("can't be shown").count()) throw new Error(`A template fails: ${form}`);
        await shot(phone, form);
      }

      await page.getByRole('tab', {name: 'Results'}).click();
      for (const time of [
        'Tomorrow, 10:00 AM',
        'Tomorrow, 02:00 PM',
        'Thursday, 11:30 AM',
        'Friday, 09:00 AM',
      ]) {
        await page.getByRole('checkbox', {name: time}).click();
      }
      await page.getByRole('checkbox', {name: 'Friday, 09:00 AM', checked: false}).waitFor();
      await shot(phone, 'slots');
    },
  ),
];
