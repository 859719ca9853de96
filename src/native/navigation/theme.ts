import {DefaultTheme, type Theme} from '@react-navigation/native';
import {colors} from '@/lib/colors';
import {fontFamily} from '@/platform/fonts';

/**
 * The theme for headers that React Navigation draws itself. Without `fonts`, they would have a different
 * font.
 */
export const theme: Theme = {
  ...DefaultTheme,
  colors: {...DefaultTheme.colors, primary: colors.blue, background: 'white', text: colors.color_202124},
  fonts: {
    regular: {fontFamily, fontWeight: '400'},
    medium: {fontFamily, fontWeight: '500'},
    bold: {fontFamily, fontWeight: '600'},
    heavy: {fontFamily, fontWeight: '700'},
  },
};
