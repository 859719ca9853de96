import {flow} from './harness';
import {signIn} from './signIn';

export default [
  flow('signing in with e-mail opens the Main screen, and a reload finds it again', async ({open, shot}) => {
    const phone = await open();
    await phone.page.getByText('Welcome!').waitFor();
    await shot(phone, 'login-home');
    await signIn(phone);
    await shot(phone, 'main');
    await phone.page.reload();
    await phone.page.getByRole('button', {name: 'Messages', exact: true}).waitFor();
    await shot(phone, 'again');
  }),
];
