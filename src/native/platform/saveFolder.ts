import {Directory, File} from 'expo-file-system';
import {fileToHandOut} from './files';
import {isAndroid} from './flags';

/** A folder outside the app in which the user can save files. */
export interface SaveFolder {
  /** The name by which users know the folder. A few folders have none. */
  name?: string;
  add(path: string, filename: string): Promise<void>;
}

/**
 * Lets the user choose a folder, into which any number of files can be saved. Returns undefined if they
 * cancel. Don't pass an initial folder to the picker: the library can't store it when Android closes the
 * app's screen, and the app would crash.
 */
export async function chooseDestination(): Promise<SaveFolder | undefined> {
  const folder = await Directory.pickDirectoryAsync().catch(() => undefined);
  return folder && {name: nameOf(folder), add: (path, filename) => addTo(folder, path, filename)};
}

/** Internal names of the folders "iCloud Drive" and "On My iPhone", which users wouldn't recognize. */
const HIDDEN_NAMES = ['com~apple~CloudDocs', 'File Provider Storage'];

/** Returns the name of a folder. On Android, its URI looks like "…/tree/primary%3ADocuments%2FTrips". */
function nameOf({uri}: Directory): string | undefined {
  const name = decodeURIComponent(uri).replace(/\/+$/, '').split(/[/:]/).at(-1);
  return name && !HIDDEN_NAMES.includes(name) ? name : undefined;
}

const numbered = (name: string, number: number) =>
  name.replace(/(\.[^.]*)?$/, ending => ` (${number})${ending}`);

/** Whether copying has failed because the name is taken. iOS has no error code for this. */
const isTaken = (folder: Directory, name: string, failure: unknown) =>
  isAndroid
    ? (failure as {code?: string}).code === 'ERR_DESTINATION_ALREADY_EXISTS'
    : new File(folder, name).exists;

/** Never overwrites a file: if the name is taken, a number is added. */
async function addTo(folder: Directory, path: string, filename: string): Promise<void> {
  const file = await fileToHandOut(path, filename);
  const {name} = file;
  try {
    for (let number = 1; ; number++) {
      try {
        return await file.copy(folder);
      } catch (failure) {
        if (!isTaken(folder, file.name, failure)) throw failure;
        await file.move(new File(file.parentDirectory, numbered(name, number)), {overwrite: true});
      }
    }
  } finally {
    file.delete();
  }
}
