import {isFoundIn} from '@/lib/textSearch';
import type {TeamAccount} from '../signin/AccountPickerList';

const SHOWN_AT_FIRST = 3;

/**
 * Returns the teams to show in a section: those that match the search, otherwise the first few or all.
 * `hiddenCount` is the number of teams after the first few, and 0 during a search.
 */
export function shownAccounts(accounts: readonly TeamAccount[], searchName: string, isShort: boolean) {
  if (searchName.trim()) {
    return {shown: accounts.filter(({name}) => isFoundIn(searchName, name)), hiddenCount: 0};
  }
  return {
    shown: isShort ? accounts.slice(0, SHOWN_AT_FIRST) : accounts,
    hiddenCount: Math.max(0, accounts.length - SHOWN_AT_FIRST),
  };
}
