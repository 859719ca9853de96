import {useRef} from 'react';
import {StyleSheet} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {fieldsOf} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {PickScreen} from './PickScreen';
import {useSelection, type Selection} from './selection';
import {TickList} from './TickList';
import {TopTabs} from './TopTabs';
import type {PlainViewMoreProps} from './viewMoreProps';

const ListViewTabList = ({item, selection}: {item: unknown; selection: Selection}) =>
  item ? <TickList items={item} selection={selection} /> : <Text style={styles.empty}>Empty</Text>;

/** More groups of a list, in tabs. A button at the bottom passes the ticked items to the chat. */
export function ListViewViewMoreScreen({route}: PlainViewMoreProps) {
  const {payload} = useRef(route.params).current ?? {};
  const selection = useSelection('Only 3 items can be selected');
  if (!payload) return null;
  return (
    <PickScreen route={route} buttons={payload.footerButtons} selection={selection} isPrimary>
      <TopTabs
        tabs={Object.entries(fieldsOf(payload.moreData)).map(([title, item]) => ({
          title,
          content: <ListViewTabList item={item} selection={selection} />,
        }))}
      />
    </PickScreen>
  );
}

const styles = StyleSheet.create({
  empty: {padding: 16, fontSize: normalize(14), color: colors.zolvaGray},
});
