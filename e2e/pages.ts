import type {Flow, Phone} from './harness';

/** Opens a test page instead of the app. `entry` is its file in `e2e/`, without the extension. */
export async function openPage(open: Flow['open'], entry: string): Promise<Phone> {
  const phone = await open('/favicon.ico');
  const {page} = phone;
  const app = await (await page.request.get(new URL('/', page.url()).href)).text();
  const body = app.replace('/index.ts.bundle', `/e2e/${entry}.bundle`);
  await page.route(`**/${entry}`, route => route.fulfill({contentType: 'text/html', body}));
  await page.goto(new URL(`/${entry}`, page.url()).href);
  return phone;
}
