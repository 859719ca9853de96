import React from 'react';
import {Animated, Easing, Pressable, StatusBar, StyleSheet, View} from 'react-native';
import {SafeAreaInsetsContext} from 'react-native-safe-area-context';
import {t} from '@/i18n';
import {normalize} from '@/lib/normalize';
import {isWeb} from '@/platform/flags';
import {onReachability} from '@/platform/reachability';
import {Icon} from './Icon';
import {Text} from './Text';

/** The text swings twice to each side. */
const animationConstants = {
  DURATION: 800,
  TO_VALUE: 4,
  INPUT_RANGE: [0, 0.5, 1, 1.5, 2, 2.5, 3, 3.5, 4],
  OUTPUT_RANGE: [0, -15, 0, 15, 0, -15, 0, 15, 0],
};

/**
 * Shows on every screen that the phone is offline, until it is online again or the user closes the banner.
 */
export class OfflineBanner extends React.Component<object, {isConnected: boolean}> {
  state = {isConnected: true};

  private shake = new Animated.Value(0);
  private translateX = this.shake.interpolate({
    inputRange: animationConstants.INPUT_RANGE,
    outputRange: animationConstants.OUTPUT_RANGE,
  });
  private stopListening?: () => void;

  componentDidMount() {
    this.stopListening = onReachability(this.setNetworkStatus);
  }

  componentWillUnmount() {
    this.stopListening?.();
  }

  private setNetworkStatus = (isConnected: boolean) => {
    this.setState({isConnected});
    if (isConnected) return;
    this.shake.setValue(0);
    Animated.timing(this.shake, {
      toValue: animationConstants.TO_VALUE,
      duration: animationConstants.DURATION,
      easing: Easing.bounce,
      useNativeDriver: !isWeb,
    }).start();
  };

  private onCloseClick = () => this.setState({isConnected: true});

  render() {
    if (this.state.isConnected) return null;
    return (
      <SafeAreaInsetsContext.Consumer>
        {insets => {
          const belowStatusBar = {paddingTop: (insets?.top ?? 0) + 16};
          return (
            <View style={[styles.bar, belowStatusBar]} accessibilityRole="alert">
              <StatusBar barStyle="light-content" />
              <Animated.View style={{transform: [{translateX: this.translateX}]}}>
                <Text translate accessibilityLiveRegion="polite" style={styles.text}>
                  ERRORS.OFFLINE
                </Text>
              </Animated.View>
              <Pressable
                style={[styles.close, belowStatusBar, {right: (insets?.right ?? 0) + 5}]}
                onPress={this.onCloseClick}
                accessibilityRole="button"
                accessibilityLabel={t('Close')}
              >
                <Icon name="Close" size={normalize(18)} color="white" />
              </Pressable>
            </View>
          );
        }}
      </SafeAreaInsetsContext.Consumer>
    );
  }
}

const styles = StyleSheet.create({
  bar: {width: '100%', alignItems: 'center', backgroundColor: '#930F1F'},
  text: {margin: 8, color: 'white', fontWeight: '500', fontSize: normalize(14)},
  // Has the height and padding of the bar, so that the icon is beside the middle of the text in every text size.
  close: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    minWidth: 44,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
