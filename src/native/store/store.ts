import {applyMiddleware, compose, legacy_createStore as createStore, type Store} from 'redux';
import createSagaMiddleware from 'redux-saga';
import type {AppAction} from './reducer';
import {rootReducer, type RootState} from './rootReducer';
import {rootSaga} from './rootSaga';

// Development builds alone show their actions to a debugging tool: passwords and tokens are among them.
const composeEnhancers: typeof compose =
  (__DEV__ && (globalThis as any).__REDUX_DEVTOOLS_EXTENSION_COMPOSE__) || compose;

const sagas = createSagaMiddleware();

/** The app's one store. Code that the store is made from reaches it through './storeRef'. */
export const store: Store<RootState, AppAction> = createStore(
  rootReducer as any,
  {},
  composeEnhancers(applyMiddleware(sagas)) as any,
);

sagas.run(rootSaga);
