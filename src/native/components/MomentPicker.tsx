import DateTimePicker from '@react-native-community/datetimepicker';
import {colors} from '@/lib/colors';

export interface MomentPickerProps {
  value: Date;
  /** Only days, no time of day. */
  isAllDay?: boolean;
  /** The earliest moment that can be picked. */
  minimum?: Date;
  onChange: (value: Date) => void;
}

/** Picks a moment in steps of a quarter of an hour. */
export function MomentPicker({value, isAllDay, minimum, onChange}: MomentPickerProps) {
  return (
    <DateTimePicker
      value={value}
      mode={isAllDay ? 'date' : 'datetime'}
      display="spinner"
      minuteInterval={15}
      minimumDate={minimum}
      textColor={colors.color_202124}
      themeVariant="light"
      onValueChange={(_event, date) => onChange(date)}
    />
  );
}
