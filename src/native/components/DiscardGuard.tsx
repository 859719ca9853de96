import {useContext, useEffect, type RefObject} from 'react';
import {NavigationContext} from '@react-navigation/native';
import {isStepBack} from '@/lib/stepsBack';
import {askToDiscard} from './askToDiscard';

interface Props {
  /** The title of the question. */
  title?: string;
  /** Whether the user's input is being saved, see `useSaving`. The screen may close then. */
  isSaving?: RefObject<boolean>;
}

/**
 * Renders nothing. Asks before the user goes back. Mount it while the screen contains something that isn't
 * stored as a draft: a voice clip, a running recording, a changed edit or a filled-in form.
 */
export function DiscardGuard({title, isSaving}: Props) {
  const navigation = useContext(NavigationContext);
  useEffect(() => {
    const stop = navigation?.addListener('beforeRemove', event => {
      const {action} = event.data;
      if (!isStepBack(action) || isSaving?.current) return;
      event.preventDefault();
      const discard = () => {
        stop?.();
        navigation.dispatch(action);
      };
      askToDiscard(discard, undefined, title);
    });
    return stop;
  }, [navigation, title, isSaving]);
  return null;
}
