import {badRequest, HttpError, notFound} from '../http/errors';
import type {Call, Router} from '../http/router';
import {enterWorkspace, workspaceChanged} from '../membership';
import {newId, secret} from '../organisation/ids';
import {required} from '../organisation/organisation';
import {HOME} from '../organisation/people';
import type {Account, Identity, Person} from '../organisation/types';
import type {World} from '../world';

const ADDRESS = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

/** Sign-up, sign-in, and the accounts that a user belongs to. */
export function signInRoutes(on: Router, world: World) {
  /** Tokens of the company sign-in page that haven't been used yet, each with an e-mail address. */
  const ssoTokens = new Map<string, string>();

  const logo = (account: Account) => ({...(account.logo as object), color: account.color});
  const teamAccount = (account: Account, emailId: string, isDefault = false) => ({
    accountId: account.id,
    name: account.name,
    accountName: emailId,
    logo: logo(account),
    color: account.color,
    membersCount: [...world.organisation.people.values()].filter(person => person.accountId === account.id)
      .length,
    type: account.type,
    idp: 'zolva',
    defaultAccount: isDefault ? 1 : 0,
  });
  const accountsOf = (emailId: string) =>
    world.organisation
      .peopleOf(emailId)
      .map(person =>
        teamAccount(world.organisation.accounts.get(person.accountId)!, emailId, person.isDefaultAccount),
      );

  function signedIn(person: Person, idp = 'zolva') {
    const {accessToken, expires} = world.organisation.issueToken(person.id);
    const now = Date.now();
    return {
      userInfo: {
        id: person.id,
        emailId: person.emailId,
        fName: person.fN,
        lName: person.lN,
        profImage: person.icon,
        profColour: person.color,
        orgID: person.orgId,
        img: '',
        enrollType: 'self',
        sourceType: 'zolva',
        isManage: false,
        roles: ['member'],
        isFirstTimeLogin: false,
        pwdChangeRequire: false,
        makeConsentPolicyAccept: false,
        makeBTConsentPolicyAccept: false,
      },
      authorization: {
        accountId: person.accountId,
        accessToken,
        refreshToken: secret(),
        token_type: 'bearer',
        expiresDate: expires,
        refreshExpiresDate: expires,
        issuedDate: now,
        identity: person.emailId,
        resourceOwnerID: person.id,
        orgID: person.orgId,
        clientID: 'zolva',
        sesId: newId(),
        managedBy: '',
        botOrgID: person.orgId,
        showNotificationContent: true,
        scope: 'friends',
        platDevType: 'mobile',
        lastActivity: now,
        tokenIP: '127.0.0.1',
        idp,
      },
      session: world.organisation.openSession(person.emailId),
    };
  }
  /**
   * Signs in to the user's only account, or to the default one that they have chosen. Otherwise returns their
   * accounts, so that they choose one or create their first.
   */
  function enter(emailId: string, idp?: string) {
    const people = world.organisation.peopleOf(emailId);
    const {opens} = world.organisation.identities.get(emailId) ?? {};
    const person = people.length === 1 ? people[0] : people.find(({accountId}) => accountId === opens);
    if (person) return signedIn(person, idp);
    const session = world.organisation.openSession(emailId);
    // If the user has already said what they do, the app skips that question and asks for the name of the
    // account.
    const isCaptuteUserPref = Boolean(world.organisation.identities.get(emailId)?.specs.length);
    return {userAccounts: accountsOf(emailId), session, isFreeEmail: true, isCaptuteUserPref};
  }
  function identify({headers, me}: Call): Identity {
    const identity =
      world.organisation.identityOfSession(String(headers.session ?? '')) ??
      (me && world.organisation.identities.get(me.emailId));
    if (!identity) throw badRequest('Please sign in again.');
    return identity;
  }
  const accountNamed = (id: string) => {
    const account = world.organisation.accounts.get(id);
    if (!account) throw notFound('This account');
    return account;
  };
  function address(value: unknown): string {
    const emailId = required(value, 'emailId').trim().toLowerCase();
    if (!ADDRESS.test(emailId)) throw badRequest('This is not an e-mail address.');
    return emailId;
  }

  on.open.post('/api/zv/open/signup_', ({body}) => {
    const emailId = address(body.emailId);
    if (world.organisation.identities.has(emailId))
      throw new HttpError(400, 'This e-mail address is taken.', 'USER_EXISTS');
    const password = required(body.password, 'password');
    const [firstName, lastName] = [required(body.firstName, 'firstName'), String(body.lastName ?? '')];
    world.organisation.identities.set(emailId, {emailId, password, firstName, lastName, specs: []});
    return {emailId, success: true};
  });

  on.open.post('/api/zv/oAuth/token', ({body}) => {
    if (body.grant_type !== 'password') throw badRequest('This way to sign in is unknown.');
    required(body.client_id, 'client_id');
    const emailId = required(body.username, 'username').trim().toLowerCase();
    const identity = world.organisation.identities.get(emailId);
    if (!identity || identity.password !== body.password) {
      throw new HttpError(400, 'INVALID_CREDENTIALS', 'INVALID_CREDENTIALS');
    }
    return enter(emailId);
  });

  on.open.post('/api/sso/login', ({body}) => {
    if (body.provider === 'google') {
      required(body.auth_code, 'auth_code');
      return enter('demo@example.com', 'google');
    }
    const emailId = ssoTokens.get(String(body.id_token));
    if (!emailId) throw badRequest('This sign-in is no longer valid.');
    ssoTokens.delete(body.id_token);
    return enter(emailId, 'azuread');
  });

  /** Returns a token for the company sign-in page. It can be used for one sign-in. */
  const newSsoToken = (emailId: string) => {
    const token = secret();
    ssoTokens.set(token, emailId);
    return token;
  };

  on.open.post('/api/zv/passwordReset', ({body}) => {
    const emailId = address(body.emailId);
    // An unknown address gets the same response. Otherwise anybody could find out who has an account.
    if (world.organisation.identities.has(emailId)) {
      world.organisation.mails.push({to: emailId, subject: 'Your new password', token: secret()});
    }
    return ['SUCCESS'];
  });
  const resetMail = (token: unknown) => {
    const mail = world.organisation.mails.find(letter => token && letter.token === token);
    if (!mail) throw badRequest('This link is no longer valid.');
    return mail;
  };
  on.open.get('/api/zv/passwordReset/:token', ({params}) => resetMail(params.token) && ['SUCCESS']);
  on.open.put('/api/zv/passwordReset', ({body}) => {
    const mail = resetMail(body.token);
    world.organisation.identities.get(mail.to)!.password = required(body.password, 'password');
    mail.token = '';
    return ['SUCCESS'];
  });
  on.open.post('/api/zv/open/resend', ({body}) => {
    address(body.emailId);
    return ['SUCCESS'];
  });
  on.open.put('/api/zv/open/account/verify', ({body}) => {
    address(body.emailId);
    return {success: true};
  });

  on.open.put('/api/zv/accounts/profilepref', call => {
    const identity = identify(call);
    if (!Array.isArray(call.body.specs)) throw badRequest('specs is required.');
    identity.specs = call.body.specs.map(String);
    return {identity: identity.emailId};
  });
  on.open.post('/api/zv/accounts', call => {
    const identity = identify(call);
    const {organisation} = world;
    const name = required(call.body.accountName, 'accountName');
    const id = `acc-${newId()}`;
    organisation.accounts.set(id, {
      id,
      name,
      logo: call.body.logo ?? null,
      color: '#4F7DF3',
      type: call.body.type === 'private' ? 'private' : 'public',
      invited: new Set((call.body.invitees ?? []).map((invited: unknown) => String(invited).toLowerCase())),
      statusAsked: 0,
    });
    const owner = addPersonTo(id, identity);
    const workspace = {id, accountId: id, name, ownerId: owner.id, isAccount: true, logo: call.body.logo};
    organisation.addWorkspace(workspace);
    return {accountId: id};
  });
  on.open.get('/api/1.1/zv/public/accounts/:accountId/status', ({params}) => {
    const account = accountNamed(params.accountId);
    if (account.statusAsked === undefined) return {state: 'completed'};
    return {state: ['queued', 'inprogress'][account.statusAsked++] ?? 'completed'};
  });

  function addPersonTo(accountId: string, {emailId, firstName, lastName}: Identity): Person {
    const isFirst = world.organisation.peopleOf(emailId).length === 0;
    const about = {accountId, emailId, fN: firstName, lN: lastName, isDefaultAccount: isFirst};
    const person = world.organisation.addPerson(about);
    const workspace = world.organisation.workspaces.get(accountId);
    if (workspace) {
      enterWorkspace(world, workspace, person.id, 'member');
      workspaceChanged(world, workspace, 'wac');
    }
    return person;
  }
  on.open.get('/api/zv/accounts/:accountId/token', call => {
    const {emailId} = identify(call);
    const person = world.organisation
      .peopleOf(emailId)
      .find(({accountId}) => accountId === call.params.accountId);
    if (!person) throw badRequest('You are not a member of this account.');
    return signedIn(person);
  });
  on.open.post('/api/zv/accounts/:accountId/join', call => {
    const identity = identify(call);
    const account = accountNamed(call.params.accountId);
    const known = world.organisation
      .peopleOf(identity.emailId)
      .find(({accountId}) => accountId === account.id);
    // Joining a private account needs an approval, so the user isn't signed in to it yet.
    if (!known && account.type === 'private' && !account.invited.has(identity.emailId))
      return {success: true};
    return {success: true, ...signedIn(known ?? addPersonTo(account.id, identity))};
  });
  on.open.post('/api/zv/accounts/:accountId/accept', call => {
    const identity = identify(call);
    const account = accountNamed(call.params.accountId);
    if (!account.invited.delete(identity.emailId)) throw badRequest('This invitation is no longer open.');
    addPersonTo(account.id, identity);
    return {success: true};
  });

  // This route is open because a user without an account has no access token yet.
  on.open.get('/api/zv/users/:userId/browseaccount', call => {
    const {emailId} = identify(call);
    const own = new Set(world.organisation.peopleOf(emailId).map(person => person.accountId));
    const others = [...world.organisation.accounts.values()].filter(account => !own.has(account.id));
    const list = (invited: boolean) =>
      others
        .filter(account => account.invited.has(emailId) === invited)
        .map(account => teamAccount(account, emailId));
    const session = world.organisation.openSession(emailId);
    return {
      userAccounts: accountsOf(emailId),
      invitedAccounts: list(true),
      otherAccounts: list(false),
      session,
    };
  });
  on.put('/api/zv/users/:userId/accountpref', ({me, body}) => {
    const people = world.organisation.peopleOf(me.emailId);
    const chosen = required(body.defaultAccountId, 'defaultAccountId');
    if (!people.some(person => person.accountId === chosen)) throw notFound('This account');
    for (const person of people) person.isDefaultAccount = person.accountId === chosen;
    const identity = world.organisation.identities.get(me.emailId);
    if (identity) identity.opens = chosen;
    return {success: true};
  });
  on.get('/api/1.1/check_id_status', ({query}) => {
    const known = world.organisation.identities.has((query.get('emailId') ?? '').toLowerCase());
    return {status: known ? 'registered' : 'available', accountId: known ? HOME : undefined};
  });

  return {newSsoToken};
}
