import {useMemo, useRef, useState} from 'react';
import {FlatList, StyleSheet} from 'react-native';
import type {StackScreenProps} from '@react-navigation/stack';
import {Q} from '@nozbe/watermelondb';
import {useDispatch} from 'react-redux';
import {SafeAreaView} from 'react-native-safe-area-context';
import {Header} from '@/components/Header';
import {MemberRow} from '@/components/people/MemberRow';
import {RemovalQuestion} from '@/components/people/RemovalQuestion';
import {observeCreator} from '@/components/chats/observeBoard';
import {useObserved} from '@/components/useObserved';
import {useStoredRecord, useStoredRecords} from '@/components/useStoredRecord';
import {tableNames, type BoardMembers, type Boards, type Contacts} from '@/database';
import {t} from '@/i18n';
import {AccessLevel, discussionsACL} from '@/lib/accessRules';
import {colors} from '@/lib/colors';
import {getUserId} from '@/lib/currentUser';
import {emptyArray} from '@/lib/empty';
import {discussionActions} from '@/store/actions/rooms';
import {memberPermissions, choiceText} from './accessLevels';
import {AccessSheet} from './AccessSheet';

interface Member {
  person: Contacts;
  access: number;
}

/** Lists the members of a room, or of the board that a room belongs to, and their access. */
export function MembersScreen({navigation, route}: StackScreenProps<{members: {board: Boards}}, 'members'>) {
  const {board} = route.params;
  const dispatch = useDispatch();
  const room = useStoredRecord<Boards>(tableNames.Boards, board.id, ['access', 'creator_id']);
  const can = discussionsACL(room);
  const creator = useObserved(() => observeCreator(board), [board, room]);
  const inRoom = useMemo(() => [Q.where('member_board_id', board.id)], [board.id]);
  const links = useStoredRecords<BoardMembers>(tableNames.BoardMembers, inRoom, ['access', 'contact_id']);
  const contacts = useObserved(() => board.members.observe(), [board]) ?? emptyArray;
  /**
   * The access levels that the user has just chosen, by user id. They are shown until the response arrives.
   */
  const [chosenAccess, setChosenAccess] = useState<ReadonlyMap<string, number>>(new Map());
  const accessSheet = useRef<AccessSheet>(null);
  const removal = useRef<RemovalQuestion>(null);

  const at = {wsId: board.wsId, rId: board._id};
  const setAccess = (userId: string, access: number) => {
    setChosenAccess(now => new Map(now).set(userId, access));
    dispatch(
      discussionActions.addMemberAccess(at, {members: [{access, userId}]}, outcome => {
        if (outcome === 'replaced') return;
        setChosenAccess(now => new Map([...now].filter(([id]) => id !== userId)));
      }),
    );
  };
  const remove = (person: Contacts) =>
    removal.current?.ask(person, () =>
      dispatch(discussionActions.leaveDiscussion(at, {removeMembers: [person.id]})),
    );

  const people = new Map(contacts.map(person => [person.id, person]));
  const members = links.flatMap(({contact, access: stored}) => {
    const person = people.get(contact.id ?? '');
    if (!person) return emptyArray;
    const access = chosenAccess.get(person.id) ?? stored;
    // The server may send no access level for the creator.
    return {person, access: access || (person.id === creator?.id ? AccessLevel.OWNER : 0)};
  });
  const isOwner = ({access}: Member) => access === AccessLevel.OWNER;
  const ownersFirst = [...members.filter(isOwner), ...members.filter(member => !isOwner(member))];
  const renderMember = ({item}: {item: Member}) => {
    const {person, access} = item;
    if (isOwner(item)) return <MemberRow person={person} status={t('Owner')} />;
    const isOther = person.id !== getUserId();
    const change = () =>
      accessSheet.current?.open(memberPermissions, access, chosen => setAccess(person.id, chosen));
    return (
      <MemberRow
        person={person}
        status={choiceText(memberPermissions, access)}
        onPressStatus={isOther && can.canEditUserAccessRight ? change : undefined}
        onRemove={isOther && can.canRemoveMember ? () => remove(person) : undefined}
      />
    );
  };

  return (
    <SafeAreaView style={styles.screen}>
      <Header navigation={navigation} title="Members" goBack />
      <FlatList
        data={ownersFirst}
        keyExtractor={({person}) => person.id}
        renderItem={renderMember}
        bounces={false}
        style={styles.list}
      />
      <AccessSheet ref={accessSheet} />
      <RemovalQuestion ref={removal} />
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: 'white'},
  list: {backgroundColor: colors.greyLight},
});
