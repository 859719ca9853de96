import DateTimePicker from '@react-native-community/datetimepicker';
import {colors} from '@/lib/colors';

export interface MomentPickerProps {
  value: Date;
  /** Whether the user chooses only a day, without a time. */
  isAllDay?: boolean;
  /** The earliest date that can be chosen. */
  minimum?: Date;
  onChange: (value: Date) => void;
}

/** Lets the user choose a date and time, in steps of 15 minutes. */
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
