const LINK = /[-a-zA-Z0-9@:%_+.~#?&/=]{2,256}\.[a-z]{2,4}\b(\/[-a-zA-Z0-9@:%_+.~#?&/=]*)?/g;
/** It begins after a user's name, which may look like a host, and ends before what ends a sentence. */
const HOST = /:\/\/(?:[^/\\?#\s]*@)?(www[0-9]?\.)?([^/\\:?#\s]+[^/\\:?#\s.,;!)\]}"'’”»…])/i;

/**
 * An address with its scheme, or one that begins with "www.". It may hold any letters and signs, brackets in pairs;
 * what ends or surrounds it in a sentence is no part of it.
 */
export const WEB_LINK =
  /(?:https?:\/\/|(?<![a-z\d])www\.)(?:\([^\s()<>]*\)|[^\s()<>"“”«»、。，（）「」])*(?:\([^\s()<>]*\)|[^\s()<>"“”«»、。，（）「」.,:;!?'’…！？\]}])/i;
/** Whole international numbers, and local ones of at least ten digits; no part of a longer row of digits. */
export const PHONE = /(?<![\d+])(\+\d[\d ().-]{7,16}\d|\(?\d{3}\)?[-\s.]?\d{3}[-\s.]?\d{4,7})(?!\d)/;
/** An e-mail address. Simpler patterns take minutes for a long text without blanks. */
export const EMAIL = /[^\s@,;:!?()<>[\]"]{1,64}@[^\s@,;:!?()<>[\]"'/]{1,255}\.[^\s@.,;:!?()<>[\]"'/]{2,63}/;

/**
 * Patterns for links and mentions. They are global, and a global pattern remembers where its last
 * `test` ended: so each look gives a fresh one.
 */
export const textPatterns = {
  get REGEX() {
    return new RegExp(LINK);
  },
  /** A link, with or without a scheme. */
  get url_regex() {
    return new RegExp(LINK);
  },
  /** A character that ends a mention being typed. */
  get spaceCheck() {
    return /[^@\p{L}\p{M}_]/gu;
  },
  /** "@" at the start of a word, with the name behind it, if any. */
  get mentions_pattern() {
    return /(?<![\p{L}\p{M}\p{N}_])@[\p{L}\p{M}\p{N}_-]*/gu;
  },
  /** The host of a web address, without scheme, port and path. */
  getHostName(text: string): string | null {
    const match = HOST.exec(text);
    return match && (match[1] ?? '') + match[2];
  },
};
