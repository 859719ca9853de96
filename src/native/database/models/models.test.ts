import {activeModelClasses, databaseManager, type Boards, type Messages, type Profiles} from '@/database';
import {emptyDatabases} from '../../../../test/databases';
import {signIn} from '../../../../test/signIn';

const create = <T>(table: string, fields: object): Promise<T> =>
  databaseManager.active.write(() =>
    databaseManager.active.get(table).create(record => Object.assign(record, fields)),
  ) as Promise<T>;

beforeEach(async () => {
  await emptyDatabases();
  await signIn('me');
});

test.each(activeModelClasses.map(modelClass => [modelClass.table, modelClass] as const))(
  'every field of %s reads a column',
  async (table, modelClass) => {
    const record = await create<Record<string, unknown>>(table, {});
    const {columnArray} = databaseManager.active.schema.tables[table];
    const numbersAndFlags = columnArray.filter(({type, isOptional}) => type !== 'string' && !isOptional);
    for (const {name} of numbersAndFlags) {
      const property = name === 'updated_at' ? 'updatedAt' : name;
      expect([property, record[property]]).not.toEqual([property, undefined]);
    }
    expect(record).toBeInstanceOf(modelClass);
  },
);

test('a column without a value holds the empty value of its type, or null if it is optional', async () => {
  const board = await create<Boards>('Boards', {name: null, star: 'yes', unreadCount: '3', logo: undefined});
  expect(board).toMatchObject({name: '', star: false, unreadCount: 0, logo: undefined, access: null});
  const message = await create<Messages>('Messages', {remind: [{userId: 'me'}], sentOn: '2026-01-02T00:00Z'});
  expect(message).toMatchObject({remind: [{userId: 'me'}], deliveredOn: null, allRead: null});
  expect(+message.sentOn).toBe(Date.UTC(2026, 0, 2));
  expect(+message.sortTime).toBe(0);
});

test('updating a profile clears missing values, and deleting it deletes only its own work hours', async () => {
  const [profile, other] = [await create<Profiles>('Profiles', {}), await create<Profiles>('Profiles', {})];
  await databaseManager.active.write(async () => {
    await profile.update(() => profile.updateProfile({fN: 'Ada', icon: 'profile.png', isOnboarded: true}));
    await profile.update(() => profile.updateProfile({fN: 'Ada', nPrefs: {dndTill: -1}}));
    for (const owner of [profile, profile, other]) await owner.addWorkHour({a: true, s: 9, start: '09:00'});
  });
  expect(profile.get()).toMatchObject({fN: 'Ada', icon: '', isOnboarded: false, nPrefs: {dndTill: -1}});
  expect(await profile.workHours.fetch()).toMatchObject([{a: true, s: 9, e: 0}, {start: '09:00'}]);

  await databaseManager.active.write(() => profile.delete());
  expect(await databaseManager.active.get('Profiles').query().fetchIds()).toEqual([other.id]);
  expect(await databaseManager.active.get('WorkHours').query().fetchCount()).toBe(1);
});
