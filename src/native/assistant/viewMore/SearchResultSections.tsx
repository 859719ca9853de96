import {useState} from 'react';
import {ScrollView, StyleSheet, View} from 'react-native';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {fieldsOf, objectsOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {shownResultKinds} from '../templates/resultKinds';
import {Touch} from '../templates/Touch';

function sectionsOf(results: unknown) {
  return shownResultKinds()
    .map(kind => {
      const found = objectsOf<Fields>(fieldsOf(results)[kind.group]) ?? [];
      const best = kind.id === 'faqs' && found.find(({bestMatch}) => bestMatch === true);
      return {...kind, rows: best ? [best] : found};
    })
    .filter(({rows}) => rows.length > 0);
}

/** The results of the bot's search, grouped by kind. Only one group is expanded at a time. */
export function SearchResultSections({searchPayload}: {searchPayload?: Fields}) {
  const [{sections, totalSearchResults}] = useState(() => {
    const {templateType, template} = fieldsOf(searchPayload);
    const {results, totalNumOfResults} = fieldsOf(templateType === 'search' && template);
    return {sections: sectionsOf(results), totalSearchResults: Number(totalNumOfResults) || 0};
  });
  const [active, setActive] = useState<string>();
  if (totalSearchResults <= 0) {
    return <Text style={styles.none}>Unable to find results at this moment_2</Text>;
  }
  return (
    <ScrollView contentContainerStyle={styles.list}>
      {sections.map(({id, section, Tiles, rows, appearance}) => {
        const isOpen = id === active;
        return (
          <View key={id}>
            <Touch
              aria-expanded={isOpen}
              onPress={() => setActive(isOpen ? undefined : id)}
              style={styles.header}
            >
              <Icon name={isOpen ? 'Dropdown_Down' : 'Right_Arrow'} size={16} color="#8B959F" />
              <Text style={styles.name}>{section}</Text>
            </Touch>
            {isOpen && <Tiles objects={rows} appearance={appearance} isShowAll />}
          </View>
        );
      })}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  none: {padding: 16, fontSize: normalize(15), color: colors.color_202124},
  list: {gap: 8, padding: 12},
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 48,
    paddingHorizontal: 10,
    borderRadius: 4,
    backgroundColor: '#FCFDFD',
  },
  name: {fontSize: normalize(15), fontWeight: 'bold', color: '#808080'},
});
