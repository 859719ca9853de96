import {Avatar} from '@/components/Avatar';
import {useContactOf} from '@/components/people/useContactOf';
import {personName} from '@/lib/names';
import {decode} from '@/lib/htmlEntities';

interface Props {
  /** An e-mail address, or a name followed by the address in angle brackets. */
  emaild?: string;
  rad?: number;
  textSize?: number;
}

/** Shows the profile picture of the person with this e-mail address, or initials if the person is unknown. */
export function EmailAvatar({emaild = '', rad = 34, textSize = 14}: Props) {
  const decoded = decode(emaild);
  const address = /<(.*?)>/.exec(decoded)?.[1] ?? decoded;
  const contact = useContactOf(address);
  return (
    <Avatar
      rad={rad}
      textSize={textSize}
      name={personName(contact) || address}
      userId={contact?.id}
      profileIcon={contact?.icon}
    />
  );
}
