import {useLayoutEffect, useState, type DependencyList} from 'react';
import type {Observable} from 'rxjs';

/**
 * Returns the latest value of an observable, and subscribes again when a dependency changes. It is undefined
 * before the first value. A value that is available at once is shown without an empty frame before it. A
 * changed database record is still the same object, but the component renders again.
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
