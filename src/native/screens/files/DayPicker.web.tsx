import {format} from 'date-fns/format';
import type {CSSProperties} from 'react';
import {readDay} from '@/components/dateRange';
import {colors} from '@/lib/colors';
import {fontFamily} from '@/platform/fonts';
import type {DayPickerProps} from './DayPicker';

const input: CSSProperties = {
  boxSizing: 'border-box',
  width: 150,
  height: 44,
  padding: '0 10px',
  border: '1px solid #BDC1C6',
  borderRadius: 6,
  fontFamily,
  fontSize: 15,
  color: colors.color_202124,
  backgroundColor: 'white',
};

const dayText = (day?: Date | null) => (day ? format(day, 'yyyy-MM-dd') : undefined);

/** The browser's date field. */
export const DayPicker = ({label, value, minimum, maximum, onChange}: DayPickerProps) => (
  <input
    aria-label={label}
    type="date"
    min={dayText(minimum)}
    max={dayText(maximum)}
    value={dayText(value) ?? ''}
    onChange={({target}) => {
      const day = readDay(target.value);
      if (day && target.validity.valid) onChange(day);
    }}
    style={input}
  />
);
