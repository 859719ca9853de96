import {useState, type ReactNode} from 'react';
import {ScrollView, StyleSheet, View} from 'react-native';
import {Icon} from '@/components/Icon';
import {SvgIcon} from '@/components/SvgIcon';
import {Text} from '@/components/Text';
import {useMinute} from '@/components/useMinute';
import {colors} from '@/lib/colors';
import {nothing} from '@/lib/empty';
import {fieldsOf, objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {chosenSlot, getDisplayDateTime, quickSlotsOf} from '../templates/PickSlotTemplateView';
import {ButtonRow, frames} from '../templates/pieces';
import {spanOf} from '../templates/times';
import {Touch} from '../templates/Touch';
import type {PlainViewMoreProps, ViewMoreParams} from './viewMoreProps';

const ORANGE = '#FFA629';
const SAMPLE_SLOT = {start: 1605623400000, end: 1605625200000};
const ANSWERS = [{title: 'Confirm', class: 'p-button'}, {title: 'Decline'}];

/** The times of a meeting form, or those of the template whose "Other options" opened the screen. */
function readPayload({formPayload, listPayload}: ViewMoreParams) {
  const payload = fieldsOf(formPayload ?? listPayload);
  const action = objectsOf<Fields>(payload.form_actions)?.[0];
  if (!action) return {slots: quickSlotsOf(payload)};
  const group = objectsOf<Fields>(fieldsOf(action.customData).all_slots)?.[0];
  return {title: group && textOf(action.title), slots: objectsOf<Fields>(group?.slots) ?? []};
}

const Fact = ({icon, color = colors.zolvaGray, text}: {icon: string; color?: string; text: string}) => (
  <View style={styles.fact}>
    <Icon name={icon} size={normalize(18)} color={color} />
    <Text style={[styles.factText, {color}]}>{text}</Text>
  </View>
);

const Choice = ({isChosen = false, children}: {isChosen?: boolean; children: ReactNode}) => (
  <>
    <SvgIcon name={isChosen ? 'Selected' : 'Unselected'} />
    <Text style={styles.slotText}>{children}</Text>
  </>
);

/** An invitation with the times on offer; a tap on one answers the assistant and closes the screen. */
export function FormActionsScreen({route}: PlainViewMoreProps) {
  const [{title, slots, template_type, onListItemClick, callGoBack}] = useState(() => ({
    ...route.params,
    ...readPayload(route.params ?? {}),
  }));
  useMinute(); // "Tomorrow" becomes "Today" at midnight
  return (
    <ScrollView style={styles.screen} contentContainerStyle={styles.content}>
      <Text style={styles.greeting}>
        Hi Alex, Robin Hale would like to set up a meeting with you and Kim Doyle.
      </Text>
      <Text style={styles.hint}>Deselect the time slots that you cannot make it to.</Text>
      <View style={[frames.thin, styles.card]}>
        <Text style={styles.title}>Starting a Fire</Text>
        <Fact icon="help_recent" text={getDisplayDateTime(SAMPLE_SLOT)} />
        <Fact icon="Location" text="Common Room" />
        <Fact icon="People" text="Robin Hale, Kim Doyle, Alex Reed" />
        <Fact icon="DR_Starred" color={ORANGE} text="Most Popular Slot" />
        <View style={styles.slot}>
          <Choice isChosen>{getDisplayDateTime(SAMPLE_SLOT)}</Choice>
        </View>
        {!!title && (
          <Text accessibilityRole="header" style={styles.heading}>
            {title.toUpperCase()}
          </Text>
        )}
        {slots.map((slot, index) => {
          const span = spanOf(slot);
          if (!span) return null;
          const choose = () => {
            if (!onListItemClick) return;
            onListItemClick(template_type, chosenSlot(slot, span));
            callGoBack?.();
          };
          return (
            <Touch key={index} onPress={choose} style={styles.slot}>
              <Choice>{getDisplayDateTime(span)}</Choice>
            </Touch>
          );
        })}
      </View>
      <ButtonRow buttons={ANSWERS} onPress={nothing} />
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: 'white'},
  content: {gap: 12, padding: 16, paddingBottom: 32},
  greeting: {
    fontSize: normalize(16),
    lineHeight: normalize(22),
    fontWeight: 'bold',
    color: colors.color_202124,
  },
  hint: {fontSize: normalize(14), lineHeight: normalize(20), color: colors.zolvaGray},
  card: {gap: 8, padding: 14},
  title: {fontSize: normalize(18), fontWeight: 'bold', color: colors.color_202124},
  fact: {flexDirection: 'row', alignItems: 'center', gap: 10},
  factText: {flex: 1, fontSize: normalize(14)},
  heading: {marginTop: 8, fontSize: normalize(13), color: colors.zolvaGray},
  slot: {flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 44},
  slotText: {flex: 1, fontSize: normalize(14), fontWeight: 'bold', color: colors.color_202124},
});
