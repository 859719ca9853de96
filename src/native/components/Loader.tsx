import {ActivityIndicator, StyleSheet, View} from 'react-native';

/** The app's one sign of waiting; fills the free space and centres itself there. */
export const Loader = ({size = 'large'}: {size?: 'small' | 'large'}) => (
  <View style={styles.box}>
    <ActivityIndicator animating size={size} color="#517BD2" />
  </View>
);

const styles = StyleSheet.create({
  box: {flex: 1, height: 80, alignItems: 'center', justifyContent: 'center'},
});
