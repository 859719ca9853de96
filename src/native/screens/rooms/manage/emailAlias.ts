import {isEmail} from '@/lib/addresses';

/** What stands before and behind the "@" of an address. */
export function splitAddress(address = ''): {name: string; domain: string} {
  const [name, domain = ''] = address.split('@');
  return {name, domain};
}

/** Whether a room can have this address: unlike one that a person types, it is taken with its blanks. */
export const isValidAddress = (address: string) => !/\s/.test(address) && isEmail(address);
