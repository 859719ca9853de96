import {useState} from 'react';
import {Pressable, StyleSheet} from 'react-native';
import {PlainIcon} from './PlainIcon';

interface Props {
  /** Only where the box starts; from then on it keeps its own state. */
  isChecked?: boolean;
  onValueChange?: (isChecked: boolean) => void;
  accessibilityLabel?: string;
}

export function ZolvaCheckBox({isChecked = false, onValueChange, accessibilityLabel}: Props) {
  const [checked, setChecked] = useState(isChecked);
  const toggle = () => {
    onValueChange?.(!checked);
    setChecked(!checked);
  };
  return (
    <Pressable
      role="checkbox"
      aria-checked={checked}
      accessibilityLabel={accessibilityLabel}
      hitSlop={12}
      onPress={toggle}
      style={[styles.box, checked && styles.checked]}
    >
      {checked && <PlainIcon name="SingleTick" size={16} color="white" />}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  box: {
    width: 20,
    height: 20,
    borderWidth: 1,
    borderColor: '#9AA0A6',
    alignItems: 'center',
    justifyContent: 'center',
  },
  checked: {backgroundColor: '#0D6EFD', borderColor: '#0D6EFD'},
});
