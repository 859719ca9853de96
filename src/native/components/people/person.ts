import type {UserObject} from '@/database';

/** A person as the pickers get them from the server. */
export interface Person extends UserObject {
  _id?: string;
  /** "recent" for a recent contact. */
  type?: string;
}

/** What the server knows a person by, who carries it as `_id` in some answers and as `id` in others. */
export const userIdOf = ({_id, id}: Pick<Person, '_id'> & Partial<Pick<Person, 'id'>>): string =>
  _id || id || '';

/** The people who aren't among `others`. */
export const without = (people: readonly Person[], others: readonly Person[]): Person[] => {
  const ids = new Set(others.map(({id}) => id));
  return people.filter(({id}) => !ids.has(id));
};

/** One entry for each person: the place of the first, the values of the last. */
export const removeDuplicates = (people: readonly Person[]): Person[] => [
  ...new Map(people.map(person => [person.id, person])).values(),
];
