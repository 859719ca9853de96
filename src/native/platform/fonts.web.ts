import {Asset} from 'expo-asset';
import regular from '@expo-google-fonts/inter/400Regular/Inter_400Regular.ttf';
import medium from '@expo-google-fonts/inter/500Medium/Inter_500Medium.ttf';
import semiBold from '@expo-google-fonts/inter/600SemiBold/Inter_600SemiBold.ttf';
import bold from '@expo-google-fonts/inter/700Bold/Inter_700Bold.ttf';
import icons from '@/assets/fonts/Icomoon.ttf';

export const fontFamily = 'Inter';
export const codeFontFamily = 'monospace';
export const iconFontFamily = 'Icomoon';

const faces = Object.entries({400: regular, 500: medium, 600: semiBold, 700: bold}).map(
  ([weight, file]) =>
    `@font-face{font-family:${fontFamily};font-weight:${weight};font-display:swap;` +
    `src:url("${Asset.fromModule(file).uri}")}`,
);
faces.push(
  `@font-face{font-family:${iconFontFamily};font-display:block;src:url("${Asset.fromModule(icons).uri}")}`,
);
const style = document.createElement('style');
style.textContent = faces.join('');
document.head.append(style);

// Loads all fonts at the start. Otherwise they would be missing if the app goes offline before it needs them.
for (const font of [
  ...[400, 500, 600, 700].map(weight => `${weight} 16px ${fontFamily}`),
  `16px ${iconFontFamily}`,
]) {
  document.fonts.load(font).catch(() => {});
}
