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

/** The people known here by these ids; of others only the id is known. */
export async function lookUp(ids: readonly string[] = []): Promise<Person[]> {
  const contacts = await ContactsDao.getContactsFromIds(ids);
  return contacts.map((contact, index) => (contact ? personOf(contact) : {id: ids[index]}));
}

/** Searches give the id under either of two names. */
export const withId = (person: Person): Person => ({...person, id: userIdOf(person)});
