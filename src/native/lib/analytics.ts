import {analyticsService} from '@/platform/analytics';
import type {NamedPerson} from './names';

export const AnalyticsEvents = {
  BoardCreation: 'Board Creation Successfull',
  WorkspaceCreation: 'Workspace Creation Successfull',
  SuccessFullLogin: 'Successful Login',
  SuccessFullLogout: 'Successful Logout',
  ChangeMemberAccess: 'Change Member Access',
} as const;

interface AnalyticsEvent {
  name: string;
  props?: Record<string, unknown>;
}

/** Reports an event to the analytics service. Never throws, and returns at once. */
export function dataTrack(enabled: boolean, person: NamedPerson | null | undefined, event: AnalyticsEvent) {
  if (enabled) void report(person, event);
}

async function report(person: NamedPerson | null | undefined, {name, props}: AnalyticsEvent) {
  const service = analyticsService();
  try {
    await service.identify(person!.id ?? undefined);
    await service.track(name, props);
    await service.setProfile({$first_name: person!.fN, $last_name: person!.lN, $email: person!.emailId});
  } catch {
    try {
      await service.track('Unsuccessful');
    } catch {
      // Ignored, because a failing analytics service must not disturb the user.
    }
  }
}
