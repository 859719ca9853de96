import {FlatList, Pressable, StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {personName, shortName} from '@/lib/names';
import {Avatar, pictureOf} from '../Avatar';
import {keepsCursor} from '../keepsCursor';
import {Text} from '../Text';
import {useSearchedList} from '../useSearchedList';
import type {Mentionable} from './mentions';

interface Props {
  people: Mentionable[];
  /** The text of the message, which contains the "@" and the letters behind it. */
  text: string;
  onChoose: (person: Mentionable) => void;
}

/** The people whose names match the text after the "@". */
export const MentionList = ({people, text, onChoose}: Props) => (
  <FlatList
    ref={useSearchedList(text)}
    data={people}
    keyExtractor={({id = ''}) => id}
    keyboardShouldPersistTaps="always"
    style={styles.list}
    renderItem={({item}) => (
      <Pressable
        {...keepsCursor}
        accessibilityRole="button"
        onPress={() => onChoose(item)}
        style={({pressed}) => [styles.row, pressed && styles.pressed]}
      >
        <Avatar rad={46} {...pictureOf(item, shortName)} />
        <View style={styles.texts}>
          <Text numberOfLines={1} style={styles.name}>
            {personName(item)}
          </Text>
          <Text numberOfLines={1} style={styles.email}>
            {item.emailId}
          </Text>
        </View>
      </Pressable>
    )}
  />
);

const styles = StyleSheet.create({
  list: {maxHeight: 150, flexGrow: 0, borderTopWidth: 1, borderTopColor: '#E6E7E9', backgroundColor: 'white'},
  row: {flexDirection: 'row', alignItems: 'center', paddingVertical: 6, paddingHorizontal: 15},
  pressed: {backgroundColor: colors.grey},
  texts: {flex: 1, marginLeft: 12},
  name: {fontSize: normalize(15), fontWeight: '500', color: colors.color_202124},
  email: {fontSize: normalize(13), color: colors.zolvaGray, marginTop: 2},
});
