import type {SaveFolder} from './saveFolder';
import {openFile} from './files';

/** Browsers have their own folder for saved files, so there is nothing to choose. */
export const chooseDestination = async (): Promise<SaveFolder | undefined> => ({
  name: 'Downloads',
  add: openFile,
});
