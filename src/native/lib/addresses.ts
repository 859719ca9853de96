// No repeated group can match the character that follows it. So these patterns need linear time, even for a
// long text that doesn't match.
const EMAIL = /^[\w!#$%&'*+/=?^`{|}~-]+(?:\.[\w!#$%&'*+/=?^`{|}~-]+)*@([^@]+)$/;

export function isEmail(address: string): boolean {
  const host = EMAIL.exec(address.trim())?.[1];
  return !!host && isHostName(host);
}

const LINK = /^(?:https?:\/\/)?([a-z\d.-]+)(?::\d+)?(?:\/[-\w%.~+/]*)?(?:\?[;&\w%.~+=-]*)?(?:#[-\w]*)?$/i;
const NUMBERS = /^\d{1,3}(?:\.\d{1,3}){3}$/;

function isHostName(host: string): boolean {
  const labels = host.split('.');
  return (
    labels.length > 1 &&
    labels.every(label => /^[a-z\d-]+$/i.test(label) && !/^-|-$/.test(label)) &&
    /^[a-z]{2,}$/i.test(labels.at(-1)!)
  );
}

/** Whether the whole text is a URL, with or without "https://". */
export function isWebAddress(text: string): boolean {
  const host = LINK.exec(text)?.[1];
  return !!host && (NUMBERS.test(host) || isHostName(host));
}
