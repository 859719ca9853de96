import {StyleSheet, View} from 'react-native';
import {Icon} from '@/components/Icon';

/** A colour to choose. The selected one has a ring and a check mark. */
export function ColorSwatch({color, selectedColor}: {color: string; selectedColor?: string}) {
  const isSelected = color === selectedColor;
  return (
    <View style={[styles.ring, isSelected && {borderWidth: 1.5, borderColor: color}]}>
      <View style={[styles.disc, {backgroundColor: color}]}>
        {isSelected && <Icon name="qn-tick" size={36} color="white" />}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  ring: {
    width: 70,
    height: 70,
    borderRadius: 35,
    borderStyle: 'dashed',
    alignItems: 'center',
    justifyContent: 'center',
  },
  disc: {width: 60, height: 60, borderRadius: 30, alignItems: 'center', justifyContent: 'center'},
});
