import {useRef, useState} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {BottomUpModal} from '@/components/BottomUpModal';
import {Icon} from '@/components/Icon';
import {SvgIcon} from '@/components/SvgIcon';
import {Text} from '@/components/Text';
import {CheckMark} from '@/components/ZolvaCheckBox';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {cellStyles} from './cellStyles';
import type {TableColumn} from './columns';

interface Props {
  column: TableColumn;
  /** The initial value. Later changes are ignored. */
  value: unknown;
  onChange: (value: string | string[]) => void;
}

/** A drop-down list for one or several options. Values are the options' ids. */
export function ChoiceCell({column, value, onChange}: Props) {
  const options = column.data?.values ?? [];
  const isMulti = column.multi === true;
  const [chosen, setChosen] = useState<string[]>(() => [value ?? []].flat() as string[]);
  const sheet = useRef<BottomUpModal>(null);
  const names = options.filter(({id}) => chosen.includes(id)).map(({name}) => name || 'Test');

  const choose = (id: string) => {
    const next = !isMulti
      ? [id]
      : chosen.includes(id)
        ? chosen.filter(other => other !== id)
        : [...chosen, id];
    setChosen(next);
    onChange(isMulti ? next : id);
    if (!isMulti) sheet.current?.close();
  };
  return (
    <>
      <Pressable
        onPress={() => sheet.current?.open()}
        accessibilityRole="button"
        accessibilityLabel={`${column.name}: ${names.join(', ') || 'Select'}`}
        style={[cellStyles.box, styles.box]}
      >
        <Text numberOfLines={2} style={[cellStyles.text, styles.fill, !names.length && cellStyles.empty]}>
          {names.join(', ') || 'Select'}
        </Text>
        <Icon name="DownArrow" size={normalize(12)} color={colors.zolvaGray} />
      </Pressable>
      <BottomUpModal ref={sheet}>
        <View style={styles.list}>
          {options.map(({id, name}) => {
            const isChosen = chosen.includes(id);
            return (
              <Pressable
                key={id}
                onPress={() => choose(id)}
                role={isMulti ? 'checkbox' : 'radio'}
                aria-checked={isChosen}
                aria-label={name || 'Test'}
                style={styles.option}
              >
                {isMulti ? (
                  <CheckMark isChecked={isChosen} />
                ) : (
                  <SvgIcon name={isChosen ? 'Selected' : 'Unselected'} />
                )}
                <Text style={[cellStyles.text, styles.fill]}>{name || 'Test'}</Text>
              </Pressable>
            );
          })}
        </View>
      </BottomUpModal>
    </>
  );
}

const styles = StyleSheet.create({
  box: {flexDirection: 'row', alignItems: 'center', gap: 8},
  fill: {flex: 1},
  list: {paddingTop: 12},
  option: {flexDirection: 'row', alignItems: 'center', gap: 14, minHeight: 48, paddingHorizontal: 20},
});
