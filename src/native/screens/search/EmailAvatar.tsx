import {decode} from 'he';
import {useEffect, useState} from 'react';
import {Avatar} from '@/components/Avatar';
import type {Contacts} from '@/database';
import {ContactsDao} from '@/database/operations';
import {fullName} from '@/lib/names';

interface Props {
  /** An address, or a name with the address between "<" and ">". */
  emaild?: string;
  rad?: number;
  textSize?: number;
}

/** The picture of whoever has the address, when the person is known. */
export const EmailAvatar = (props: Props) => <AvatarOf key={props.emaild} {...props} />;

function AvatarOf({emaild = '', rad = 34, textSize = 14}: Props) {
  const decoded = decode(emaild);
  const address = /<(.*?)>/.exec(decoded)?.[1] ?? decoded;
  const [contact, setContact] = useState<Contacts | null>(null);
  useEffect(() => {
    let isShown = true;
    void ContactsDao.getContactFromEmailID(address).then(found => isShown && setContact(found));
    return () => {
      isShown = false;
    };
  }, [address]);
  return (
    <Avatar
      rad={rad}
      textSize={textSize}
      name={contact?.fN ? fullName(contact) : address}
      userId={contact?.id}
      profileIcon={contact?.icon}
    />
  );
}
