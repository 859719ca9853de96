import {Text, View, type StyleProp, type TextStyle} from 'react-native';
import {normalize} from '@/lib/normalize';
import {fontFamily} from '@/platform/fonts';

interface Props {
  name?: string;
  textColor?: string;
  size?: number;
  height?: number;
  width?: number;
  textStyle?: StyleProp<TextStyle>;
  /** Whether to show the whole name instead of its first letter. */
  displayFullText?: boolean;
  twoLettersText?: string;
}

const base: TextStyle = {fontWeight: '600', fontSize: normalize(12), fontStyle: 'normal', fontFamily};

/**
 * Shows the first letter of a person's name instead of a picture. The parent draws the coloured background.
 */
export function LetterAvatar({
  name = '',
  textColor,
  height,
  width,
  textStyle,
  displayFullText = false,
  twoLettersText,
}: Props) {
  const [firstLetter = ''] = name; // destructuring keeps an emoji whole, `name[0]` wouldn't
  return (
    <View style={{height, width, flexDirection: 'column', alignItems: 'center', justifyContent: 'center'}}>
      <Text
        aria-hidden={!displayFullText} // screen readers read the name next to it instead
        adjustsFontSizeToFit
        numberOfLines={1}
        style={[base, {color: textColor}, textStyle, {textTransform: 'capitalize'}]}
      >
        {displayFullText ? name : twoLettersText || firstLetter}
      </Text>
    </View>
  );
}
