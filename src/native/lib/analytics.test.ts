import {setAnalyticsService} from '@/platform/analytics';
import {AnalyticsEvents, dataTrack} from './analytics';

const ann = {id: 'a', fN: 'Ann', lN: 'Ash', emailId: 'ann@zolva.test'};
const login = {name: AnalyticsEvents.SuccessFullLogin, props: {via: 'email'}};

afterEach(() => setAnalyticsService());

test.each<[string, boolean, typeof ann | undefined, boolean, unknown[]]>([
  [
    'an event of a signed-in user sends id, event and profile',
    true,
    ann,
    false,
    [
      ['identify', 'a'],
      ['track', 'Successful Login', {via: 'email'}],
      ['profile', {$first_name: 'Ann', $last_name: 'Ash', $email: 'ann@zolva.test'}],
    ],
  ],
  ['disabled tracking sends nothing', false, ann, false, []],
  ['an event without a user is sent as unsuccessful', true, undefined, false, [['track', 'Unsuccessful']]],
  [
    'a service that fails does not stop the app',
    true,
    ann,
    true,
    [
      ['identify', 'a'],
      ['track', 'Unsuccessful'],
    ],
  ],
])('%s', async (_, enabled, person, fails, sent) => {
  const calls: unknown[] = [];
  setAnalyticsService({
    identify: async id => {
      calls.push(['identify', id]);
      if (fails) throw new Error('offline');
    },
    track: (...event) => {
      calls.push(['track', ...event]);
      if (fails) throw new Error('offline');
    },
    setProfile: fields => calls.push(['profile', fields]),
  });
  dataTrack(enabled, person, login);
  await new Promise(setImmediate);
  expect(calls).toEqual(sent);
});
