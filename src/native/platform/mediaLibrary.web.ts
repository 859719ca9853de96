import {openFile} from './files';

/** Browsers have no photo library, so the file is saved among the downloads. */
export async function saveFile(path: string, filename?: string): Promise<boolean> {
  await openFile(path, filename);
  return true;
}
