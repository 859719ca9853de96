import {memo} from 'react';
import {StyleSheet, View} from 'react-native';
import {Avatar, pictureOf} from '@/components/Avatar';
import {PlainIcon} from '@/components/PlainIcon';
import {SvgIcon} from '@/components/SvgIcon';
import {shortName} from '@/lib/names';
import type {Author, InAppNotification} from './notificationList';

/** The codes of notifications that the assistant sends. */
const BY_ASSISTANT = new Set(['zceu', 'ztou', 'tra', 'ztdr']);

interface Badge {
  fill: string;
  icon?: string;
  color?: string;
  drawing?: string;
}

const fills = {
  green: '#EAF6EC',
  blue: '#E7F1FF',
  purple: '#F1E9FB',
  red: '#FCEAED',
  yellow: '#FFFBEA',
  grey: '#EFF0F1',
  orange: '#FFF1ED',
};
const mention: Badge = {fill: fills.orange, drawing: 'Mention'};
const room: Badge = {fill: fills.yellow, drawing: 'Yellow_DRIcon'};
const thing: Badge = {fill: fills.blue, icon: 'image', color: '#07377F'};

const BOARDS = new Map<string | undefined, Badge>([
  ['table', {fill: fills.green, icon: 'Data', color: '#135423'}],
  ['document', {fill: fills.blue, icon: 'Files', color: '#07377F'}],
  ['discussion', room],
  ['embeddedweb', {fill: fills.red, icon: 'Globe', color: '#59141C'}],
]);

/** Returns the small icon for the notification's subject. */
function badgeOf({entity, cd}: InAppNotification): Badge | undefined {
  switch (entity) {
    case 'meeting':
      return {fill: fills.orange, icon: 'Day_View', color: '#803C25'};
    case 'messages':
      return cd?.t === 'mm' ? mention : {fill: fills.yellow, icon: 'Discussion_Icon', color: '#806D16'};
    case 'ws':
      return {fill: fills.blue, icon: 'Workspaces', color: '#07377F'};
    case 'posts':
      if (cd?.t === 'pm') return mention;
      if (cd?.ed?.postType === 'comment') return {fill: fills.yellow, icon: 'ViewDetails', color: '#806D16'};
      return room;
    case 'board':
      return cd?.t === 'bne' ? {fill: fills.blue, drawing: 'Blue_Pencil'} : BOARDS.get(cd?.ed?.type);
    case 'task':
      return {fill: fills.purple, icon: 'Outlined7', color: '#381472'};
    case 'automation':
      return {fill: fills.grey, icon: 'Automations', color: '#59141C'};
    default:
      return thing;
  }
}

interface Props {
  author?: Author;
  type: InAppNotification;
}

/** The picture of the person who caused the notification, with a small icon for its subject. */
export const NotificationAvatar = memo(function NotificationAvatar({author, type}: Props) {
  const badge = badgeOf(type);
  return (
    <View style={styles.box}>
      {BY_ASSISTANT.has(type.cd?.t ?? '') ? (
        <PlainIcon name="vantu" size={35} />
      ) : (
        <Avatar
          rad={35}
          {...(author && pictureOf(author, shortName))}
          profileIcon={author?.icon || author?.profileIcon}
          textSize={12}
        />
      )}
      {badge && (
        <View style={[styles.badge, {backgroundColor: badge.fill}]}>
          {badge.drawing ? (
            <SvgIcon name={badge.drawing} width={18} height={18} />
          ) : (
            <PlainIcon name={badge.icon} size={16} color={badge.color} />
          )}
        </View>
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  box: {width: 42, height: 42},
  badge: {
    position: 'absolute',
    top: 20,
    left: 20,
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 0.5,
    borderColor: 'white',
    alignItems: 'center',
    justifyContent: 'center',
  },
});
