import {createBottomTabNavigator} from '@react-navigation/bottom-tabs';
import {
  HomeStack,
  KnowledgeStack,
  MeetingsStack,
  MessagesStack,
  ProfileStack,
  WorkspacesStack,
} from '../tabStacks';

const Tab = createBottomTabNavigator();

export function MainScreen() {
  return (
    <Tab.Navigator screenOptions={{headerShown: false}}>
      <Tab.Screen name="Messages" component={MessagesStack} />
      <Tab.Screen name="Workspaces" component={WorkspacesStack} />
      <Tab.Screen name="Vantu" component={HomeStack} />
      <Tab.Screen name="Events" component={MeetingsStack} />
      <Tab.Screen name="Profile" component={ProfileStack} />
      <Tab.Screen name="Knowledge" component={KnowledgeStack} />
    </Tab.Navigator>
  );
}
