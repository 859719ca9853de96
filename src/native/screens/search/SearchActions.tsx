import {useState} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {Icon} from '@/components/Icon';
import {OnBackButton} from '@/components/OnBackButton';
import {Text} from '@/components/Text';
import {t} from '@/i18n';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

interface Props {
  /** Whether there is a search text. Without one, only the filter is offered. */
  canSort: boolean;
  onSort: () => void;
  onFilter: () => void;
}

/** The round button above the results. It opens the buttons for sorting and filtering. */
export function SearchActions({canSort, onSort, onFilter}: Props) {
  const [isOpen, setOpen] = useState(false);
  const close = () => setOpen(false);
  const actions = [
    ...(canSort ? [{text: 'Best match', icon: 'Sort', act: onSort}] : []),
    {text: 'Filter by', icon: 'Filter', act: onFilter},
  ];
  return (
    <>
      {isOpen && (
        <>
          <OnBackButton run={close} />
          <Pressable style={styles.backdrop} onPress={close} accessibilityLabel={t('Close')} />
        </>
      )}
      <View style={styles.column}>
        {isOpen &&
          actions.map(({text, icon, act}) => (
            <Pressable
              key={icon}
              accessibilityRole="button"
              accessibilityLabel={text}
              onPress={() => {
                close();
                act();
              }}
              style={styles.action}
            >
              <Text style={styles.text}>{text}</Text>
              <View style={[styles.circle, styles.dark]}>
                <Icon name={icon} size={normalize(18)} color="white" />
              </View>
            </Pressable>
          ))}
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Sort and filter"
          aria-expanded={isOpen}
          onPress={() => setOpen(!isOpen)}
          style={({pressed}) => [styles.circle, styles.main, pressed && styles.pressed]}
        >
          <Icon name="More" size={normalize(24)} color="white" />
        </Pressable>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  backdrop: {...StyleSheet.absoluteFill, backgroundColor: '#FFFFFFCC'},
  column: {
    position: 'absolute',
    right: 18,
    bottom: 24,
    alignItems: 'flex-end',
    gap: 14,
    pointerEvents: 'box-none',
  },
  action: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 4,
    paddingLeft: 18,
    borderRadius: 28,
    backgroundColor: 'white',
    boxShadow: '0 2px 10px #20212426',
  },
  text: {fontSize: normalize(18), color: colors.color_202124},
  circle: {width: 46, height: 46, borderRadius: 28, alignItems: 'center', justifyContent: 'center'},
  dark: {backgroundColor: '#3C4043'},
  main: {width: 56, height: 56, backgroundColor: '#2A80FD', boxShadow: '0 4px 14px #2A80FD66'},
  pressed: {backgroundColor: '#0B5ED7'},
});
