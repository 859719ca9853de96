import {createBottomTabNavigator, type BottomTabBarProps} from '@react-navigation/bottom-tabs';
import {useStoredRecord} from '@/components/useStoredRecord';
import {tableNames, type Badges} from '@/database';
import {safely} from '../stackOf';
import {
  HomeStack,
  KnowledgeStack,
  MeetingsStack,
  MessagesStack,
  ProfileStack,
  WorkspacesStack,
} from '../tabStacks';
import {MainTabBar} from './MainTabBar';

const Tab = createBottomTabNavigator();

const TABS = [
  {name: 'Messages', title: 'Messages', screen: MessagesStack, counter: 'nAll'},
  {name: 'Workspaces', title: 'Workspaces', screen: WorkspacesStack, counter: 'nWorkspaces'},
  {name: 'Vantu', title: 'Vantu', screen: HomeStack},
  {name: 'Home', title: 'Home', screen: HomeStack},
  {name: 'More', title: 'Vantu', screen: HomeStack},
  {name: 'Tasks', title: 'Tasks', screen: HomeStack},
  {name: 'Events', title: 'Meetings', screen: MeetingsStack},
  {name: 'Profile', title: 'Profile', screen: ProfileStack},
  {name: 'Knowledge', title: 'Knowledge', screen: KnowledgeStack},
  {name: 'Automations', title: 'Automations', screen: HomeStack},
] as const;

const renderBar = (props: BottomTabBarProps) => <MainTabBar {...props} />;

/** All tabs of the app. The tab bar shows only those that the user has chosen. */
export function MainTabs() {
  const badges = useStoredRecord<Badges>(tableNames.Badges, 'pv', ['nAll', 'nWorkspaces']);
  return (
    <Tab.Navigator screenLayout={safely} tabBar={renderBar} screenOptions={{headerShown: false}}>
      {TABS.map(({name, title, screen, ...tab}) => (
        <Tab.Screen
          key={name}
          name={name}
          component={screen}
          options={{
            title,
            tabBarAccessibilityLabel: title,
            tabBarBadge: ('counter' in tab && badges?.[tab.counter]) || 0,
          }}
        />
      ))}
    </Tab.Navigator>
  );
}
