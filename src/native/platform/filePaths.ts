/** A file's path without its scheme. Places in the app name files by address, by path, or by both mixed. */
export function plainPath(uri: string): string {
  const path = uri.replace(/^(file:\/\/)+/, '');
  if (path === uri) return path;
  try {
    return decodeURIComponent(path);
  } catch {
    return path; // a lone "%" is part of the name
  }
}

/** No file system takes more than 255 bytes, and a letter has up to four. */
const MOST_BYTES = 240;
const shortened = (name: string) =>
  new TextEncoder().encode(name).length > MOST_BYTES ? [...name].slice(-MOST_BYTES / 4).join('') : name;

/** A name from outside as one single step of a path. A long one keeps its end, which tells the kind of file. */
export const safeFileName = (name: string) =>
  shortened(name.replace(/[\\/?#:\0]|%(?=[\da-f]{2})|^\.+$/gi, '_')) || '_';

export interface FileDetails {
  name: string;
  /** In bytes. */
  size: number;
  path: string;
  uri: string;
}

export interface Download {
  /** True once the whole file is there, false after `cancel`; rejects when it fails. */
  done: Promise<boolean>;
  cancel: () => void;
}

export type ReportProgress = (share: number) => void;

export const lastStep = (path: string) => path.slice(path.lastIndexOf('/') + 1);
