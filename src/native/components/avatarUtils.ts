import type {ViewStyle} from 'react-native';

export interface PaletteEntry {
  bgColor: string;
  textColor?: string;
}

export const sumChars = (name?: string): number =>
  name ? name.split('').reduce((sum, unit) => sum + unit.charCodeAt(0), 0) : 1;

/** Returns the colour that belongs to a name. The same name always gets the same colour. */
export const getColor = <Entry>(name: string | undefined, palette: readonly Entry[]): Entry =>
  palette[sumChars(name) % palette.length];

export const generateBackgroundStyle = (
  name: string | undefined,
  chosen: PaletteEntry | undefined,
  palette: readonly PaletteEntry[],
): ViewStyle => ({backgroundColor: (chosen ?? getColor(name, palette)).bgColor});

export const getContainerStyle = (_size?: number, _source?: unknown, borderRadius?: number): ViewStyle => ({
  ...(borderRadius ? {borderRadius} : undefined),
  borderWidth: 1,
  borderColor: 'transparent',
  alignItems: 'center',
  justifyContent: 'center',
});
