import type {ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';
import {FileTypeIcon} from '@/components/FileTypeIcon';
import {Icon} from '@/components/Icon';
import {Picture} from '@/components/Picture';
import {MusicalNotes} from '@/components/message/MusicalNotes';
import {thumbnailAddress, type BoardFile} from '@/lib/boardFiles';
import {colors} from '@/lib/colors';

interface Props {
  file: BoardFile;
  /** The background colour of an attachment's icon. */
  paperColor?: string;
  /** Shown for videos and unknown file types. */
  instead: ReactNode;
}

/** Shows a file's picture, or an icon for its type. Fills its container. */
export function FileThumbnail({file, paperColor = 'white', instead}: Props) {
  switch (file.fileType) {
    case 'image':
      return <Still file={file} />;
    case 'attachment':
      return (
        <View style={[styles.middle, {backgroundColor: paperColor}]}>
          <FileTypeIcon type={file.fileExtension} width={36} height={45} />
        </View>
      );
    case 'audio':
      return (
        <View style={[styles.middle, styles.blue]}>
          <MusicalNotes size={40} color={colors.blue} />
        </View>
      );
    default:
      return instead;
  }
}

/** The icon of a video without a thumbnail. */
export const Camera = () => (
  <View style={[styles.middle, styles.blue]}>
    <Icon name="Contact_VCall" size={40} color={colors.blue} />
  </View>
);

/** The server's thumbnail of a picture or video. */
export const Still = ({file}: {file: BoardFile}) => (
  <Picture
    source={thumbnailAddress(file)}
    recyclingKey={file.id}
    contentFit="cover"
    cachePolicy="disk"
    style={styles.still}
  />
);

const styles = StyleSheet.create({
  middle: {flex: 1, alignItems: 'center', justifyContent: 'center'},
  blue: {backgroundColor: colors.blueLight},
  still: {flex: 1, backgroundColor: colors.grey},
});
