import {Paths} from 'expo-file-system';
import {plainPath} from './filePaths';
import {isIOS} from './flags';
import {serverConfig} from './serverConfig';

function sharedDirectory(): string {
  const container = Paths.appleSharedContainers[`group.${serverConfig.identifier}`];
  return container ? plainPath(container.uri).replace(/\/*$/, '/') : '';
}

/** On iOS the directory that the app shares with its share extension, ending with "/"; elsewhere empty. */
export const appGroupPath = {path: isIOS ? sharedDirectory() : ''};
