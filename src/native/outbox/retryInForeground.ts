import {AppState} from 'react-native';
import {untilForeground} from '@/lib/untilForeground';
import type {Request} from './sessionRequests';

/**
 * Repeats requests that failed because the app was in the background, where the system cuts its connections.
 * The request is sent again when the user returns. So use this only for requests that may arrive twice.
 */
export const retryInForeground =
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
        await untilForeground();
      } finally {
        listener.remove();
      }
    }
  };
