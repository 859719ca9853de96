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
  /** Show the whole name in place of its first letter. */
  displayFullText?: boolean;
  twoLettersText?: string;
}

const base: TextStyle = {fontWeight: '600', fontSize: normalize(12), fontStyle: 'normal', fontFamily};

/** The letters of a person without a picture; the frame around them has the colour. */
export function LetterAvatar({
  name = '',
  textColor,
  height,
  width,
  textStyle,
  displayFullText = false,
  twoLettersText,
}: Props) {
  const [firstLetter = ''] = name; // by character: an emoji is two code units long
  return (
    <View style={{height, width, flexDirection: 'column', alignItems: 'center', justifyContent: 'center'}}>
      <Text
        aria-hidden={!displayFullText} // the name beside it says more than its letter
        adjustsFontSizeToFit
        numberOfLines={1}
        style={[base, {color: textColor}, textStyle, {textTransform: 'capitalize'}]}
      >
        {displayFullText ? name : twoLettersText || firstLetter}
      </Text>
    </View>
  );
}
