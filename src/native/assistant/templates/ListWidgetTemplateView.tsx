import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {fieldsOf, objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {Divider, TemplateButton} from './templateParts';
import {renderImage} from './renderImage';
import {BOT_BORDER_STYLE, STYLE_CONSTANTS} from './templateConstants';
import type {GenericProps} from './templateProps';
import {LiveArea} from './Touch';

interface ItemProps {
  item: Fields;
  onButton: (button: Fields) => void;
}

function Item({item, onButton}: ItemProps) {
  const {image_src, size} = fieldsOf(item.image);
  const {type, button} = fieldsOf(item.value);
  return (
    <View style={styles.item}>
      {renderImage({image: image_src, iconSize: size})}
      <View style={styles.lines}>
        <Text style={styles.title}>{textOf(item.title)}</Text>
        {!!textOf(item.subtitle) && <Text style={styles.grey}>{textOf(item.subtitle)}</Text>}
      </View>
      {type === 'button' && !!button && (
        <TemplateButton button={fieldsOf(button)} onPress={() => onButton(button)} style={styles.button} />
      )}
    </View>
  );
}

const hasContent = ({title, subtitle, image, value}: Fields) => !!(title || subtitle || image || value);

/** A list of items with a picture and a button. */
export function ListWidgetTemplateView({
  payload,
  template_type = '',
  onListItemClick,
  ...place
}: GenericProps) {
  if (!payload) return null;
  return (
    <LiveArea {...place}>
      <View style={styles.box}>
        {!!textOf(payload.description) && (
          <Text style={[styles.grey, styles.description]}>{textOf(payload.description)}</Text>
        )}
        {objectsOf<Fields>(payload.elements)
          ?.filter(hasContent)
          .map((item, index) => (
            <View key={index}>
              {index > 0 && <Divider />}
              <Item item={item} onButton={button => onListItemClick?.(template_type, button)} />
            </View>
          ))}
      </View>
    </LiveArea>
  );
}

const styles = StyleSheet.create({
  box: {borderWidth: STYLE_CONSTANTS.WIDTH, ...BOT_BORDER_STYLE, backgroundColor: 'white'},
  item: {flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 56, padding: 10},
  lines: {flex: 1, gap: 2},
  button: {maxWidth: '45%'},
  title: {fontSize: normalize(15), fontWeight: 'bold', color: colors.color_202124},
  grey: {fontSize: normalize(13), color: colors.zolvaGray},
  description: {paddingHorizontal: 10, paddingTop: 10},
});
