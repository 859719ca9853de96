import {memo} from 'react';
import {Image, View, type ViewStyle} from 'react-native';
import {normalize} from '@/lib/normalize';
import {PlainIcon} from './PlainIcon';

const KINDS = new Map([
  ['discussion', {tile: '#FCEAED', icon: 'DR_Chat', color: '#59141C'}],
  ['file', {tile: '#E7F1FF', icon: 'WsFile', color: '#202124'}],
  ['document', {tile: '#E7F1FF', icon: 'Files', color: '#07377F'}],
  ['embeddedweb', {tile: '#FFFBEA', icon: 'Globe', color: '#806D16'}],
  ['widget', {tile: '#F1E9FB', icon: 'Automations', color: '#381472'}],
  ['table', {tile: '#EAF6EC', icon: 'Table', color: '#135423'}],
]);

const tileStyle: ViewStyle = {
  width: normalize(44),
  height: normalize(44),
  borderRadius: 8,
  alignItems: 'center',
  justifyContent: 'center',
};

/**
 * The icon of a room, document, table or other board type. An unknown type gets a default picture, which is
 * 20 pixels smaller than `size`. So without a `size`, that picture is invisible.
 */
export const BoardTypeIcon = memo(function BoardTypeIcon({type = '', size}: {type?: string; size?: number}) {
  const kind = KINDS.get(type);
  if (kind) {
    return (
      <View style={[tileStyle, {backgroundColor: kind.tile}]}>
        <PlainIcon name={kind.icon} size={normalize(28)} color={kind.color} />
      </View>
    );
  }
  const side = Math.max(0, (size || 20) - 20);
  return <Image source={require('@/assets/NewDiscussionIcon.png')} style={{width: side, height: side}} />;
});
