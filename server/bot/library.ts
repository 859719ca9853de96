import {localUrl} from '../organisation/ids';

/** Made-up e-mails, drive files and frequent questions for the search. Their dates are relative to now. */

const HOUR = 3600_000;
const page = (name: string) => localUrl(`pages/file?name=${encodeURIComponent(name)}`);

const SUBJECTS = [
  'Launch press list',
  'Invoice 100% paid',
  'Lake house, second Friday',
  'Your ticket to Valencia',
];
const SENDERS = [
  ['nora', 'Nora Fitzgerald'],
  ['henrik', 'Henrik Dahl'],
  ['zuri', 'Zuri Mwangi'],
  ['tomas', 'Tomas Rivera'],
];

export const mails = () =>
  Array.from({length: 26}, (_, at) => {
    const subject = at < SUBJECTS.length ? SUBJECTS[at] : `Weekly figures, week ${30 - at}`;
    const [name, fullName] = SENDERS[at % SENDERS.length];
    return {
      type: 'email',
      subject,
      from: `${fullName} &lt;${name}@example.com&gt;`,
      sender: `${name}@example.com`,
      to: 'alex@example.com',
      snippet: 'Hi Alex, here is what we talked about. Tell me when something is missing.',
      date: Date.now() - at * 30 * HOUR,
      attachments: at % 3 === 0 ? [{title: 'Figures.xlsx'}] : [],
      redirectUrl: {mob: page(subject)},
    };
  });

export const driveFiles = () =>
  [
    ['Launch plan', 'docx', 'document', 'Nora Fitzgerald'],
    ['Budget, first half', 'xlsx', 'spreadsheet', 'Henrik Dahl'],
    ['Lake at noon', 'png', 'image', 'Zuri Mwangi'],
    ['All hands, spring', 'pptx', 'presentation', 'Samuel Adeyemi'],
  ].map(([name, ext, kind, displayName], at) => ({
    type: 'drive',
    name: `${name}.${ext}`,
    ext,
    fTypes: kind,
    modifiedTime: Date.now() - at * 50 * HOUR,
    owners: [{displayName}],
    webViewLink: page(name),
  }));

export const questions = [
  [
    'How do I get my travel expenses back?',
    'Send a photo of the receipts by the 25th; the money is there before the end of the month.',
  ],
  ['Who may book the workshop room?', 'Everybody. The launch team has it on Fridays.'],
  ["What is O'Neil's rule?", 'Nobody presents more than three slides.'],
];
