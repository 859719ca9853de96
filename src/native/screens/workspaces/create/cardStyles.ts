import {StyleSheet} from 'react-native';

/** Styles of the options in the steps that create a workspace. */
export const cardStyles = StyleSheet.create({
  card: {borderWidth: 1, borderColor: '#BDC1C6', borderRadius: 6},
  chosen: {borderColor: '#126df6', backgroundColor: '#F3F8FF'},
});
