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

/**
 * Returns the last part of the URI of a file or folder. On Android, the URI looks like
 * "…/tree/primary%3ADocuments%2FTrips".
 */
const lastPart = ({uri}: File | Directory) =>
  decodeURIComponent(uri).replace(/\/+$/, '').split(/[/:]/).at(-1);

function nameOf(folder: Directory): string | undefined {
  const name = lastPart(folder);
  return name && !HIDDEN_NAMES.includes(name) ? name : undefined;
}

const numbered = (name: string, number: number) =>
  name.replace(/(\.[^.]*)?$/, ending => ` (${number})${ending}`);

/** Finds a file in a folder. On Android, the URI of the file can't be built from that of the folder. */
function findIn(folder: Directory, name: string): File | Directory | undefined {
  if (isAndroid) return folder.list().find(entry => lastPart(entry) === name);
  const file = new File(folder, name);
  return file.exists ? file : undefined;
}

/** Copies a file into a folder. Returns false if its name is taken. */
async function copyInto(folder: Directory, file: File): Promise<boolean> {
  // iOS reports no special error if the name is taken, so this is checked before copying.
  if (!isAndroid && findIn(folder, file.name)) return false;
  try {
    await file.copy(folder);
    return true;
  } catch (failure) {
    if ((failure as {code?: string}).code === 'ERR_DESTINATION_ALREADY_EXISTS') return false;
    findIn(folder, file.name)?.delete(); // on a full disk, a part of the file may have been copied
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
