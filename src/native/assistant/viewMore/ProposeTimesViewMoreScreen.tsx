import {useLayoutEffect, useRef} from 'react';
import {StyleSheet} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {screenHeader} from '../templates/screenHeader';
import {PickScreen} from './PickScreen';
import {useSelection, type Selection} from './selection';
import {TickList} from './TickList';
import {TopTabs} from './TopTabs';
import type {ViewMoreProps} from './viewMoreProps';

function headingOf({title, elements}: Fields): string {
  if (!objectsOf(elements)?.length) return 'No slots available';
  return `${(title !== 'All' && textOf(title)) || 'Select'} slots`;
}

const SlotTabList = ({item, selection}: {item: Fields; selection: Selection}) => (
  <>
    <Text style={styles.heading}>{headingOf(item)}</Text>
    <TickList items={item.elements} selection={selection} boxColor={colors.color_202124} />
  </>
);

/** All times that the bot proposes for a meeting. The user can choose up to three of them. */
export function ProposeTimesViewMoreScreen({navigation, route}: ViewMoreProps) {
  const {payload, headeTitle, callGoBack} = useRef(route.params).current ?? {};
  const selection = useSelection('Only 3 slots can be proposed');
  useLayoutEffect(() => {
    navigation.setOptions(screenHeader(textOf(headeTitle), callGoBack));
  }, [navigation, headeTitle, callGoBack]);
  if (!payload) return null;

  const groups = objectsOf<Fields>(payload.moreOptions) ?? [];
  return (
    <PickScreen route={route} buttons={payload.footerButtons} selection={selection}>
      {groups.length > 0 ? (
        <TopTabs
          tabs={groups.map(group => ({
            title: textOf(group.title) ?? '',
            content: <SlotTabList item={group} selection={selection} />,
          }))}
        />
      ) : (
        <Text style={styles.heading}>{headingOf({})}</Text>
      )}
    </PickScreen>
  );
}

const styles = StyleSheet.create({
  heading: {padding: 16, fontSize: normalize(16), fontWeight: 'bold', color: colors.color_202124},
});
