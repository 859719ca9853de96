import {TaskPriority, TaskStatus} from '@/lib/tasks';
import type {FilterState, Option} from './filterRules';

export interface Category {
  id: keyof FilterState;
  text: string;
  /** The options to choose from. Categories without options have their own controls. */
  options?: readonly Option[];
}

const options = (entries: Record<string, string>): Option[] =>
  Object.entries(entries).map(([id, title]) => ({id, title}));

const workspace = (text: string): Category => ({id: 'workspace', text});
const dateRange = (text: string): Category => ({id: 'dateRange', text});
const people = (text: string): Category => ({id: 'ownersList1', text});
const recipients = (text: string): Category => ({id: 'ownersList2', text});
const types = (text: string, entries: Record<string, string>): Category => ({
  id: 'types',
  text,
  options: options(entries),
});
const others = (entries: Record<string, string>): Category => ({
  id: 'others',
  text: 'Others',
  options: options(entries),
});

const inWorkspaces = (boardTypes: Record<string, string>) => [
  workspace('Workspace'),
  types('Board Type', boardTypes),
  dateRange('Created date range'),
  people('Workspace Owner'),
];

const CATEGORIES: Record<string, Category[]> = {
  workspace: inWorkspaces({
    table: 'Table',
    document: 'Document',
    embeddedweb: 'Embeded web',
    discussion: 'Discussion',
  }),
  task: [
    workspace('WS name'),
    dateRange('Due-date'),
    {id: 'priority', text: 'Priority', options: TaskPriority},
    {id: 'status', text: 'Status', options: TaskStatus},
    people('Creator'),
    recipients('Assignee'),
  ],
  message: [
    types('Types', {all: 'All', groupChat: 'Chat', discussion: 'Rooms', comment: 'Comments'}),
    people('From user'),
    recipients('To user'),
    workspace('Workspace'),
    dateRange('Date range'),
    others({nFiles: 'Has attachment', nLinks: 'Has link'}),
  ],
  meeting: [workspace('WS name'), people('Organizer'), dateRange('Date')],
  faq: [people('Creator')],
  file: [
    people('Creator'),
    types('Types', {document: 'Plenvo Documents', meetingNotes: 'Meeting Notes'}),
    dateRange('Last Changed Date'),
  ],
  drive: [
    people('Creator'),
    types('Type', {
      spreadsheet: 'Spreadsheet',
      document: 'Document',
      image: 'Image',
      presentation: 'Presentation',
    }),
    dateRange('Last Changed Date'),
  ],
  email: [
    people('Sender'),
    recipients('Recipient'),
    {id: 'subject', text: 'Subject contains'},
    dateRange('Received Date'),
    others({nFiles: 'Has attachment'}),
  ],
};

export const categoriesOf = (tabId = '') =>
  Object.hasOwn(CATEGORIES, tabId) ? CATEGORIES[tabId] : inWorkspaces({});

/**
 * Returns the number of values chosen in a category. A date range has one or two, and a text counts as one.
 */
export function countChosen({id}: Pick<Category, 'id'>, chosen: FilterState): number {
  if (id === 'subject') return chosen.subject ? 1 : 0;
  if (id === 'dateRange')
    return [chosen.dateRange?.startDate, chosen.dateRange?.endDate].filter(Boolean).length;
  return chosen[id]?.length ?? 0;
}
