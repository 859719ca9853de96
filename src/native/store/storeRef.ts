import type {Store} from 'redux';
import type {AppAction} from './reducer';
import type {RootState} from './rootReducer';

/**
 * The store for code that the store itself is put together from: tasks, senders, the REST client.
 * Loading it at the first use, instead of importing it, keeps those modules free of a circle. It also serves what is no
 * function component: helpers and classes of screens. A function component usually takes `useDispatch`.
 */
const store = () => (require('./store') as {store: Store<RootState, AppAction>}).store;

export const dispatch = <A extends AppAction>(action: A): A => store().dispatch(action);
export const getState = (): RootState => store().getState();
export const select = <T>(selector: (state: RootState) => T): T => selector(getState());
/** Tells after every dispatch, also of two in one tick; returns how to stop. */
export const subscribe = (tell: () => void): (() => void) => store().subscribe(tell);
