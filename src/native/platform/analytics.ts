/** The functions of an analytics service that the app uses. */
export interface AnalyticsService {
  identify(userId: string | undefined): unknown;
  track(event: string, properties?: Record<string, unknown>): unknown;
  setProfile(fields: Record<string, unknown>): unknown;
}

const nobody: AnalyticsService = {identify() {}, track() {}, setProfile() {}};
let service = nobody;

/** Sets the service that gets the app's events. Without a service, events are dropped. */
export function setAnalyticsService(chosen: AnalyticsService = nobody) {
  service = chosen;
}

export const analyticsService = () => service;
