import {openFile} from './files';

/** A browser has no photo library: the file goes to the user's downloads. */
export async function saveFile(path: string, filename?: string): Promise<boolean> {
  await openFile(path, filename);
  return true;
}
