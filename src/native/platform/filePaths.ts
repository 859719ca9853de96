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

/** A name from outside as one single step of a path. */
export const safeFileName = (name: string) => name.replace(/[\\/?#:\0]|%(?=[\da-f]{2})|^\.+$/gi, '_') || '_';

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
