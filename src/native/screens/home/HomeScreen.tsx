import {useEffect} from 'react';
import {StyleSheet, View} from 'react-native';
import {useDispatch} from 'react-redux';
import {EmptyStateView} from '@/components/EmptyStateView';
import {homeActions} from '@/store/actions/home';

/** A placeholder for tabs that have no content yet. */
export function HomeScreen() {
  const dispatch = useDispatch();
  useEffect(() => void dispatch(homeActions.getAppPermissions()), [dispatch]);
  return (
    <View style={styles.screen}>
      <EmptyStateView name="home" />
    </View>
  );
}

const styles = StyleSheet.create({screen: {flex: 1, backgroundColor: 'white'}});
