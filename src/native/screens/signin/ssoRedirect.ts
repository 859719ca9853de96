import {REDIRECT_URL} from '@/store/loginConstants';

function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** What the company's sign-in page sends back: `<redirect address>#id_token=…&<name>=<e-mail address>`. */
export function readRedirect(address: string): {id_token: string; emailId?: string} | undefined {
  if (!address.startsWith(REDIRECT_URL)) return undefined;
  const rest = address.slice(REDIRECT_URL.length);
  if (!/^\W/.test(rest)) return undefined; // an address that only begins like ours
  const [token, email] = rest.slice(1).split('&');
  const [name, id_token] = token.split('=');
  if (name !== 'id_token' || !id_token) return undefined;
  const emailId = email?.split('=')[1];
  return {id_token, ...(emailId && {emailId: decoded(emailId)})};
}
