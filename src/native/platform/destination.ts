import {Directory} from 'expo-file-system';
import {fileToHandOut} from './files';
import {isAndroid} from './flags';

/** A place outside the app where the user finds files again. */
export interface Destination {
  /** As the user knows it; a few places have none. */
  name?: string;
  add(path: string, filename: string): Promise<void>;
}

/** Android lets no app have all of its storage, or all downloads: the sheet opens at a folder that can be had. */
const START = isAndroid
  ? 'content://com.android.externalstorage.documents/document/primary%3ADocuments'
  : undefined;

/** One sheet of the phone, for any number of files; nothing when the user thinks better of it. */
export async function chooseDestination(): Promise<Destination | undefined> {
  const folder = await Directory.pickDirectoryAsync(START).catch(() => undefined);
  return folder && {name: nameOf(folder), add: (path, filename) => addTo(folder, path, filename)};
}

/** Android's folders have addresses such as ".../tree/primary%3ADocuments%2FTrips". */
const nameOf = ({uri}: Directory) => decodeURIComponent(uri).replace(/\/+$/, '').split(/[/:]/).at(-1);

const MOST_OF_A_NAME = 9;
const numbered = (name: string, number: number) =>
  number ? name.replace(/(\.[^.]*)?$/, extension => ` (${number})${extension}`) : name;

/** Writes over nothing: where the name is taken, the file gets a number. */
async function addTo(folder: Directory, path: string, filename: string): Promise<void> {
  for (let number = 0; ; number++) {
    const file = await fileToHandOut(path, numbered(filename, number));
    try {
      return await file.copy(folder);
    } catch (failure) {
      if (number === MOST_OF_A_NAME) throw failure;
    } finally {
      file.delete();
    }
  }
}
