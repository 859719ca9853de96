import type {ReactNode} from 'react';
import {Image, StyleSheet, View} from 'react-native';

export const WelcomeBackground = ({children}: {children: ReactNode}) => (
  <View style={styles.fill}>
    <Image
      source={require('@/assets/login/welcome_background.png')}
      style={styles.picture}
      accessible={false}
    />
    {children}
  </View>
);

const styles = StyleSheet.create({
  fill: {flex: 1},
  picture: {position: 'absolute', width: '100%', height: '100%', resizeMode: 'stretch'},
});
