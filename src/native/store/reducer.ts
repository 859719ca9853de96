/** An action of this app: its type and any of `payload`, `_params`, `params`, named fields and callbacks. */
export type AppAction = {type: string; [field: string]: any};
/** The action that a maker makes, for the task that handles it. */
export type Of<Maker extends (...args: any[]) => AppAction> = ReturnType<Maker>;

/** How a request came to its end; "replaced": a newer one of its kind took its place. */
export type Outcome = 'done' | 'failed' | 'replaced';
/** For the `onEnd` of a request: called once, whatever comes of it. */
export type OnEnd = (outcome: Outcome) => void;
/** Hears the server's ids of what a page held, the newest first, once it is stored; nothing when it failed. */
export type OnStored = (ids?: readonly string[]) => void;

/** What a slice makes of one action; it returns a new record and leaves the old one as it was. */
type Handler<S> = (state: S, action: any) => S;
type Handlers<S> = Record<string, Handler<S>>;

/** Starts a slice anew, each time with lists of its own, since screens change some of them in place. */
export const STORE_RESET = 'STORE_RESET';

/**
 * A slice reducer from a table of action types. `initial` makes a new record at every call;
 * to let a slice answer the flush, put `REDUX_FLUSH: initial` into its table.
 */
export function createReducer<S, H extends Handlers<S>>(initial: () => S, handlers: H): Slice<S, H> {
  const table = new Map<string, Handler<S>>(Object.entries(handlers));
  return (state: S | undefined, action: AppAction): S => {
    const current = state === undefined ? initial() : state;
    return table.get(action.type)?.(current, action) ?? current;
  };
}
/** Its type remembers what it hears, for the compiler to compare with what it is told. */
export type Slice<S, H> = ((state: S | undefined, action: AppAction) => S) & {hears?: H};

/** The most common answer: keep the action's payload under this name. */
export const keepPayload =
  <S, Field extends keyof S>(field: Field): ((state: S, action: {payload?: S[Field]}) => S) =>
  (state, {payload}) => ({...state, [field]: payload});

/** Action types whose values equal their names. */
export const typesNamed = <const T extends string>(...names: T[]) =>
  Object.fromEntries(names.map(name => [name, name])) as {[K in T]: K};
