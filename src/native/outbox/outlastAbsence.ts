import {AppState} from 'react-native';
import {untilBack} from '@/lib/untilBack';
import type {Request} from './sessionRequests';

/**
 * The system soon stops an app that has left the screen, and cuts its connections: what got no answer then is asked once
 * more on return. Only for requests that may arrive twice.
 */
export const outlastAbsence =
  (request: Request): Request =>
  async call => {
    for (;;) {
      let wasAway = AppState.currentState === 'background';
      const listener = AppState.addEventListener('change', state => {
        wasAway ||= state === 'background';
      });
      try {
        return await request(call);
      } catch (failure) {
        const isAnswered = (failure as {status?: number} | undefined)?.status !== undefined;
        if (isAnswered || !wasAway) throw failure;
        await untilBack();
      } finally {
        listener.remove();
      }
    }
  };
