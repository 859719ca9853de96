import {useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {fieldsOf, objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {Touch} from '../templates/Touch';
import {HomeCard, MoreItems} from './HomeCard';
import {countOf, type OnItemPress} from './panelData';

const USUAL_PREVIEW = 3;

interface Props {
  /** Only the first record is used. */
  tryAskingData?: Fields[];
  onItemPress?: OnItemPress;
}

/** Example questions. A tap sends the question to the assistant. */
export function TryAskingWidget({tryAskingData, onItemPress}: Props) {
  const [{listItems, moreItems}] = useState(() => {
    const {previewLength, utterances} = fieldsOf(tryAskingData?.[0]);
    const all = objectsOf<Fields>(utterances) ?? [];
    const count = countOf(previewLength) || USUAL_PREVIEW;
    return {listItems: all.slice(0, count), moreItems: all.slice(count)};
  });
  const chips = (utterances: Fields[]) => (
    <View style={styles.chips}>
      {utterances.map(({title, payload}, index) => (
        <Touch key={index} onPress={() => onItemPress?.(payload)} style={styles.chip}>
          <Text style={styles.text}>{textOf(title)}</Text>
        </Touch>
      ))}
    </View>
  );
  return (
    <HomeCard title="Try Asking..">
      {chips(listItems)}
      <MoreItems text="See more">{chips(moreItems)}</MoreItems>
    </HomeCard>
  );
}

const styles = StyleSheet.create({
  chips: {alignItems: 'flex-start'},
  chip: {
    minHeight: 44,
    justifyContent: 'center',
    marginBottom: 8,
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderRadius: 8,
    backgroundColor: colors.blueLight,
  },
  text: {fontSize: normalize(14), color: colors.color_202124},
});
