import RenderHtml, {type RenderHTMLProps} from '@native-html/render';
import {decode} from 'he';
import {memo, useMemo} from 'react';
import {useWindowDimensions} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {fontFamily} from '@/platform/fonts';
import {openLink} from '@/platform/links';
import {cleanHtml} from './htmlOfOthers';

const baseStyle = {fontFamily, fontSize: normalize(16), color: colors.color_202124};
const systemFonts = fontFamily ? [fontFamily] : [];
const tagsStyles = {p: {marginTop: 0, marginBottom: 4}};
/** The search service marks the words that were searched for. */
const classesStyles = {highlightText: {backgroundColor: '#FFED96'}};
const renderersProps: RenderHTMLProps['renderersProps'] = {
  a: {onPress: (_event, address) => void openLink(address)},
};

/** A short text with formatting that others wrote; its character references are still encoded. */
export const HtmlText = memo(function HtmlText({children}: {children?: string | null}) {
  const {width} = useWindowDimensions();
  const source = useMemo(() => ({html: cleanHtml(decode(children ?? ''))}), [children]);
  if (!source.html.trim()) return null;
  return (
    <RenderHtml
      contentWidth={width}
      source={source}
      baseStyle={baseStyle}
      systemFonts={systemFonts}
      tagsStyles={tagsStyles}
      classesStyles={classesStyles}
      renderersProps={renderersProps}
    />
  );
});
