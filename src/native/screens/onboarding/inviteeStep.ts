import type {StackNavigationProp} from '@react-navigation/stack';
import {ROUTE_NAMES} from '@/lib/routeNames';

/** How far a person has come; each step shows the one after the screen that has opened it. */
export interface StepParams {
  email?: string;
  currentIndicator?: number;
  totalIndicator?: number;
}

export interface InviteeStepParams extends StepParams {
  accountName?: string;
  logo?: object;
}

/** What every new team starts with. */
const logo = {type: 'emoji', val: {category: 'people', unicode: '1f642'}};

/** Goes on to the step that creates the account. */
export const openInvitees = (navigation: StackNavigationProp<any>, params: Omit<InviteeStepParams, 'logo'>) =>
  navigation.navigate(ROUTE_NAMES.CONTACT_INVITEE_SCREEN, {...params, logo});
