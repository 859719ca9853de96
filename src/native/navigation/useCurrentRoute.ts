import {useSyncExternalStore} from 'react';
import {nothing} from '@/lib/empty';
import {getCurrentScreenData, navigationRef} from '@/lib/navigationService';

const follow = (tell: () => void) => navigationRef.current?.addListener('state', tell) ?? nothing;

/** Returns the route of the current screen. The component re-renders when another screen opens. */
export const useCurrentRoute = () => useSyncExternalStore(follow, getCurrentScreenData);
