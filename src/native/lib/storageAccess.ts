import {isIOS} from '@/platform/flags';
import {requestPermissions} from '@/platform/permissions';
import {showPermissionsAlert} from './permissionsAlert';

export const alertAboutPhotos = () => showPermissionsAlert('photos or videos', 'Photos');

/**
 * Whether the app may read and write files on the phone. If not, a dialog tells the user how to allow it in
 * the settings. On iOS, the dialog only appears if the system won't ask for the permission again.
 */
export async function allowsStorage(): Promise<boolean> {
  if (isIOS) {
    const {photos} = await requestPermissions('photos');
    if (photos === 'blocked') alertAboutPhotos();
    return photos === 'granted';
  }
  const {writeStorage} = await requestPermissions('readStorage', 'writeStorage');
  if (writeStorage !== 'granted') alertAboutPhotos();
  return writeStorage === 'granted';
}

/**
 * Whether the app may use the camera. If the permission was denied for good, tells the user how to allow it.
 */
export async function allowsCamera(): Promise<boolean> {
  const {camera} = await requestPermissions('camera');
  if (camera === 'blocked' || camera === 'never_ask_again') showPermissionsAlert('camera', 'Camera');
  return camera === 'granted';
}
