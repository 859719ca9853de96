import {useImperativeHandle, useRef, type Ref} from 'react';
import {StyleSheet, View} from 'react-native';
import {BottomUpModalShare} from '@/components/BottomUpModalShare';
import {Text} from '@/components/Text';
import {Buttons} from '@/components/ZolvaButton';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

export interface DeleteEventHandle {
  openModal(): void;
  closeModal(): void;
}

interface Props {
  ref: Ref<DeleteEventHandle>;
  /** Whether the meeting repeats. Then all its dates are deleted. */
  isSeries: boolean;
  deleteEvent: () => void;
}

/** Asks the user to confirm before a meeting is cancelled for everybody. */
export function DeleteEventSheet({ref, isSeries, deleteEvent}: Props) {
  const sheet = useRef<BottomUpModalShare>(null);
  const closeModal = () => sheet.current?.closeBottomDrawer();
  useImperativeHandle(ref, () => ({openModal: () => sheet.current?.openBottomDrawer(), closeModal}));
  return (
    <BottomUpModalShare ref={sheet}>
      <View style={styles.body}>
        <Text style={styles.question}>
          {isSeries
            ? 'This meeting repeats. Do you really want to delete all its dates, for everybody?'
            : 'Are you sure? Do you really want to delete the event?'}
        </Text>
        <Buttons.Danger
          text={isSeries ? 'Yes, Delete All Dates' : 'Yes, Delete'}
          onPress={() => {
            deleteEvent();
            closeModal();
          }}
        />
      </View>
    </BottomUpModalShare>
  );
}

const styles = StyleSheet.create({
  body: {gap: 20, paddingTop: 8, paddingHorizontal: 16},
  question: {
    fontSize: normalize(16),
    lineHeight: normalize(22),
    textAlign: 'center',
    color: colors.color_202124,
  },
});
