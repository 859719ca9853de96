import {useRef} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';
import type {BottomTabBarProps} from '@react-navigation/bottom-tabs';
import {useDispatch, useSelector} from 'react-redux';
import {BadgeCountView, badgeOnTab} from '@/components/BadgeCountView';
import {Icon} from '@/components/Icon';
import {colors} from '@/lib/colors';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {vantuActions} from '@/store/actions/notifications';
import type {RootState} from '@/store/rootReducer';
import type {TabRouteItem} from '@/store/slices/bottomTab';
import {ProfileIcon} from './ProfileIcon';
import {SpeechToTextModal} from './SpeechToTextModal';
import {VantuIcon} from './VantuIcon';

/** The tab bar. It shows the tabs that the user has chosen. */
export function MainTabBar({state, descriptors, navigation}: BottomTabBarProps) {
  const dispatch = useDispatch();
  const selectedRoutes = useSelector(({bottomTab}: RootState) => bottomTab.selectedRoutes);
  const bellCount = useSelector(({vantuNotifications}: RootState) => vantuNotifications.nBell);
  const {bottom} = useSafeAreaInsets();
  const speech = useRef<SpeechToTextModal>(null);

  const focused = state.routes[state.index].name;
  const items = selectedRoutes.flatMap(item => {
    const route = state.routes.find(({name}) => name === item.name);
    return route ? [{...item, key: route.key}] : [];
  });
  const isBehindMore = !items.some(({name}) => name === focused);

  const press = ({name, key}: {name: string; key: string}) => {
    const isFocused = name === focused;
    const event = navigation.emit({type: 'tabPress', target: key, canPreventDefault: true});
    if (!isFocused && !event.defaultPrevented) {
      navigation.navigate(name === 'Vantu' ? ROUTE_NAMES.VANTU : name);
    }
  };
  const ask = ([speechToText]: string[]) => {
    dispatch(vantuActions.setSpeachToText({speechToText}));
    navigation.navigate(ROUTE_NAMES.VANTU, {speechToText});
  };

  return (
    <View style={[styles.bar, {paddingBottom: bottom}]} accessibilityRole="tablist">
      {items.map(item => {
        const {tabBarBadge, tabBarAccessibilityLabel, tabBarButtonTestID} = descriptors[item.key].options;
        const isFocused = item.name === focused;
        const unreadCount = item.icon === 'vantu' ? bellCount : Number(tabBarBadge);
        return (
          <Pressable
            key={item.key}
            style={styles.item}
            onPress={() => press(item)}
            onLongPress={() => item.name === 'Vantu' && speech.current?.showModal()}
            accessibilityRole="button"
            aria-selected={isFocused}
            accessibilityLabel={tabBarAccessibilityLabel}
            aria-valuetext={unreadCount > 0 ? `${unreadCount} unread` : undefined}
            testID={tabBarButtonTestID}
          >
            <View>
              {item.icon === 'vantu' ? (
                <BadgeCountView
                  badgeCount={unreadCount}
                  isCountLimit
                  maxCount={99}
                  unreadCountView={badgeOnTab}
                />
              ) : (
                unreadCount > 0 && <BadgeCountView badgeCount={unreadCount} isShowDot />
              )}
              <TabIcon item={item} isHighlighted={isFocused || (item.name === 'More' && isBehindMore)} />
            </View>
          </Pressable>
        );
      })}
      <SpeechToTextModal ref={speech} callback={ask} />
    </View>
  );
}

function TabIcon({item, isHighlighted}: {item: TabRouteItem; isHighlighted: boolean}) {
  if (item.icon === 'vantu') return <VantuIcon number="0" size={32} />;
  const look = {size: item.showTitle ? 24 : 34, color: isHighlighted ? colors.blue : 'black'};
  if (item.name === 'Profile') return <ProfileIcon {...look} isHighlighted={isHighlighted} />;
  return <Icon name={isHighlighted ? `${item.icon}Filled` : item.icon} {...look} />;
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    backgroundColor: 'white',
    borderTopLeftRadius: 18,
    borderTopRightRadius: 18,
    boxShadow: '0 -2px 12px #20212414',
  },
  item: {flex: 1, height: 60, alignItems: 'center', justifyContent: 'center'},
});
