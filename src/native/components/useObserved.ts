import {useLayoutEffect, useState, type DependencyList} from 'react';
import type {Observable} from 'rxjs';

/**
 * The latest value of an observation, which starts anew when what it depends on changes. Before the first value it is
 * undefined; where the database answers at once nothing is drawn in between. A record is delivered as the same object
 * after each change, and the component is drawn again all the same.
 */
export function useObserved<T>(observe: () => Observable<T>, dependencies: DependencyList): T | undefined {
  const [latest, setLatest] = useState<{value?: T}>({});
  useLayoutEffect(() => {
    const subscription = observe().subscribe({next: value => setLatest({value}), error: () => {}});
    return () => subscription.unsubscribe();
    // eslint-disable-next-line react-hooks/exhaustive-deps -- the caller names what the observation depends on
  }, dependencies);
  return latest.value;
}
