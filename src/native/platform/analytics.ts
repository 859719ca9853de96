/** What the app asks of a product-analytics service. */
export interface AnalyticsService {
  identify(userId: string | undefined): unknown;
  track(event: string, properties?: Record<string, unknown>): unknown;
  setProfile(fields: Record<string, unknown>): unknown;
}

const nobody: AnalyticsService = {identify() {}, track() {}, setProfile() {}};
let service = nobody;

/** Events go nowhere until the app is given a service; without an argument they go nowhere again. */
export function setAnalyticsService(chosen: AnalyticsService = nobody) {
  service = chosen;
}

export const analyticsService = () => service;
