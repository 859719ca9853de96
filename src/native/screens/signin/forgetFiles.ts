import {removeUserFiles} from '@/components/message/fetchFile';
import {nothing} from '@/lib/empty';
import {clearImageCache} from '@/platform/imageCache';

/** Removes the files and pictures that this phone holds for a user: the signed-in one, unless another is named. */
export function forgetFiles(userId?: string) {
  removeUserFiles(userId).catch(nothing);
  clearImageCache().catch(nothing);
}
