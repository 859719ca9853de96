import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {frames} from './templateParts';
import {EmailResultRow, FileResultRow} from './ResultRows';
import {STYLE_CONSTANTS, TemplateType} from './templateConstants';
import type {TemplateProps} from './templateProps';
import {Touch} from './Touch';

interface Props extends TemplateProps {
  searchPayload?: Fields;
}

function Group({group, ...props}: TemplateProps & {group: Fields}) {
  const isEmail = group.type === 'Email';
  if (!isEmail && group.type !== 'Files') {
    return <Text style={styles.pending}>{`---- ${textOf(group.type) ?? ''} template pending ----`}</Text>;
  }
  const results = objectsOf<Fields>(group.elements) ?? [];
  const [first] = results;
  const showAll = () =>
    isEmail
      ? props.onViewMoreClick?.(TemplateType.ZOLVA_SEARCH_CAROUSEL, {elements: [{emails: group.elements}]})
      : props.onViewMoreClick?.(TemplateType.FILES_SEARCH_CAROUSEL, group);
  return (
    <View>
      <View style={styles.band}>
        {isEmail && <View style={styles.dot} />}
        <Text style={[styles.title, isEmail && styles.large]}>{textOf(group.title)}</Text>
        {!!first && (
          <Touch onPress={showAll} style={styles.more}>
            <Text style={styles.count}>{`${results.length - 1} more`}</Text>
          </Touch>
        )}
      </View>
      {!!first &&
        (isEmail ? <EmailResultRow {...props} email={first} /> : <FileResultRow {...props} file={first} />)}
    </View>
  );
}

/** The first result of each kind that a search has found, with a link to the others. */
export function UniversalSearchTemplateView({searchPayload, ...props}: Props) {
  const groups = objectsOf<Fields>(searchPayload?.elements);
  if (!groups?.length) return null;
  return (
    <View style={frames.thin}>
      {groups.map((group, index) => (
        <Group key={index} {...props} group={group} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  band: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 44,
    paddingStart: 12,
    backgroundColor: '#F6F6F8',
  },
  dot: {width: 8, height: 8, borderRadius: 4, backgroundColor: 'green'},
  title: {
    flex: 1,
    paddingVertical: 8,
    fontSize: STYLE_CONSTANTS.TEXT_SIZE,
    color: STYLE_CONSTANTS.TEXT_COLOR,
  },
  large: {fontSize: normalize(17), fontWeight: '500'},
  more: {minHeight: 44, justifyContent: 'center', paddingHorizontal: 12},
  count: {fontSize: normalize(14), fontWeight: '500', color: colors.blue},
  pending: {padding: 12},
});
