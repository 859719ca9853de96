import {Component} from 'react';
import {StyleSheet, View} from 'react-native';

const styles = StyleSheet.create({blank: {flex: 1, backgroundColor: 'white'}});

interface Props {
  boardData?: unknown;
  boardID?: string | null;
  newThreadData?: unknown;
  message?: unknown;
}

/** Fills the place that its parent gives it with white. */
export class CameraPlaceholder extends Component<Props> {
  render() {
    return (
      <View style={styles.blank}>
        <View style={styles.blank} />
      </View>
    );
  }
}
