import assert from 'node:assert/strict';
import {flow} from './harness';
import {signIn} from './signIn';
import {settled} from './steps';

export default [
  flow('the user changes Do Not Disturb and the picture in the profile', async theFlow => {
    const phone = await theFlow.open();
    const {page} = phone;
    const {controls} = theFlow.server;
    const me = () => controls.world.organisation.person('u-demo');
    await signIn(phone);
    await page.getByLabel('Profile', {exact: true}).click();
    const quiet = page.getByRole('switch', {name: 'Do Not Disturb'});
    await quiet.waitFor();
    await settled(page);
    await theFlow.shot(phone, 'profile');

    await quiet.click();
    await page.getByRole('radio', {name: 'Always on', checked: true}).waitFor();
    assert.equal(me().dndTill, -1);
    await theFlow.shot(phone, 'do not disturb');
    controls.fail({method: 'PUT', path: /\/profile$/, status: 500});
    await page.getByRole('radio', {name: '1 Hour'}).click();
    await page.getByRole('radio', {name: 'Always on', checked: true}).waitFor();
    controls.recover();
    await page.getByRole('radio', {name: '24 Hours'}).click();
    await page.getByText(/^Turns off at /).waitFor();
    await settled(page);
    await theFlow.shot(phone, 'do not disturb for a day');
    await quiet.click();
    await page.getByRole('radio').first().waitFor({state: 'detached'});

    const picture = page.getByRole('button', {name: /Change picture/});
    await picture.click();
    await settled(page);
    await theFlow.shot(phone, 'picture');
    const chooser = page.waitForEvent('filechooser');
    await page.getByRole('button', {name: 'From Photos'}).click();
    await (await chooser).setFiles(require.resolve('../src/native/assets/app-icon.png'));
    await page.waitForResponse(answer => answer.url().includes('profilePictures/u-demo'));
    await page.waitForFunction(
      image => (image as HTMLImageElement).naturalWidth > 0,
      await picture.locator('img').elementHandle(),
    );
    assert(me().pictureFileId);
    await theFlow.shot(phone, 'new picture');
    await picture.click();
    await page.getByRole('button', {name: 'Remove Photo'}).click();
    await picture.locator('img').waitFor({state: 'detached'});
    assert.equal(me().icon, 'no-avatar');

    controls.offline(true);
    await page.getByRole('button', {name: 'Log out'}).click();
    await page.getByRole('button', {name: 'Yes'}).click();
    await page.getByText('Something went wrong.').waitFor();
    await theFlow.shot(phone, 'still signed in');
    controls.offline(false);
  }),
];
