import {useRef} from 'react';
import {ScrollView, StyleSheet, View} from 'react-native';
import {ComposeBar} from '@/components/compose/ComposeBar';
import {KeyboardAwareContainer} from '@/components/KeyboardAwareContainer';
import {LiveSearchPanel} from './LiveSearchPanel';
import {SearchExplorePage} from './SearchExplorePage';

/** The assistant's search tab. It searches while the user types. */
export function AssistantSearchTab() {
  const composeBar = useRef<ComposeBar>(null);
  const panel = useRef<LiveSearchPanel>(null);
  return (
    <KeyboardAwareContainer style={styles.page}>
      <ScrollView style={styles.half} keyboardDismissMode="on-drag">
        <LiveSearchPanel ref={panel} />
      </ScrollView>
      <View style={styles.half}>
        <SearchExplorePage onPressItem={text => composeBar.current?.setText(text)} />
      </View>
      <ComposeBar
        ref={composeBar}
        placeholder="Type something"
        sendButtonText="Go"
        isShowAlwaysSendBtn
        isShowCamera={false}
        isShowAttach={false}
        isShowAudio={false}
        textDidChange={text => panel.current?.sendText(text)}
      />
    </KeyboardAwareContainer>
  );
}

const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: 'white'},
  half: {flex: 1, flexGrow: 1},
});
