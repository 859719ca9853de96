import {useLayoutEffect, useState, type DependencyList} from 'react';
import type {Observable} from 'rxjs';

/**
 * Returns the latest value of an observable, or undefined before the first value. Subscribes again when a
 * dependency changes. The component also renders again when a database record changes, although the record is
 * still the same object.
 */
export function useObserved<T>(observe: () => Observable<T>, dependencies: DependencyList): T | undefined {
  const [latest, setLatest] = useState<{value?: T}>({});
  useLayoutEffect(() => {
    const subscription = observe().subscribe({next: value => setLatest({value}), error: () => {}});
    return () => subscription.unsubscribe();
    // eslint-disable-next-line react-hooks/exhaustive-deps -- the caller lists the dependencies
  }, dependencies);
  return latest.value;
}
