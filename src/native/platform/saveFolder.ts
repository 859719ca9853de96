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

/** Copies a file into a folder. Returns false if its name is taken. */
async function copyInto(folder: Directory, file: File): Promise<boolean> {
  // iOS reports no special error if the name is taken, so this is checked before copying.
  const copy = isAndroid ? undefined : new File(folder, file.name);
  if (copy?.exists) return false;
  try {
    await file.copy(folder);
    return true;
  } catch (failure) {
    if ((failure as {code?: string}).code === 'ERR_DESTINATION_ALREADY_EXISTS') return false;
    if (copy?.exists) copy.delete(); // on a full disk, iOS may copy only a part of the file
    throw failure;
  }
}

/** Never overwrites a file: if the name is taken, a number is added. */
async function addTo(folder: Directory, path: string, filename: string): Promise<void> {
  const file = await fileToHandOut(path, filename);
  const {name} = file;
  try {
    for (let number = 1; !(await copyInto(folder, file)); number++) {
      await file.move(new File(file.parentDirectory, numbered(name, number)), {overwrite: true});
    }
  } finally {
    file.delete();
  }
}
