import {memo} from 'react';
import Svg, {Path, Text as SvgText} from 'react-native-svg';
import {fontFamily} from '@/platform/fonts';

const FAMILIES: [color: string, extensions: string][] = [
  ['#DD3646', 'pdf'],
  ['#2F7DF6', 'doc docx odt rtf pages msword'],
  ['#2E9E5B', 'xls xlsx ods csv numbers'],
  ['#FF784B', 'ppt pptx odp key'],
  ['#B7791F', 'zip rar 7z tar gz'],
  ['#7B61FF', 'mp3 m4a wav aac ogg flac audio mpeg'],
  ['#D6459B', 'mp4 mov avi mkv webm 3gp video'],
  ['#1E9C8D', 'png jpg jpeg gif svg webp heic bmp image'],
];
const COLORS = new Map(
  FAMILIES.flatMap(([color, extensions]) => extensions.split(' ').map(extension => [extension, color])),
);

/** A sheet of paper with the file extension on it. The colour depends on the file type. */
export const FileTypeIcon = memo(function FileTypeIcon({
  type = '',
  width = 20,
  height = 25,
}: {
  type?: string;
  width?: number;
  height?: number;
}) {
  const extension = type.toLowerCase();
  const color = COLORS.get(extension) ?? '#80868B';
  return (
    <Svg width={width} height={height} viewBox="0 0 36 45" aria-hidden>
      <Path d="M4 0h20l12 12v29a4 4 0 0 1-4 4h-28a4 4 0 0 1-4-4v-37a4 4 0 0 1 4-4z" fill={color} />
      <Path d="M24 0l12 12h-9a3 3 0 0 1-3-3z" fill="white" opacity={0.5} />
      {extension.length > 0 && extension.length < 5 ? (
        <SvgText
          x={18}
          y={33}
          textAnchor="middle"
          fontFamily={fontFamily}
          fontWeight="700"
          fontSize={extension.length < 4 ? 13 : 11}
          fill="white"
        >
          {extension.toUpperCase()}
        </SvgText>
      ) : (
        <Path d="M8 22h20M8 29h20M8 36h12" stroke="white" strokeWidth={2.5} strokeLinecap="round" />
      )}
    </Svg>
  );
});
