import {flow} from './harness';
import {openPage} from './pages';

interface Results {
  visits: number;
  failures: string[];
}

export default [
  flow('the database keeps its promises in the browser, and its data over a reload', async ({open}) => {
    const {page} = await openPage(open, 'database/page');
    for (const visit of [1, 2]) {
      await page.waitForFunction(() => 'databaseResults' in globalThis);
      const {visits, failures} = await page.evaluate(
        () => (globalThis as unknown as {databaseResults: Promise<Results>}).databaseResults,
      );
      if (failures.length) throw new Error(failures.join('\n'));
      if (visits !== visit) throw new Error(`Visit ${visit} found the data of ${visits - 1} earlier visits`);
      await page.reload();
    }
  }),
];
