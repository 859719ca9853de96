import {isFoundIn} from '@/lib/search';
import type {TeamAccount} from '../signin/AccountPickerList';

const FEW = 3;

/**
 * Which accounts of a section are shown: those that a search finds, else the first few or all. `hiddenCount` is how
 * many more there are than the few; none while searching.
 */
export function shownAccounts(accounts: readonly TeamAccount[], searchName: string, isShort: boolean) {
  if (searchName.trim()) {
    return {shown: accounts.filter(({name}) => isFoundIn(searchName, name)), hiddenCount: 0};
  }
  return {
    shown: isShort ? accounts.slice(0, FEW) : accounts,
    hiddenCount: Math.max(0, accounts.length - FEW),
  };
}
