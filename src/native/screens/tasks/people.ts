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
export const lookUp = (ids: readonly string[] = []): Promise<Person[]> =>
  Promise.all(
    ids.map(async id => {
      const contact = await ContactsDao.getContactFromId(id);
      return contact ? personOf(contact) : {id};
    }),
  );

export const isKnown = ({fN, emailId}: Person) => !!(fN || emailId);

/** Searches give the id under either of two names. */
export const withId = (person: Person): Person => ({...person, id: userIdOf(person)});
