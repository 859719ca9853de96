import {Image} from 'expo-image';
import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {fieldsOf, objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {ViewMoreRow} from './Excerpt';
import {frames} from './templateParts';
import {STYLE_CONSTANTS} from './templateConstants';
import type {TemplateProps} from './templateProps';
import {Touch} from './Touch';

interface ItemProps {
  item: Fields;
  onLink: () => void;
  /** Whether the texts of an item without a picture move into the place of the picture. */
  isPictureOptional?: boolean;
}

export function ListItem({item, onLink, isPictureOptional = false}: ItemProps) {
  const picture = textOf(item.image_url);
  const address = textOf(fieldsOf(item.default_action).url);
  return (
    <View style={styles.item}>
      {(!!picture || !isPictureOptional) && (
        <View style={styles.frame}>
          <Image source={picture || null} contentFit="fill" style={styles.picture} />
        </View>
      )}
      <View style={styles.lines}>
        <Text style={styles.text}>{textOf(item.title)}</Text>
        <Text style={styles.subtitle}>{textOf(item.subtitle)}</Text>
        {!!address && (
          <Touch role="link" onPress={onLink} hitSlop={{top: 4, bottom: 10}} style={styles.link}>
            <Text style={[styles.text, styles.address]}>{address}</Text>
          </Touch>
        )}
      </View>
    </View>
  );
}

interface Props extends TemplateProps {
  listPayload?: Fields;
}

/** A list of items with a picture and an optional link. */
export function ListTemplateView({listPayload, template_type, onListItemClick, onViewMoreClick}: Props) {
  if (!listPayload) return null;
  const items = objectsOf<Fields>(listPayload.elements) ?? [];
  return (
    <View style={frames.thin}>
      {items.map((item, index) => (
        <ListItem key={index} item={item} onLink={() => onListItemClick?.(template_type, item)} />
      ))}
      {items.length > 1 && (
        <ViewMoreRow color={colors.zolvaGray} onPress={() => onViewMoreClick?.(template_type, listPayload)} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  item: {
    flexDirection: 'row',
    gap: 10,
    padding: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: STYLE_CONSTANTS.COLOR,
  },
  frame: {borderWidth: STYLE_CONSTANTS.WIDTH, borderColor: STYLE_CONSTANTS.COLOR, alignSelf: 'flex-start'},
  picture: {width: 70, height: 70},
  lines: {flex: 1, gap: 3},
  text: {fontSize: STYLE_CONSTANTS.TEXT_SIZE, fontWeight: '400', color: STYLE_CONSTANTS.TEXT_COLOR},
  subtitle: {color: colors.zolvaGray},
  link: {minHeight: 30, justifyContent: 'center'},
  address: {color: colors.blue},
});
