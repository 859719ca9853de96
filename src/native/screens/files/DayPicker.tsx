import DateTimePicker from '@react-native-community/datetimepicker';
import {useEffect} from 'react';
import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';

export interface DayPickerProps {
  /** What it shows until a day is chosen. */
  label: string;
  value: Date | null;
  /** For a picker that always shows a day: it begins with this one. */
  initial: Date;
  /** The chosen day as a text. */
  text: string;
  minimum?: Date;
  maximum?: Date;
  onChange: (day: Date) => void;
}

/** A small field that picks one day. It tells only changes, so the day that it begins with is chosen here. */
export function DayPicker({label, value, initial, minimum, maximum, onChange}: DayPickerProps) {
  useEffect(() => {
    if (!value) onChange(initial);
  });
  return (
    <View style={styles.field}>
      <Text>{label}</Text>
      <DateTimePicker
        accessibilityLabel={label}
        mode="date"
        display="compact"
        value={value ?? initial}
        minimumDate={minimum}
        maximumDate={maximum}
        themeVariant="light"
        onValueChange={(_event, day) => onChange(day)}
      />
    </View>
  );
}

const styles = StyleSheet.create({field: {alignItems: 'flex-start', gap: 6}});
