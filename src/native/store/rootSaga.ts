import {all, call, delay} from 'redux-saga/effects';
import {watchers, type Watcher} from '@/sagas';
import {reportFault} from './effects';

/** Starts a watcher again should an error end it all the same, without touching the others. */
function* keepWatching(watcher: Watcher): Generator<any, void, any> {
  for (;;) {
    try {
      yield call(watcher);
      return;
    } catch (error) {
      reportFault(error);
      yield delay(0);
    }
  }
}

/** Runs every feature's watcher side by side for as long as the app lives. */
export function* rootSaga() {
  yield all(watchers.map(watcher => call(keepWatching, watcher)));
}
