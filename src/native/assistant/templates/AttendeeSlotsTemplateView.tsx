import {format} from 'date-fns/format';
import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {spanOf} from '@/lib/days';
import {objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {CheckRow} from './CheckRow';
import {ButtonRow, frames} from './templateParts';
import {chip} from './ProposeTimesTemplateView';
import type {GenericProps} from './templateProps';
import {LiveArea} from './Touch';
import {spanText} from './times';
import {useLatest} from './useLatest';

const dayOfSlot = (moment: number) => format(moment, 'EEE, MMM dd');

/** Returns the time slots with a valid start, all of them ticked at first. */
const readSlots = (payload?: Fields) =>
  (objectsOf<Fields>(objectsOf<Fields>(payload?.elements)?.[0]?.otherSlots) ?? []).flatMap(slot => {
    const span = spanOf(slot);
    return span
      ? [{start: slot.start, end: slot.end, title: spanText(span, dayOfSlot), isChecked: true}]
      : [];
  });

/** Asks a guest which of several meeting times suit them. They untick the others. */
export function AttendeeSlotsTemplateView({
  payload,
  isFromViewMore,
  isLastMsz,
  onListItemClick,
  callGoBack,
}: GenericProps) {
  const slots = useLatest(() => readSlots(payload));
  if (!payload) return null;
  const toggle = (place: number) =>
    slots.set(slots.current.map((slot, i) => (i === place ? {...slot, isChecked: !slot.isChecked} : slot)));
  const press = (button: Fields) => {
    const selectedSlots = slots.current
      .filter(({isChecked}) => isChecked)
      .map(({title, start, end}) => ({title, start, end}));
    const isLacking = button.title === 'Confirm' && !selectedSlots.length;
    if (isLacking || !onListItemClick) return;
    onListItemClick(payload.template_type, {...button, isFrom: 'respond_slots', selectedSlots});
    if (isFromViewMore) callGoBack?.();
  };
  return (
    <LiveArea isFromViewMore={isFromViewMore} isLastMsz={isLastMsz}>
      <View style={[frames.thin, styles.box]}>
        {!!textOf(payload.text) && <Text style={styles.heading}>{textOf(payload.text)}</Text>}
        {slots.current.map(({title, isChecked}, index) => (
          <CheckRow
            key={index}
            text={title}
            isChecked={isChecked}
            onToggle={() => toggle(index)}
            style={chip.box}
            textStyle={chip.text}
          />
        ))}
        <ButtonRow buttons={payload.buttons} onPress={press} />
      </View>
    </LiveArea>
  );
}

const styles = StyleSheet.create({
  box: {gap: 8, padding: 10},
  heading: {fontSize: 18, fontWeight: 'bold', color: colors.color_202124},
});
