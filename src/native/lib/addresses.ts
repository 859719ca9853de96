// A separator is required between two runs of word characters, or a long typo would take seconds to refuse.
const EMAIL = /^\w+(?:[.-]\w+)*@\w+(?:[.-]\w+)*(?:\.\w{2,3})+$/;

export const isEmail = (address: string) => EMAIL.test(address.trim());

// Each part ends at a character that it can't hold itself, so that every text is read once.
const LINK = /^(?:https?:\/\/)?([a-z\d.-]+)(?::\d+)?(?:\/[-\w%.~+/]*)?(?:\?[;&\w%.~+=-]*)?(?:#[-\w]*)?$/i;
const NUMBERS = /^\d{1,3}(?:\.\d{1,3}){3}$/;

const isHost = (host: string) => {
  const labels = host.split('.');
  const isNamed =
    labels.length > 1 && labels.every(label => /^[a-z\d-]+$/i.test(label) && !/^-|-$/.test(label));
  return NUMBERS.test(host) || (isNamed && /^[a-z]{2,}$/i.test(labels.at(-1)!));
};

/** Whether the whole text is the address of a page, with or without "https://". */
export function isWebAddress(text: string): boolean {
  const host = LINK.exec(text)?.[1];
  return !!host && isHost(host);
}
