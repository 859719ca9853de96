import type {ReactNode} from 'react';
import {StyleSheet, View} from 'react-native';
import {normalize} from '@/lib/normalize';
import {Icon} from '../Icon';
import {SvgIcon} from '../SvgIcon';
import {Text} from '../Text';

// The contents of the swipe buttons. The caller provides the colour and the action.

const Face = ({label, children}: {label: string; children: ReactNode}) => (
  <View style={styles.face}>
    {children}
    <Text numberOfLines={1} style={styles.label}>
      {label}
    </Text>
  </View>
);

const whiteIcon = (name: string) => <Icon name={name} size={24} color="white" />;

export const MuteThread = ({mute}: {mute?: boolean}) => (
  <Face label={mute ? 'Unmute' : 'Mute'}>{whiteIcon(mute ? 'Mute' : 'Un_Mute')}</Face>
);
export const StarThread = ({star}: {star?: boolean}) => (
  <Face label={star ? 'Unstar' : 'Star'}>
    {star ? <SvgIcon name="Star_Filled" width={24} height={24} /> : whiteIcon('DR_Starred')}
  </Face>
);
export const DeleteThread = ({text = 'Delete'}: {text?: string}) => (
  <Face label={text}>{whiteIcon('Delete_T')}</Face>
);
export const LeaveThread = ({text = 'Leave'}: {text?: string}) => (
  <Face label={text}>{whiteIcon('LeaveConversation')}</Face>
);
export const RenderContext = () => (
  <Face label="Context">
    <SvgIcon name="ContextIcon" width={16} height={16} color="white" />
  </Face>
);

const styles = StyleSheet.create({
  face: {flex: 1, alignItems: 'center', justifyContent: 'space-evenly', paddingVertical: 6},
  label: {fontSize: normalize(14), color: 'white'},
});
