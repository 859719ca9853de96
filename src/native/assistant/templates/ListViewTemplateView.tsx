import {useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {MarkdownText} from './MarkdownText';
import {frames, MoreLink} from './templateParts';
import {TemplateType} from './templateConstants';
import type {GenericProps} from './templateProps';
import {Touch} from './Touch';

/** A list of entries. A tap runs the action of the entry. */
export function ListViewTemplateView({
  payload,
  isFromViewMore,
  onListItemClick,
  onViewMoreClick,
}: GenericProps) {
  const [first] = useState(payload);
  return (
    <View style={frames.thick}>
      <View style={styles.header}>
        <Text style={styles.headerText}>{textOf(payload?.text)}</Text>
      </View>
      <View style={styles.entries}>
        {objectsOf<Fields>(first?.elements)?.map(({title, subtitle, default_action}, index) => {
          const [name, description] = [textOf(title), textOf(subtitle)];
          if (!name && !description) return null;
          return (
            <Touch
              key={index}
              onPress={() => onListItemClick?.(TemplateType.LIST_VIEW, default_action)}
              style={styles.entry}
            >
              {!!name && <Text style={styles.title}>{name}</Text>}
              {!!description && <MarkdownText text={description} style={styles.subtitle} />}
            </Touch>
          );
        })}
      </View>
      {!isFromViewMore && !!first?.seeMore && (
        <MoreLink text="View more" onPress={() => onViewMoreClick?.(TemplateType.LIST_VIEW, first)} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  header: {padding: 12, backgroundColor: '#F4F4F4'},
  headerText: {fontSize: normalize(15), color: colors.color_202124},
  entries: {gap: 8, padding: 10},
  entry: {gap: 5, padding: 10, borderWidth: 1, borderColor: '#E0E1E9', borderRadius: 5},
  title: {fontSize: normalize(16), fontWeight: 'bold', color: colors.color_202124},
  subtitle: {fontSize: normalize(14), color: colors.zolvaGray},
});
