import {useLayoutEffect, useRef, useState} from 'react';
import {ScrollView, StyleSheet, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {Icon} from '@/components/Icon';
import {IconButton} from '@/components/IconButton';
import {Text} from '@/components/Text';
import {t} from '@/i18n';
import {fieldsOf, objectsOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {shownResultKinds} from '../templates/resultKinds';
import {Touch} from '../templates/Touch';
import {SearchResultSections} from './SearchResultSections';
import type {ViewMoreProps} from './viewMoreProps';

/** Returns the tabs: first one for all results, then one for each kind of results in the answer. */
function filterItems(searchPayload: unknown) {
  const {results, facets, totalNumOfResults} = fieldsOf(fieldsOf(searchPayload).template);
  const kinds = shownResultKinds().map(({id, tab, group, appearance, Tiles}) => ({
    id,
    title: tab,
    count: Number(fieldsOf(facets)[group]) || 0,
    content: (
      <>
        <Text style={styles.title}>{tab}</Text>
        <ScrollView contentContainerStyle={styles.tiles}>
          <Tiles objects={objectsOf<Fields>(fieldsOf(results)[group])} appearance={appearance} isShowAll />
        </ScrollView>
      </>
    ),
  }));
  const all = {
    id: 'all',
    title: 'All Results',
    count: Number(totalNumOfResults) || 0,
    content: <SearchResultSections searchPayload={fieldsOf(searchPayload)} />,
  };
  return [all, ...kinds].filter(({count}) => count > 0);
}

/** The results of the bot's search, with a tab for each kind of results. */
export function SearchDetailsScreen({navigation, route}: ViewMoreProps) {
  const [items] = useState(() => filterItems(route.params?.searchPayload));
  const [selected, setSelected] = useState(items[0]);
  const strip = useRef<ScrollView>(null);
  const places = useRef<Record<string, number>>({});

  useLayoutEffect(() => {
    navigation.setOptions({
      title: '',
      headerStyle: {backgroundColor: 'white'},
      headerLeft: () => <Text style={styles.heading}>Search Details</Text>,
      headerRight: () => (
        <IconButton name="Close" label={t('Close')} color="#A8ACAD" onPress={() => navigation.goBack()} />
      ),
    });
  }, [navigation]);

  const select = (item: (typeof items)[number]) => {
    const place = places.current[item.id];
    if (place !== undefined) strip.current?.scrollTo({x: Math.max(0, place - 100), animated: true});
    setSelected(item);
  };
  return (
    <SafeAreaView edges={['left', 'right', 'bottom']} style={styles.screen}>
      <View key={selected?.id} style={styles.screen}>
        {selected?.content}
      </View>
      {items.length > 0 && (
        <View style={styles.strip}>
          <ScrollView
            ref={strip}
            horizontal
            showsHorizontalScrollIndicator={false}
            accessibilityRole="tablist"
          >
            {items.map(item => {
              const isSelected = item === selected;
              const color = isSelected ? '#000000' : '#99BBCF';
              return (
                <Touch
                  key={item.id}
                  accessibilityRole="tab"
                  aria-selected={isSelected}
                  onLayout={({nativeEvent}) => (places.current[item.id] = nativeEvent.layout.x)}
                  onPress={() => select(item)}
                  style={styles.tab}
                >
                  <Icon name="DR_Chat" size={22} color={color} />
                  <Text style={[styles.tabTitle, {color}]}>
                    {`${item.title} `}
                    <Text style={[styles.count, {color}]}>{`(${item.count})`}</Text>
                  </Text>
                </Touch>
              );
            })}
          </ScrollView>
        </View>
      )}
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: 'white'},
  heading: {paddingLeft: 16, fontSize: normalize(18), fontWeight: '400', color: 'black'},
  title: {padding: 12, fontSize: normalize(15), fontWeight: 'bold', color: '#808080'},
  tiles: {paddingHorizontal: 12, paddingBottom: 16},
  strip: {height: 55, backgroundColor: '#EAEAEA'},
  tab: {minWidth: 85, height: 55, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 8},
  tabTitle: {fontSize: 13},
  count: {fontSize: 12},
});
