import {format} from 'date-fns/format';
import {useState, type ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';
import {FileTypeIcon} from '@/components/FileTypeIcon';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import {useToday} from '@/components/useMinute';
import {dayLabel} from '@/lib/days';
import {momentOf, textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {MarkdownText} from './MarkdownText';
import {BORDER, TemplateType} from './templateConstants';
import type {TemplateProps} from './templateProps';
import {Touch} from './Touch';

/** Returns the day of a result, such as "Yesterday", or an empty string if the date is invalid. */
function dateToFromNowDaily(value: unknown): string {
  const moment = momentOf(value || undefined);
  return moment === undefined ? '' : dayLabel(moment, {far: day => format(day, 'dd/MM/yyyy')});
}

/** An e-mail that the assistant has found. */
export function EmailResultRow({email, onListItemClick}: TemplateProps & {email?: Fields}) {
  const [shown] = useState(email);
  useToday(); // "Today" becomes "Yesterday" at midnight
  if (!shown) return null;
  const {subject, date, from, attachments, desc} = shown;
  const line = (text: ReactNode, end?: ReactNode) => (
    <View style={styles.line}>
      <View style={styles.fill}>{text}</View>
      {end}
    </View>
  );
  return (
    <Touch onPress={() => onListItemClick?.(TemplateType.ZOLVA_SEARCH_CAROUSEL, shown)} style={styles.email}>
      {line(
        <MarkdownText text={textOf(subject) ?? ''} isPlain numberOfLines={1} style={looks.first} />,
        <Text numberOfLines={1} style={styles.date}>
          {dateToFromNowDaily(date)}
        </Text>,
      )}
      {line(
        <MarkdownText text={textOf(from) ?? ''} isPlain numberOfLines={2} style={looks.second} />,
        Array.isArray(attachments) && attachments.length > 0 && (
          <Icon name="Attachment" size={16} color={GREY} />
        ),
      )}
      <MarkdownText text={textOf(desc) || '(No Body)'} numberOfLines={1} style={looks.body} />
    </Touch>
  );
}

/** A file that the assistant has found. */
export function FileResultRow({file, onListItemClick}: TemplateProps & {file?: Fields}) {
  const [shown] = useState(file);
  useToday(); // "Today" becomes "Yesterday" at midnight
  if (!shown) return null;
  const {fileName, fileType, sharedBy, lastModified} = shown;
  const edited = dateToFromNowDaily(lastModified);
  return (
    <Touch onPress={() => onListItemClick?.(TemplateType.FILES_SEARCH_CAROUSEL, shown)} style={styles.file}>
      <View style={styles.frame}>
        <FileTypeIcon type={textOf(fileType)} width={32} height={40} />
      </View>
      <View style={styles.fill}>
        <MarkdownText text={textOf(fileName) ?? ''} isPlain numberOfLines={1} style={looks.first} />
        {!!textOf(sharedBy) && <Text style={styles.fact}>{`Shared by ${textOf(sharedBy)}`}</Text>}
        {!!edited && <Text style={styles.fact}>{`Last Edited ${edited}`}</Text>}
      </View>
    </Touch>
  );
}

const GREY = '#A7B0BE';
const second = {fontSize: BORDER.TEXT_SIZE, color: BORDER.TEXT_COLOR};
const looks = {
  first: {...second, fontWeight: '500'},
  second,
  body: {fontSize: normalize(13), color: BORDER.TEXT_COLOR},
} as const;
const styles = StyleSheet.create({
  email: {gap: 3, padding: 12},
  line: {flexDirection: 'row', alignItems: 'center', gap: 8},
  fill: {flex: 1},
  date: {fontSize: normalize(13), color: GREY},
  file: {flexDirection: 'row', alignItems: 'center', gap: 12, padding: 10},
  frame: {
    width: 60,
    height: 60,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: BORDER.COLOR,
    borderRadius: 4,
  },
  fact: {fontSize: normalize(14), color: GREY},
});
