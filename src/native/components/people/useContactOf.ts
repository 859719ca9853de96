import {useEffect, useState} from 'react';
import type {Contacts} from '@/database';
import {ContactsDao} from '@/database/operations';

export function useContactOf(address: string): Contacts | undefined {
  const [found, setFound] = useState<{address: string; contact: Contacts | null}>();
  useEffect(() => {
    let isWanted = !!address;
    void ContactsDao.getContactFromEmailID(address).then(contact => isWanted && setFound({address, contact}));
    return () => {
      isWanted = false;
    };
  }, [address]);
  return (found?.address === address && found.contact) || undefined;
}
