// Replaces "@/platform/reachability" in tests that decide when the phone comes back online.

const listeners = new Set<(isOnline: boolean) => void>();

export function onReachability(onChange: (isOnline: boolean) => void) {
  listeners.add(onChange);
  onChange(true);
  return () => listeners.delete(onChange);
}

/** Reports that the phone is online again. */
export const comeOnline = () => listeners.forEach(onChange => onChange(true));
