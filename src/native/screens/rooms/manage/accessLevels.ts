import {AccessLevel} from '@/lib/accessRules';

export interface AccessChoice {
  key: number;
  text: string;
  description: string;
}

/** The access levels for people who are added to a room. */
export const memberPermissions: readonly AccessChoice[] = [
  {key: AccessLevel.FULL, text: 'Full Access', description: 'Can edit and share'},
  {key: AccessLevel.POST, text: 'Post only', description: 'Can post and comment'},
  {key: AccessLevel.COMMENT, text: 'Comment only', description: 'Can view and comment'},
];

/** The access levels for everyone in a workspace or board. */
export const permissionOptions: readonly AccessChoice[] = [
  ...memberPermissions,
  {key: 0, text: 'No Access', description: ''},
];

export const choiceText = (choices: readonly AccessChoice[], access?: number | null) =>
  choices.find(({key}) => key === access)?.text ?? '';

const TITLES = new Map<number | undefined, string>([
  [AccessLevel.COMMENT, 'Comment Only'],
  [AccessLevel.POST, 'Post Only'],
  [AccessLevel.FULL, 'Full Access'],
  [AccessLevel.OWNER, 'Owner'],
]);

/** Returns the text for the access of a workspace or board. */
export const accessTitle = (access?: number) => TITLES.get(access) ?? 'No Access';
