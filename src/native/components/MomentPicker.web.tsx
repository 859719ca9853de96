import {format} from 'date-fns/format';
import {isValid} from 'date-fns/isValid';
import type {CSSProperties} from 'react';
import {StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {fontFamily} from '@/platform/fonts';
import type {MomentPickerProps} from './MomentPicker';

const STEP_SECONDS = 15 * 60;

const styles = StyleSheet.create({box: {padding: 16}});

const input: CSSProperties = {
  boxSizing: 'border-box',
  width: '100%',
  height: 56,
  padding: '0 16px',
  border: '1px solid #BDC1C6',
  borderRadius: 8,
  fontFamily,
  fontSize: 17,
  color: colors.color_202124,
  backgroundColor: 'white',
};

/** Uses the browser's own date field. */
export function MomentPicker({value, isAllDay, minimum, onChange}: MomentPickerProps) {
  const text = (date: Date) => format(date, isAllDay ? 'yyyy-MM-dd' : "yyyy-MM-dd'T'HH:mm");
  return (
    <View style={styles.box}>
      <input
        aria-label="Date and time"
        type={isAllDay ? 'date' : 'datetime-local'}
        step={isAllDay ? undefined : STEP_SECONDS}
        min={minimum && text(minimum)}
        defaultValue={text(value)}
        onChange={({target}) => {
          // Browsers read a date without a time as UTC, which can be another day. So the time is added.
          const date = new Date(target.value + (isAllDay ? `T${format(value, 'HH:mm')}` : ''));
          // While the user types the year, the field contains dates of the distant past. They are ignored.
          if (isValid(date) && !target.validity.rangeUnderflow) onChange(date);
        }}
        style={input}
      />
    </View>
  );
}
