import {StyleSheet, View} from 'react-native';
import {useSelector} from 'react-redux';
import {BadgeCountView} from '@/components/BadgeCountView';
import {IconButton} from '@/components/IconButton';
import {navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import type {RootState} from '@/store/rootReducer';

const open = () => navigate(ROUTE_NAMES.ZOLVA_NOTIFICATIONS);

/** The bell in the assistant's header, with the number of alerts that weren't seen. */
export function NotificationsButton() {
  const count = useSelector(({vantuNotifications}: RootState) => vantuNotifications.nBell);
  return (
    <View style={styles.box}>
      <IconButton name="notification" label="Notifications" onPress={open} />
      <View style={styles.count} pointerEvents="none">
        <BadgeCountView badgeCount={count} isCountLimit />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  box: {marginRight: 6},
  count: {position: 'absolute', left: 10, top: 34},
});
