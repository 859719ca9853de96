import {StyleSheet} from 'react-native';

/** Shared by the screens that list accounts. */
export const accountStyles = StyleSheet.create({search: {marginHorizontal: 0, marginTop: 0}});
