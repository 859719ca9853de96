import {isEmail} from '@/lib/addresses';

export function splitAddress(address = ''): {name: string; domain: string} {
  const [name, domain = ''] = address.split('@');
  return {name, domain};
}

/**
 * Whether this is a valid address for a room. Unlike `isEmail`, it refuses spaces at the start and at the
 * end.
 */
export const isValidAddress = (address: string) => !/\s/.test(address) && isEmail(address);
