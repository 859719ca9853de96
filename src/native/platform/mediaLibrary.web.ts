import {openFile} from './files';

/** A browser has no photo library: the file goes to the user's downloads. */
export const saveToPhotos = (path: string) => openFile(path);
