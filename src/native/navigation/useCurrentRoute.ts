import {useSyncExternalStore} from 'react';
import {nothing} from '@/lib/empty';
import {getCurrentScreenData, navigationRef} from '@/lib/navigationService';

const follow = (tell: () => void) => navigationRef.current?.addListener('state', tell) ?? nothing;

/** The innermost route on the screen; redraws when another one is. */
export const useCurrentRoute = () => useSyncExternalStore(follow, getCurrentScreenData);
