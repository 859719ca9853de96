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

/** Asks before a meeting is cancelled for everybody. */
export function DeleteEventSheet({ref, deleteEvent}: {ref: Ref<DeleteEventHandle>; deleteEvent: () => void}) {
  const sheet = useRef<BottomUpModalShare>(null);
  const closeModal = () => sheet.current?.closeBottomDrawer();
  useImperativeHandle(ref, () => ({openModal: () => sheet.current?.openBottomDrawer(), closeModal}));
  return (
    <BottomUpModalShare ref={sheet}>
      <View style={styles.body}>
        <Text style={styles.question}>Are you sure? Do you really want to delete the event?</Text>
        <Buttons.Danger
          text="Yes, Delete"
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
