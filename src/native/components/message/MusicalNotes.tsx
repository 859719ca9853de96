import Svg, {Circle, Path} from 'react-native-svg';

/** The icon of an audio file. */
export const MusicalNotes = ({size, color = 'white'}: {size: number; color?: string}) => (
  <Svg width={size} height={size} viewBox="0 0 24 24" aria-hidden>
    <Path d="M9 18V6l11-2v12M9 10l11-2" stroke={color} strokeWidth={2} fill="none" />
    <Circle cx={6.5} cy={18} r={3} fill={color} />
    <Circle cx={17.5} cy={16} r={3} fill={color} />
  </Svg>
);
