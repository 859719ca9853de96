import {Paths} from 'expo-file-system';
import {plainPath} from './filePaths';
import {isIOS} from './flags';
import {serverConfig} from './serverConfig';

function sharedDirectory(): string {
  const container = Paths.appleSharedContainers[`group.${serverConfig.identifier}`];
  return container ? plainPath(container.uri).replace(/\/*$/, '/') : '';
}

/**
 * The folder that the iOS app shares with its share extension, with a "/" at the end. Empty on other
 * platforms.
 */
export const appGroupPath = {path: isIOS ? sharedDirectory() : ''};
