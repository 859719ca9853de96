import {useRef} from 'react';
import {ScrollView, StyleSheet} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {Text} from '@/components/Text';
import {GenericTemplateView} from '../templates/GenericTemplateView';
import type {ViewMoreProps} from './viewMoreProps';

/** Shows a complete answer of the assistant. Its template may change the header of the screen. */
export function TemplateViewMoreScreen(props: ViewMoreProps) {
  const {payload, template_type, onListItemClick, callGoBack} = useRef(props.route.params).current ?? {};
  const given = {...props, payload, template_type, onListItemClick, callGoBack};
  return (
    <SafeAreaView edges={['left', 'right', 'bottom']} style={styles.screen}>
      <ScrollView contentContainerStyle={styles.content}>
        {payload ? <GenericTemplateView {...given} isFromViewMore /> : <Text>---- payload empty ----</Text>}
      </ScrollView>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: 'white'},
  content: {padding: 12, paddingBottom: 32},
});
