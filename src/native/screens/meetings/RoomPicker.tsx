import {useImperativeHandle, useRef, useState, type Ref} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {useDispatch, useSelector} from 'react-redux';
import {BottomUpModal} from '@/components/BottomUpModal';
import {ChoiceRow} from '@/components/ChoiceRow';
import {Loader} from '@/components/Loader';
import {SearchBox} from '@/components/SearchBox';
import {SheetTitle} from '@/components/SheetTitle';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {emptyArray} from '@/lib/empty';
import type {MeetingRoom} from '@/lib/meetings';
import {normalize} from '@/lib/normalize';
import {meetingActions} from '@/store/actions/meetings';
import type {RootState} from '@/store/rootReducer';

export interface RoomPickerHandle {
  openModal(): void;
}

const SHOWN_AT_FIRST = 4;
const keyOf = ({id, email}: MeetingRoom) => id ?? email;

export function RoomPicker({
  ref,
  setRoom,
}: {
  ref: Ref<RoomPickerHandle>;
  setRoom: (room: MeetingRoom) => void;
}) {
  const dispatch = useDispatch();
  const rooms: readonly MeetingRoom[] = useSelector(
    ({meetingsReducer}: RootState) => meetingsReducer.roomsList ?? emptyArray,
  );
  const sheet = useRef<BottomUpModal>(null);
  const [query, setQuery] = useState('');
  const [chosen, setChosen] = useState<MeetingRoom>();
  const [isExpanded, setExpanded] = useState(false);
  const [isLoading, setLoading] = useState(false);

  const search = (text: string) => {
    setQuery(text);
    setLoading(true);
    dispatch(
      meetingActions.getRoomList(text.toUpperCase(), outcome => {
        if (outcome !== 'replaced') setLoading(false);
      }),
    );
  };
  useImperativeHandle(ref, () => ({
    openModal() {
      search('');
      sheet.current?.open();
    },
  }));
  const choose = (room: MeetingRoom) => {
    setRoom({...room});
    setChosen(room);
    sheet.current?.close();
  };
  return (
    <BottomUpModal ref={sheet}>
      <SheetTitle>Room</SheetTitle>
      <SearchBox placeholder="Search a room..." value={query} onChangeText={search} />
      <View style={styles.list}>
        {isLoading ? (
          <Loader />
        ) : (
          <>
            {(isExpanded ? rooms : rooms.slice(0, SHOWN_AT_FIRST)).map(room => (
              <ChoiceRow
                key={keyOf(room)}
                text={room.name ?? ''}
                isChosen={!!chosen && keyOf(room) === keyOf(chosen)}
                onPress={() => choose(room)}
              />
            ))}
            {rooms.length > SHOWN_AT_FIRST && (
              <Pressable
                accessibilityRole="button"
                onPress={() => setExpanded(!isExpanded)}
                style={styles.more}
              >
                <Text style={styles.link}>{isExpanded ? 'Show less' : 'Show more'}</Text>
              </Pressable>
            )}
          </>
        )}
      </View>
    </BottomUpModal>
  );
}

const styles = StyleSheet.create({
  // High enough for the short list, so that the height of the sheet doesn't change while the user types.
  list: {minHeight: 230},
  more: {minHeight: 44, justifyContent: 'center', paddingHorizontal: 16, alignSelf: 'flex-start'},
  link: {fontSize: normalize(15), color: colors.blue},
});
