import demo from '../demo.json';
import type {Person} from './types';

/** The e-mail address and password that `npm start` prints. */
export const DEMO = demo;

export const HOME = 'acc-northwind';
export const SECOND = 'acc-harbour';

type Row = [id: string, fN: string, lN: string, jTitle: string, dept: string, colour: string];

const ROWS: Row[] = [
  ['demo', 'Alex', 'Morgan', 'Product Lead', 'Product', '#4F7DF3'],
  ['mira', 'Mira', 'Lindholm', 'Head of Design', 'Design', '#E4572E'],
  ['amara', 'Amara', 'Okafor', 'Backend Engineer', 'Engineering', '#7B61FF'],
  ['layla', 'Layla', 'Haddad', 'Customer Success', 'Support', '#1F9D78'],
  ['yuki', 'Yuki', 'Tanaka', 'Mobile Engineer', 'Engineering', '#D94F70'],
  ['rafael', 'Rafael', 'Costa', 'Operations Manager', 'Operations', '#7A4E9C'],
  ['ingrid', 'Ingrid', 'Berg', 'Data Analyst', 'Insights', '#C98A12'],
  ['samuel', 'Samuel', 'Adeyemi', 'Engineering Manager', 'Engineering', '#2B8EA0'],
  ['nora', 'Nora', 'Fitzgerald', 'Marketing Lead', 'Marketing', '#B5532B'],
  ['henrik', 'Henrik', 'Voss', 'Finance', 'Finance', '#5468B5'],
  ['zuri', 'Zuri', 'Mwangi', 'People & Culture', 'People', '#B14C92'],
  ['tomas', 'Tomás', 'Herrera', 'Field Sales', 'Sales', '#3F8F3A'],
  ['priya', 'Priya', 'Nair', 'QA Engineer', 'Engineering', '#6B7280'],
];

export const personId = (name: string) => `u-${name}`;

export const colleagues: (Partial<Person> & Pick<Person, 'id' | 'accountId' | 'fN' | 'emailId'>)[] = ROWS.map(
  ([name, fN, lN, jTitle, dept, color], at) => ({
    id: personId(name),
    accountId: HOME,
    fN,
    lN,
    jTitle,
    dept,
    color,
    emailId: `${name}@example.com`,
    phoneNo: `+49 30 5550 01${String(at + 10)}`,
    empId: `N-${1001 + at}`,
    manager: at === 0 ? '' : 'Samuel Adeyemi',
    // The last person has no picture, so that the app also shows initials somewhere.
    icon: at === ROWS.length - 1 ? 'no-avatar' : 'profile.png',
    look: at,
    isDefaultAccount: true,
  }),
);
