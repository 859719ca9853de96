import {useState} from 'react';
import {ScrollView, StyleSheet, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {SvgIcon} from '@/components/SvgIcon';
import {Text} from '@/components/Text';
import {useToday} from '@/components/useMinute';
import {colors} from '@/lib/colors';
import {spanOf} from '@/lib/days';
import {fieldsOf, objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {chosenSlot, getDisplayDateTime} from '../templates/PickSlotTemplateView';
import {frames} from '../templates/templateParts';
import {Touch} from '../templates/Touch';
import type {PlainViewMoreProps, ViewMoreParams} from './viewMoreProps';

/** Returns the time slots of a form, or of the template whose "Other options" button opened the screen. */
function readPayload({formPayload, listPayload}: ViewMoreParams) {
  const payload = fieldsOf(formPayload ?? listPayload);
  const action = objectsOf<Fields>(payload.form_actions)?.[0];
  const group = objectsOf<Fields>(fieldsOf(action?.customData).all_slots)?.[0];
  return {title: group && textOf(action?.title), slots: objectsOf<Fields>(group?.slots) ?? []};
}

/** The suggested time slots for a meeting. A tap on one sends it to the assistant and closes the screen. */
export function FormActionsScreen({route}: PlainViewMoreProps) {
  const [{title, slots, template_type, onListItemClick, callGoBack}] = useState(() => ({
    ...route.params,
    ...readPayload(route.params ?? {}),
  }));
  useToday(); // rerenders at midnight, when "Tomorrow" becomes "Today"
  return (
    <SafeAreaView edges={['left', 'right', 'bottom']} style={styles.screen}>
      <ScrollView contentContainerStyle={styles.content}>
        <View style={[frames.thin, styles.card]}>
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
                <SvgIcon name="Unselected" />
                <Text style={styles.slotText}>{getDisplayDateTime(span)}</Text>
              </Touch>
            );
          })}
        </View>
      </ScrollView>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: 'white'},
  content: {gap: 12, padding: 16, paddingBottom: 32},
  card: {gap: 8, padding: 14},
  heading: {marginTop: 8, fontSize: normalize(13), color: colors.zolvaGray},
  slot: {flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 44},
  slotText: {flex: 1, fontSize: normalize(14), fontWeight: 'bold', color: colors.color_202124},
});
