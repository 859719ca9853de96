import {ActivityIndicator, StyleSheet, View} from 'react-native';

/** The app's loading indicator. It fills the available space and is centred in it. */
export const Loader = ({size = 'large'}: {size?: 'small' | 'large'}) => (
  <View style={styles.box}>
    <ActivityIndicator animating size={size} color="#517BD2" />
  </View>
);

const styles = StyleSheet.create({
  box: {flex: 1, height: 80, alignItems: 'center', justifyContent: 'center'},
});
