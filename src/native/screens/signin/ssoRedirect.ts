import {decoded} from '@/lib/decoded';
import {REDIRECT_URL} from '@/store/loginConstants';

/** Reads the redirect of the company's sign-in page: `<redirect URL>#id_token=…&<name>=<e-mail address>`. */
export function readRedirect(address: string): {id_token: string; emailId?: string} | undefined {
  if (!address.startsWith(REDIRECT_URL)) return undefined;
  const rest = address.slice(REDIRECT_URL.length);
  // Ignores another URL that starts with the same text, such as `<redirect URL>.example.com`.
  if (!/^\W/.test(rest)) return undefined;
  const [token, email] = rest.slice(1).split('&');
  const [name, id_token] = token.split('=');
  if (name !== 'id_token' || !id_token) return undefined;
  const emailId = email?.split('=')[1];
  return {id_token, ...(emailId && {emailId: decoded(emailId)})};
}
