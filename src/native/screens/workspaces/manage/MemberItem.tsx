import type {ReactNode} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {Avatar, pictureOf} from '@/components/Avatar';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {personName, shortName} from '@/lib/names';

/** Somebody connected with a workspace, as the server lists them. */
export interface WorkspaceMember {
  id: string;
  fN?: string | null;
  lN?: string | null;
  emailId?: string;
  icon?: string;
  color?: string;
  memberStatus?: string;
  role?: {name?: string};
}

type Person = Pick<WorkspaceMember, 'fN' | 'lN' | 'emailId' | 'icon' | 'color'> & {id?: string};

/** A person's picture, name and address, with room for something at the end of the row. */
export function PersonLine({children, ...person}: Person & {children?: ReactNode}) {
  const {emailId} = person;
  const name = personName(person);
  return (
    <View style={styles.row}>
      <Avatar rad={39} {...pictureOf(person)} textSize={normalize(16)} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        {!!emailId && emailId !== name && (
          <Text numberOfLines={1} style={styles.email}>
            {emailId}
          </Text>
        )}
      </View>
      {children}
    </View>
  );
}

const LABELS: Record<string, string> = {
  wsowner: 'Owner',
  wsadmin: 'Admin',
  wsmember: 'Member',
  member: 'Member',
  guest: 'Guest',
  requested: 'Requested',
  invited: 'Invited',
};

/** A joined member may have a higher role. */
export function roleLabel({memberStatus = '', role}: Pick<WorkspaceMember, 'memberStatus' | 'role'>): string {
  const label = LABELS[memberStatus] ?? memberStatus;
  const isHigher = label === 'Member' && (role?.name === 'wsadmin' || role?.name === 'wsowner');
  return isHigher ? LABELS[role.name!] : label;
}

/** Invited or waiting to be let in: listed, but no member yet. */
export const isOutside = ({memberStatus = ''}: WorkspaceMember) =>
  ['invited', 'requested'].includes(memberStatus);

interface Props extends Partial<WorkspaceMember> {
  showRole?: boolean;
  /** Left out where the role can't be changed. */
  onRoleClicked?: (id?: string) => void;
  /** For screen readers, where the host removes by a swipe. */
  onRemove?: () => void;
}

export function MemberItem({
  showRole = false,
  onRoleClicked,
  onRemove,
  memberStatus,
  role,
  ...person
}: Props) {
  const label = roleLabel({memberStatus, role});
  return (
    <PersonLine {...person}>
      {showRole && label !== '' && (
        <Pressable
          onPress={onRoleClicked && (() => onRoleClicked(person.id))}
          accessibilityRole={onRoleClicked && 'button'}
          accessibilityLabel={`${label}, ${shortName(person)}`}
          accessibilityActions={onRemove && [{name: 'remove', label: 'Remove'}]}
          onAccessibilityAction={onRemove}
          style={styles.role}
        >
          <Text style={[styles.roleText, onRoleClicked && styles.link]}>{label}</Text>
        </Pressable>
      )}
    </PersonLine>
  );
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 60, paddingHorizontal: 16},
  texts: {flex: 1, gap: 2},
  name: {fontSize: normalize(16), fontWeight: '500', color: colors.color_202124},
  email: {fontSize: normalize(13), color: colors.zolvaGray},
  role: {minHeight: 44, minWidth: 44, alignItems: 'flex-end', justifyContent: 'center'},
  roleText: {fontSize: normalize(14), color: '#9AA0A6'},
  link: {textDecorationLine: 'underline'},
});
