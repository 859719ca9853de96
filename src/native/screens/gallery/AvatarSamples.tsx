import {Avatar} from '@/components/Avatar';
import {BoardTypeIcon} from '@/components/BoardTypeIcon';
import {discussion_roomEmoji, workspaceEmojis} from '@/components/logoEmojis';
import {RoomAvatar} from '@/components/RoomAvatar';
import {Sample, Samples} from './Samples';

const MEMBERS = [
  {fN: 'Amal', color: '#8e44ad', id: 'a'},
  {fN: 'Kenji', color: '#e67e22', id: 'b'},
  {fN: 'Rosa', color: '#2ecc71', id: 'c'},
];

export const AvatarSamples = () => (
  <Samples>
    <Sample name="person">
      <Avatar name="amal" />
    </Sample>
    <Sample name="no name">
      <Avatar />
    </Sample>
    <Sample name="picture missing">
      <Avatar name="Rosa" userId="nobody" profileIcon="profile.png" />
    </Sample>
    <Sample name="28, whole text">
      <Avatar name="AK" displayFullText rad={28} textSize={11} color="#0D6EFD" />
    </Sample>
    {['accepted', 'declined', 'tentative'].map(status => (
      <Sample key={status} name={status}>
        <Avatar name="Kenji" meeting status={status} />
      </Sample>
    ))}
    {[1, 2, 3, 4, 12].map(count => (
      <Sample key={count} name={`group of ${count}`}>
        <Avatar isGroupChat groupMembers={MEMBERS} membersCount={count} />
      </Sample>
    ))}
    <Sample name="members on their way">
      <Avatar isGroupChat membersCount={3} />
    </Sample>
    <Sample name="group at 40">
      <Avatar isGroupChat groupMembers={MEMBERS} membersCount={5} rad={40} />
    </Sample>
    {['discussion', 'file', 'document', 'embeddedweb', 'widget', 'table'].map(type => (
      <Sample key={type} name={type}>
        <BoardTypeIcon type={type} />
      </Sample>
    ))}
    <Sample name="other kind, 60">
      <BoardTypeIcon type="other" size={60} />
    </Sample>
    <Sample name="no logo">
      <RoomAvatar />
    </Sample>
    <Sample name="no logo, no circle">
      <RoomAvatar size={30} showCircle={false} />
    </Sample>
    <Sample name="emoji without code">
      <RoomAvatar size={66} boardIcon={{type: 'emoji'}} />
    </Sample>
    {[...workspaceEmojis, ...discussion_roomEmoji].map(val => (
      <Sample key={val.unicode} name={val.unicode}>
        <RoomAvatar boardIcon={{type: 'emoji', val: {...val}}} />
      </Sample>
    ))}
  </Samples>
);
