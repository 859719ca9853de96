import type {Locator} from 'playwright-core';
import {DEMO} from '../server/organisation/people';
import type {Flow, Phone} from './harness';
import {signIn} from './signIn';

export const emailOf = (name: string) => DEMO.emailId.replace('demo', name);

/** Opens the app for a person, at one of their chats. */
export async function inChat(open: Flow['open'], name: string, chat: string): Promise<Phone> {
  const phone = await open();
  await signIn(phone, emailOf(name));
  await openChat(phone, chat);
  return phone;
}

export async function openChat({page}: Phone, chat: string) {
  await page.getByRole('button', {name: 'Messages', exact: true}).click();
  await page.getByText(chat, {exact: true}).first().click();
  await page.getByPlaceholder('Type your message').waitFor();
}

/** Holds a message, or a part of it, until its options rise, and chooses one of them. */
export async function choose({page}: Phone, message: string | Locator, option: string) {
  const held = typeof message === 'string' ? page.getByText(message, {exact: true}).last() : message;
  const box = (await held.boundingBox())!;
  await page.mouse.move(box.x + 10, box.y + box.height / 2);
  await page.mouse.down();
  await page.waitForTimeout(700);
  await page.mouse.up();
  await page.getByRole('button', {name: option, exact: true}).click();
}

/** Waits until the user can type into the compose bar without touching it. */
export const canType = ({page}: Phone) => page.locator('textarea:focus').waitFor();
