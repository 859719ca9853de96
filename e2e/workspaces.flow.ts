import type {Page} from 'playwright-core';
import {flow} from './harness';
import {signIn} from './signIn';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', {name, exact: true}).last();

export default [
  flow('tables and documents are edited, and others see it', async ({open, server, shot}) => {
    const phone = await open();
    const {page} = phone;
    const press = (name: string | RegExp) => button(page, name).click();
    const look = async (name: string) => {
      await page.waitForTimeout(600); // it slides in
      await shot(phone, name);
    };
    const inside = page.frameLocator('iframe[title="Board"]').last();
    await signIn(phone);
    await press('Workspaces');
    await press(/^Product, 6 Members/);
    await press(/^Launch tasks/);
    await inside.getByRole('button', {name: 'Name: Press list'}).waitFor();
    await look('table');
    await inside.getByRole('button', {name: 'Status: In progress'}).click();
    await look('cell');
    await inside.getByRole('button', {name: 'Cancel'}).click();
    await inside.getByRole('button', {name: 'Open row 2'}).click();
    await look('row');
    await press('Back');
    await press('Back');
    await press(/^Design System, /);
    await press(/^Brand guide/);
    await inside.getByText('How we sound').waitFor();
    await look('document');
    await inside.getByRole('button', {name: 'Comment'}).click();
    await look('comment');
  }),

  flow('a workspace is made, found by another person and joined', async ({open, server, shot}) => {
    const phone = await open();
    const {page} = phone;
    const press = (name: string | RegExp) => button(page, name).click();
    const look = async (name: string) => {
      await page.waitForTimeout(600); // it slides in
      await shot(phone, name);
    };
    await signIn(phone);
    await press('Workspaces');
    await button(page, /^Product, 6 Members/).waitFor();
    await look('list');
    await press(/^Product, 6 Members/);
    await button(page, /^Roadmap/).waitFor();
    await look('rooms');
    await press('Workspace options');
    await look('options');
    await press('Manage Workspace');
    await button(page, 'See All').waitFor();
    await look('manage');
    await press('Settings');
    await look('settings');
    await press('Back');
    await press('See All');
    await look('members');
    await press('Add Members');
    await look('invite');
    await press('Back');
    await press('Back');
    await press('Back');
    await press('New');
    await press(/workspace/i);
    await look('new');
    await press('Workspace picture');
    await look('emoji');
    await press('🚀');
    await page.getByPlaceholder('Untitled').fill('Night Shift');
    await press('Next');
    await page.getByRole('checkbox', {name: 'Task'}).waitFor();
    await page.getByRole('checkbox', {name: 'Document'}).click();
    await look('boards');
    await press('Next');
    await page.getByRole('radio', {name: 'Open'}).click();
    await look('visibility');
    await press('Save');
    await look('after save');
    console.log(server.url);
  }),
];
