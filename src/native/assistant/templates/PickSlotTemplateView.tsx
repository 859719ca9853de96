import {format} from 'date-fns/format';
import {useState} from 'react';
import {StyleSheet, View} from 'react-native';
import {useToday} from '@/components/useMinute';
import {dayLabel, spanOf, type Span} from '@/lib/days';
import {objectsOf, type Fields} from '@/lib/fromOthers';
import {BotTextView} from './BotMessageText';
import {frames, TemplateButton} from './templateParts';
import type {TemplateProps} from './templateProps';
import {spanText} from './times';

const dayOfSlot = (moment: number) => dayLabel(moment, {far: day => format(day, 'dd/MM/yyyy')});
/** Returns the text of a time slot, such as "Today, 02:30 PM to 03:00 PM". */
export const getDisplayDateTime = (span: Span) => spanText(span, dayOfSlot);

/** Returns what `onListItemClick` gets when the user chooses a time slot. */
export const chosenSlot = (slot: Fields, span: Span) => ({
  ...slot,
  selectedSlot: getDisplayDateTime(span),
  selectionType: 'slot',
});

/** The time slots that the assistant suggests for a meeting. A tap chooses one. */
export function PickSlotTemplateView({
  template_type,
  pickSlotPayload,
  onListItemClick,
  onViewMoreClick,
}: TemplateProps & {pickSlotPayload?: Fields}) {
  const [payload] = useState(pickSlotPayload);
  useToday(); // rerenders at midnight, when "Tomorrow" becomes "Today"
  const slots = objectsOf<Fields>(objectsOf<Fields>(payload?.elements)?.[0]?.quick_slots) ?? [];
  const proposal = {selectionType: 'propose_times', payload: 'Propose times'};
  return (
    <View style={styles.template}>
      <BotTextView text={payload?.text} />
      <View style={[frames.thin, styles.box]}>
        {slots.map((slot, index) => {
          const span = spanOf(slot);
          if (!span) return null;
          // The text of the chosen slot contains words such as "Today". It's created when the user taps, because the day
          // may have changed since the last render.
          const choose = () => onListItemClick?.(template_type, chosenSlot(slot, span));
          return (
            <TemplateButton
              key={index}
              button={{class: 'p-button', title: getDisplayDateTime(span)}}
              onPress={choose}
            />
          );
        })}
        <View style={styles.others}>
          <TemplateButton
            button={{title: 'Propose times'}}
            style={styles.other}
            onPress={() => onListItemClick?.(template_type, proposal)}
          />
          <TemplateButton
            button={{title: 'Other options'}}
            style={styles.other}
            onPress={() => onViewMoreClick?.(template_type, payload)}
          />
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  template: {gap: 8},
  box: {gap: 8, padding: 10},
  others: {flexDirection: 'row', gap: 8},
  other: {flex: 1},
});
