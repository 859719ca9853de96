/** What stands before and behind the "@" of an address. */
export function splitAddress(address = ''): {name: string; domain: string} {
  const [name, domain = ''] = address.split('@');
  return {name, domain};
}

const ADDRESS = /^\w+([.-]\w+)*@\w+([.-]\w+)*\.\w{2,3}$/;

export const isValidAddress = (address: string) => ADDRESS.test(address);
