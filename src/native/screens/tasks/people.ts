import {userIdOf, type Person} from '@/components/people/person';
import type {Contacts} from '@/database';
import {ContactsDao} from '@/database/operations';

const personOf = ({id, fN, lN, emailId, color, icon}: Contacts): Person => ({
  id,
  fN,
  lN,
  emailId,
  color,
  icon,
});

/** Returns the people with these ids. Only the id is returned for people who aren't in the local database. */
export async function lookUp(ids: readonly string[] = []): Promise<Person[]> {
  const contacts = await ContactsDao.getContactsFromIds(ids);
  return contacts.map((contact, index) => (contact ? personOf(contact) : {id: ids[index]}));
}

/** Returns the person with an `id`, because some search results have only an `_id`. */
export const withId = (person: Person): Person => ({...person, id: userIdOf(person)});
