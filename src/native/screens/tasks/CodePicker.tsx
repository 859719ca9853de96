import {useImperativeHandle, useRef, type Ref} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {BottomUpModal} from '@/components/BottomUpModal';
import {CodePill} from '@/components/schedule/CodePill';
import {SheetTitle} from '@/components/SheetTitle';
import {TaskPriority, TaskStatus, type TaskCode} from '@/lib/tasks';

export interface CodePickerHandle {
  openModal(): void;
}

interface Props {
  ref: Ref<CodePickerHandle>;
  title: string;
  codes: readonly TaskCode[];
  onChoose: (code: TaskCode) => void;
}

function CodePicker({ref, title, codes, onChoose}: Props) {
  const sheet = useRef<BottomUpModal>(null);
  useImperativeHandle(ref, () => ({openModal: () => sheet.current?.open()}));
  const choose = (code: TaskCode) => {
    onChoose(code);
    sheet.current?.close();
  };
  return (
    <BottomUpModal ref={sheet} height={450}>
      <SheetTitle>{title}</SheetTitle>
      <View style={styles.list}>
        {codes.map(code => (
          <Pressable
            key={code.id}
            accessibilityRole="button"
            onPress={() => choose(code)}
            style={({pressed}) => [styles.row, pressed && styles.pressed]}
          >
            <CodePill code={code} />
          </Pressable>
        ))}
      </View>
    </BottomUpModal>
  );
}

type PickerProps = Pick<Props, 'ref'>;

export const PriorityPicker = ({ref, setPriority}: PickerProps & {setPriority: Props['onChoose']}) => (
  <CodePicker ref={ref} title="Select Priority" codes={TaskPriority} onChoose={setPriority} />
);
export const StatusPicker = ({ref, setStatus}: PickerProps & {setStatus: Props['onChoose']}) => (
  <CodePicker ref={ref} title="Select Status" codes={TaskStatus} onChoose={setStatus} />
);

const styles = StyleSheet.create({
  list: {paddingHorizontal: 16, paddingVertical: 8},
  row: {minHeight: 50, justifyContent: 'center'},
  pressed: {opacity: 0.5},
});
