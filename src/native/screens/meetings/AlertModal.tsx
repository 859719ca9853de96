import {useImperativeHandle, useRef, useState, type Ref} from 'react';
import {StyleSheet, View} from 'react-native';
import {BottomUpModalShare} from '@/components/BottomUpModalShare';
import {Text} from '@/components/Text';
import {Buttons} from '@/components/ZolvaButton';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

export interface AlertHandle {
  openModal(text: string): void;
  closeModal(): void;
}

export function AlertModal({ref}: {ref: Ref<AlertHandle>}) {
  const sheet = useRef<BottomUpModalShare>(null);
  const [alertTitle, setTitle] = useState('');
  const closeModal = () => sheet.current?.closeBottomDrawer();
  useImperativeHandle(ref, () => ({
    openModal(text) {
      setTitle(text);
      sheet.current?.openBottomDrawer();
    },
    closeModal,
  }));
  return (
    <BottomUpModalShare ref={sheet}>
      <View style={styles.body}>
        <Text style={styles.text}>{alertTitle}</Text>
        <Buttons.Primary text="Ok" onPress={closeModal} />
      </View>
    </BottomUpModalShare>
  );
}

const styles = StyleSheet.create({
  body: {gap: 20, paddingTop: 8, paddingHorizontal: 16},
  text: {fontSize: normalize(16), textAlign: 'center', color: colors.color_202124},
});
