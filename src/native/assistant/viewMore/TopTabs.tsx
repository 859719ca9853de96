import {useState, type ReactNode} from 'react';
import {Pressable, ScrollView, StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';

interface Props {
  tabs: readonly {title: string; content: ReactNode}[];
}

/** Pages under a row of their names, which scrolls when it is long. */
export function TopTabs({tabs}: Props) {
  const [current, setCurrent] = useState(0);
  return (
    <View style={styles.fill}>
      <View style={styles.bar}>
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          accessibilityRole="tablist"
          contentContainerStyle={styles.tabs}
        >
          {tabs.map(({title}, index) => (
            <Pressable
              key={index}
              accessibilityRole="tab"
              aria-selected={index === current}
              onPress={() => setCurrent(index)}
              style={[styles.tab, index === current && styles.currentTab]}
            >
              <Text style={[styles.text, index === current && styles.currentText]}>{title}</Text>
            </Pressable>
          ))}
        </ScrollView>
      </View>
      <View key={current} style={styles.fill}>
        {tabs[current]?.content}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: {flex: 1},
  bar: {borderBottomWidth: 1, borderBottomColor: '#E4E5E7'},
  tabs: {flexGrow: 1},
  tab: {
    flexGrow: 1,
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 16,
    borderBottomWidth: 2,
    borderBottomColor: 'transparent',
  },
  currentTab: {borderBottomColor: colors.blue},
  text: {fontSize: normalize(14), color: colors.zolvaGray},
  currentText: {fontWeight: '600', color: colors.color_202124},
});
