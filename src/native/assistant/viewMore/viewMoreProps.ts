import type {RouteProp} from '@react-navigation/native';
import type {StackNavigationProp} from '@react-navigation/stack';
import type {Fields} from '@/lib/fromOthers';
import type {TemplateProps} from '../templates/templateProps';

/** What the chat hands over: its own handlers, and the whole answer under a key of the screen's own. */
export type ViewMoreParams = TemplateProps & Fields;

export interface ViewMoreProps {
  navigation: StackNavigationProp<any>;
  route: RouteProp<{screen: ViewMoreParams}, 'screen'>;
}

/** Of a screen that leaves its header to the navigator. */
export type PlainViewMoreProps = Pick<ViewMoreProps, 'route'>;
