import {isIOS} from '@/platform/flags';
import {requestPermissions} from '@/platform/permissions';
import {showPermissionsAlert} from './permissionsAlert';

export const alertAboutPhotos = () => showPermissionsAlert('photos or videos', 'Photos');

/**
 * Whether files may be picked from the phone and written to it. When they may not, the user learns where to allow it;
 * on iOS only after a lasting refusal, since the system has just asked otherwise.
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

/** Whether the camera may be used; a lasting refusal tells the user where to allow it. */
export async function allowsCamera(): Promise<boolean> {
  const {camera} = await requestPermissions('camera');
  if (camera === 'blocked' || camera === 'never_ask_again') showPermissionsAlert('camera', 'Camera');
  return camera === 'granted';
}
