import {Directory, File} from 'expo-file-system';
import {fileToHandOut} from './files';
import {isAndroid} from './flags';

/** A place outside the app where the user finds files again. */
export interface Destination {
  /** As the user knows it; a few places have none. */
  name?: string;
  add(path: string, filename: string): Promise<void>;
}

/**
 * One sheet of the phone, for any number of files; nothing when the user thinks better of it. It opens where it was left:
 * with a folder to start at, the app would crash if Android closes its screen meanwhile (the library can't store that).
 */
export async function chooseDestination(): Promise<Destination | undefined> {
  const folder = await Directory.pickDirectoryAsync().catch(() => undefined);
  return folder && {name: nameOf(folder), add: (path, filename) => addTo(folder, path, filename)};
}

/** What iOS calls the tops of "iCloud Drive" and "On My iPhone", which nobody would recognise. */
const HIDDEN_NAMES = ['com~apple~CloudDocs', 'File Provider Storage'];

/** Android's folders have addresses such as ".../tree/primary%3ADocuments%2FTrips". */
function nameOf({uri}: Directory): string | undefined {
  const name = decodeURIComponent(uri).replace(/\/+$/, '').split(/[/:]/).at(-1);
  return name && !HIDDEN_NAMES.includes(name) ? name : undefined;
}

const numbered = (name: string, number: number) =>
  name.replace(/(\.[^.]*)?$/, ending => ` (${number})${ending}`);

/** Android says so; iOS says it in the user's language. */
const isTaken = (folder: Directory, name: string, failure: unknown) =>
  isAndroid
    ? (failure as {code?: string}).code === 'ERR_DESTINATION_ALREADY_EXISTS'
    : new File(folder, name).exists;

/** Writes over nothing: where the name is taken, the file gets a number. */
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
