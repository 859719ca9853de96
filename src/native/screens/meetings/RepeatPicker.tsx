import {useImperativeHandle, useRef, useState, type Ref} from 'react';
import {BottomUpModal} from '@/components/BottomUpModal';
import {ChoiceRow} from '@/components/ChoiceRow';
import {SheetTitle} from '@/components/SheetTitle';
import {NO_REPEAT} from './meetingForm';

const OPTIONS = [NO_REPEAT, 'Daily', 'Week days', 'Weekly', 'Monthly', 'Yearly', 'Custom'];

export interface TextPicker {
  openModal(current: string): void;
}

interface Props {
  ref: Ref<TextPicker>;
  /**
   * Whether the meeting already repeats. Then "No repeat" isn't offered, because the server can't end the
   * repetition.
   */
  isSeries: boolean;
  setRepeat: (repeat: string) => void;
}

export function RepeatPicker({ref, isSeries, setRepeat}: Props) {
  const sheet = useRef<BottomUpModal>(null);
  const [isSelected, setSelected] = useState('');
  useImperativeHandle(ref, () => ({
    openModal(current) {
      setSelected(current);
      sheet.current?.open();
    },
  }));
  const choose = (option: string) => {
    setSelected(option);
    setRepeat(option);
    sheet.current?.close();
  };
  return (
    <BottomUpModal ref={sheet} height={560}>
      <SheetTitle>Repeat</SheetTitle>
      {OPTIONS.filter(option => !isSeries || option !== NO_REPEAT).map(option => (
        <ChoiceRow
          key={option}
          text={option}
          isChosen={option === isSelected}
          onPress={() => choose(option)}
        />
      ))}
    </BottomUpModal>
  );
}
