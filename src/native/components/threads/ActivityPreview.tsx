import {memo} from 'react';
import {StyleSheet} from 'react-native';
import {combineLatest, of, type Observable} from 'rxjs';
import {switchMap} from 'rxjs/operators';
import type {Components, Contacts, Members, Messages, Posts} from '@/database';
import {colors} from '@/lib/colors';
import type {NamedPerson} from '@/lib/names';
import {normalize} from '@/lib/normalize';
import {decode} from '@/lib/htmlEntities';
import {Text} from '../Text';
import {useObserved} from '../useObserved';
import {messageText, postText} from './activityText';

/** The one line under a title. The text may hold character references, as stored texts do. */
export const PreviewLine = memo(function PreviewLine({text, isStrong}: {text: string; isStrong?: boolean}) {
  return (
    <Text numberOfLines={1} style={[styles.line, isStrong && styles.strong]}>
      {decode(text)}
    </Text>
  );
});

const sender = (item: Messages | Posts): Observable<Contacts | null> =>
  item.from
    .observe()
    .pipe(
      switchMap((member: Members | null) => member?.contact.observe() ?? of(null)),
    ) as Observable<Contacts | null>;

/** What the line tells of the parts: an edit changes them in place. */
const TOLD = ['componentType', 'componentBody', 'componentData'];

type PartsAndSender = [Components[], Contacts | null];
const NOTHING: PartsAndSender = [[], null];

const partsAndSender = (item: Messages | Posts): Observable<PartsAndSender> =>
  combineLatest([item.components.observeWithColumns(TOLD), sender(item)]);

/** The last message of a chat, kept up to date. */
export function LastMessagePreview({message}: {message: Messages}) {
  const seen = useObserved(() => combineLatest([message.observe(), partsAndSender(message)]), [message]);
  const [parts, from] = seen?.[1] ?? NOTHING;
  return <PreviewLine text={messageText({state: message.state, parts, sender: from})} />;
}

interface LastPostProps {
  post?: Posts | null;
  /** Of the room: named while there is nothing else to tell. */
  creator?: NamedPerson | null;
}

/** The last post of a room, kept up to date. */
export function LastPostPreview({post, creator}: LastPostProps) {
  const seen = useObserved(() => (post ? partsAndSender(post) : of(NOTHING)), [post]);
  // Until the post is read there is something else to tell, but it isn't known yet.
  return <PreviewLine text={seen ? postText({parts: seen[0], sender: seen[1]}, creator) : ''} />;
}

const styles = StyleSheet.create({
  line: {flexShrink: 1, fontSize: normalize(14), color: colors.zolvaGray},
  strong: {color: colors.color_202124},
});
