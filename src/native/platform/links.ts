import {Linking} from 'react-native';

/**
 * Opens an address that somebody wrote: a page in the phone's browser, a mail, a call or a short message. Other
 * schemes could run scripts or start other apps, so they are left alone.
 */
export async function openLink(address: string | null | undefined): Promise<void> {
  const text = address?.trim();
  if (!text) return;
  const isAddress = /^[^\s/:@]+@[^\s/:@]+$/.test(text);
  const url =
    /^[a-z][a-z0-9+.-]*:/i.test(text) && !/^[^/:]+\.[^/:]+:\d/.test(text)
      ? text
      : `${isAddress ? 'mailto:' : 'http://'}${text}`;
  if (!/^(https?:\/\/|mailto:|tel:|sms:)/i.test(url)) return;
  await Linking.openURL(url).catch(() => {});
}

/** Opens a link that the assistant's server has chosen, which may lead into any other app. */
export async function openAppLink(address: unknown): Promise<void> {
  if (typeof address !== 'string' || !address.trim()) return;
  // A browser would run these in the page instead of opening them.
  if (/^(javascript|data|vbscript):/i.test(address.replace(/[\s\p{Cc}]/gu, ''))) return;
  await Linking.openURL(address.trim()).catch(() => {});
}

/** Scheme, host and port of a web address; nothing for what is none. */
export function originOf(address: string | null | undefined): string {
  try {
    const {protocol, origin} = new URL(address ?? '');
    return /^https?:$/.test(protocol) ? origin : '';
  } catch {
    return '';
  }
}

/** Tells the links that open the app while it runs; returns how to stop. */
export function onIncomingLink(onLink: (address: string) => void): () => void {
  const subscription = Linking.addEventListener('url', ({url}) => onLink(url));
  return () => subscription.remove();
}

/** Opens the page from which the app itself can be had, in a browser or in the phone's store. */
export async function openAppPage(address: string | null | undefined): Promise<void> {
  if (!address || !/^(https?|market|itms-\w+):/i.test(address)) return;
  await Linking.openURL(address).catch(() => {});
}
