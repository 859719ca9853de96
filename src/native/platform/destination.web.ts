import type {Destination} from './destination';
import {openFile} from './files';

/** A browser has its own place for what people save. */
export const chooseDestination = async (): Promise<Destination | undefined> => ({
  name: 'Downloads',
  add: openFile,
});
