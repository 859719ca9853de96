import {decode} from './htmlEntities';

type Text = string | null | undefined;

const asRead = (text: Text) => decode(text ?? '').toLowerCase();

/**
 * Whether one of the texts holds what a person looks for. Stored texts may have "&amp;" where "&" is read, and phone
 * keyboards add a blank behind a word.
 */
export function isFoundIn(search: string, ...texts: Text[]): boolean {
  const wanted = search.trim().toLowerCase();
  return texts.some(text => asRead(text).includes(wanted));
}

/** In an SQL condition, behind a column: it holds the text given as `containing(text)`, "%" and "_" taken as they are. */
export const CONTAINS = String.raw`like ? escape '\'`;
export const containing = (text: string) => `%${text.trim().replace(/[\\%_]/g, String.raw`\$&`)}%`;

/** In an SQL condition: the column of a stored name, which may have "&amp;" where "&" is read, as it is shown. */
export const nameAsRead = (column: string) =>
  [
    ['&lt;', '<'],
    ['&gt;', '>'],
    ['&quot;', '"'],
    ['&#39;', "''"],
    ['&#x27;', "''"],
    ['&amp;', '&'],
  ].reduce((sql, [stored, shown]) => `replace(${sql}, '${stored}', '${shown}')`, column);

/** The same for what a stored person is called: who has no name is listed by address. */
export const PERSON_AS_READ = nameAsRead(
  `coalesce(nullif(trim(trim(coalesce("fN", '')) || ' ' || trim(coalesce("lN", ''))), ''), "emailId", '')`,
);
