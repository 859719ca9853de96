import {createRef, useState} from 'react';
import {Text} from 'react-native';
import {ActionOptionItem} from '@/components/ActionOptionItem';
import {AttachmentOptionsSheet, type Attachment} from '@/components/options/AttachmentOptionsSheet';
import {BottomUpModal} from '@/components/BottomUpModal';
import {BottomUpModalShare} from '@/components/BottomUpModalShare';
import {ConfirmationModal, confirmationModalRef, ZolvaConfirm} from '@/components/ConfirmationModal';
import {DateRangeSheet} from '@/components/DateRangeSheet';
import {DateTimePickerModal} from '@/components/DateTimePickerModal';
import {OptionsSheet} from '@/components/OptionsSheet';
import {ZolvaButton} from '@/components/ZolvaButton';
import {readBase64} from '@/platform/files';

const menu = createRef<BottomUpModal>();
const tall = createRef<BottomUpModalShare>();
const options = createRef<OptionsSheet>();
const attachments = createRef<AttachmentOptionsSheet>();
const picture = createRef<AttachmentOptionsSheet>();
const moment = createRef<DateTimePickerModal>();
const range = createRef<DateRangeSheet>();

const deleteOptions = [
  {name: 'Delete for everyone', key: 1},
  {name: 'Delete for me', key: 2},
  {name: 'Cancel', key: 3},
];

/** A button for each sheet. The last choice is shown below the buttons. */
export function SheetSamples() {
  const [answer, setAnswer] = useState('');
  const tell = (...answers: unknown[]) => setAnswer(JSON.stringify(answers));
  const tellFiles = async (items: Attachment[], text: string) => {
    const starts = await Promise.all(items.map(({path = ''}) => readBase64(path, 0, 6)));
    tell(text, ...items.map(({filename, mime, size}, index) => [filename, mime, size, starts[index]]));
  };
  const leave = {title: 'When will you be away?', buttonTitle: 'Confirm', isDateRange: true};
  const samples: [string, () => unknown][] = [
    ['Menu', () => menu.current?.open()],
    ['Tall sheet', () => tall.current?.open()],
    ['Delete a message', () => options.current?.openModal(undefined, tell)],
    ['Confirmation', () => ZolvaConfirm.confirm({onOptionClick: tell})],
    ['Attachment', () => attachments.current?.openModal('typed')],
    ['Profile picture', () => picture.current?.handleItemClick({key: 1})],
    ['Date and time', () => moment.current?.openModal('starting', new Date())],
    ['One day', () => range.current?.openModal({title: 'Which day?', buttonTitle: 'Confirm'})],
    ['Days', () => range.current?.openModal(leave)],
    ['Search dates', () => range.current?.openModal({...leave, fromUniversalSearch: true})],
  ];
  return (
    <>
      {samples.map(([name, open]) => (
        <ZolvaButton key={name} text={name} onPress={open} />
      ))}
      <Text>Answer: {answer}</Text>
      <BottomUpModal ref={menu}>
        <ActionOptionItem itemType="header" title="Design team" />
        <ActionOptionItem id="starConversation" isStarred optionSelected={tell} />
        <ActionOptionItem id="mute" optionSelected={tell} />
        <ActionOptionItem id="leave" title="Leave" iconName="LeaveConversation" optionSelected={tell} />
        <ActionOptionItem itemType="titleOnly" title="8 hours" optionSelected={tell} />
      </BottomUpModal>
      <BottomUpModalShare ref={tall} height={340} expandable onDismissSheet={() => tell('dismissed')}>
        <Text style={{padding: 16}}>Drag me</Text>
      </BottomUpModalShare>
      <OptionsSheet ref={options} title="Delete this message?" delteOptionsArray={deleteOptions} />
      <ConfirmationModal ref={confirmationModalRef} />
      <AttachmentOptionsSheet ref={attachments} mediaPreview cameraAction={tellFiles} />
      <AttachmentOptionsSheet ref={picture} fromProfile profile={{icon: 'p1'}} cameraAction={tellFiles} />
      <DateTimePickerModal ref={moment} setDateTime={tell} />
      <DateRangeSheet ref={range} setDateRange={tell} setDateTime={tell} />
    </>
  );
}
