import type {Page} from 'playwright-core';
import {DEMO} from '../server/organisation/people';
import type {Phone} from './harness';

/** Fills the field in sight: screens beneath may have one of the same name. */
export const fill = (page: Page, label: string, text: string) =>
  page.getByLabel(label, {exact: true}).filter({visible: true}).last().fill(text);

/** Signs in on the first screen of the app, the way a person does, and waits until their world is there. */
export async function signIn({page}: Phone, emailId = DEMO.emailId, password = DEMO.password) {
  await page.getByRole('button', {name: 'Login with email'}).click();
  // The field takes the focus by itself, a moment after it shows.
  await page.locator('input:focus').waitFor();
  await page.getByLabel('Email', {exact: true}).fill(emailId);
  await page.getByLabel('Password', {exact: true}).fill(password);
  await page.getByRole('button', {name: 'Login', exact: true}).click();
  await mainIsReady({page});
}

/** The tabs are there, and nothing covers them any more. */
export async function mainIsReady({page}: Pick<Phone, 'page'>) {
  await page.getByLabel('Messages', {exact: true}).waitFor();
  await page.waitForFunction(() => !document.querySelector('[role="progressbar"]'));
}
