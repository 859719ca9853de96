import type {ComponentType} from 'react';
import {StyleSheet, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';
import BackButton from '@/components/BackButton';
import {Text} from '@/components/Text';
import {normalize} from '@/lib/normalize';

/** Screens that are still to come, each with what it will be called. */
const titles = {
  // Assistant
  AssistantRootScreen: 'Assistant',
};

function pageFor(title: string): ComponentType<any> {
  return function NotBuiltYet({navigation}) {
    return (
      <SafeAreaView style={styles.page}>
        {navigation?.getState().index > 0 && <BackButton onPress={navigation.goBack} />}
        <View style={styles.middle}>
          <Text style={styles.title}>{title}</Text>
          <Text style={styles.text}>Not built yet</Text>
        </View>
      </SafeAreaView>
    );
  };
}

export const notBuiltYet = Object.fromEntries(
  Object.entries(titles).map(([name, title]) => [name, pageFor(title)]),
) as Record<keyof typeof titles, ComponentType<any>>;

const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: 'white'},
  middle: {flex: 1, alignItems: 'center', justifyContent: 'center', gap: 8},
  title: {fontSize: normalize(20), fontWeight: '600', color: '#202124'},
  text: {fontSize: normalize(15), color: '#9AA0A6'},
});
