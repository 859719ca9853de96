import DateTimePicker from '@react-native-community/datetimepicker';

export interface DayPickerProps {
  /** What it shows until a day is chosen. */
  label: string;
  value: Date | null;
  /** The chosen day as a text. */
  text: string;
  minimum?: Date;
  maximum?: Date;
  onChange: (day: Date) => void;
}

/** A small field that picks one day. */
export const DayPicker = ({label, value, minimum, maximum, onChange}: DayPickerProps) => (
  <DateTimePicker
    accessibilityLabel={label}
    mode="date"
    display="compact"
    value={value ?? new Date()}
    minimumDate={minimum}
    maximumDate={maximum}
    themeVariant="light"
    onValueChange={(_event, day) => onChange(day)}
  />
);
