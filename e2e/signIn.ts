import type {Page} from 'playwright-core';
import {DEMO} from '../server/organisation/people';
import type {Phone} from './harness';

/** Fills in the visible field. A screen below it can have a field with the same label. */
export const fill = (page: Page, label: string, text: string) =>
  page.getByLabel(label, {exact: true}).filter({visible: true}).last().fill(text);

/** Signs in on the first screen of the app and waits until the tabs are ready. */
export async function signIn({page}: Phone, emailId = DEMO.emailId, password = DEMO.password) {
  await page.getByRole('button', {name: 'Login with email'}).click();
  // The app focuses the field shortly after the screen has opened.
  await page.locator('input:focus').waitFor();
  await page.getByLabel('Email', {exact: true}).fill(emailId);
  await page.getByLabel('Password', {exact: true}).fill(password);
  await page.getByRole('button', {name: 'Login', exact: true}).click();
  await mainIsReady({page});
}

/** Waits until the tabs are visible and no loading indicator covers them. */
export async function mainIsReady({page}: Pick<Phone, 'page'>) {
  await page.getByLabel('Messages', {exact: true}).waitFor();
  await page.waitForFunction(() => !document.querySelector('[role="progressbar"]'));
}
