import {removeUserFiles} from '@/components/message/fetchFile';
import {nothing} from '@/lib/empty';
import {clearImageCache} from '@/platform/imageCache';

/** Deletes the cached files and pictures of a user. The default is the signed-in user. */
export function forgetFiles(userId?: string) {
  removeUserFiles(userId).catch(nothing);
  clearImageCache().catch(nothing);
}
