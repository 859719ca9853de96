import {ImageManipulator, SaveFormat, type ImageResult} from 'expo-image-manipulator';
import {fileDetails, fileUri, readBase64, removeFile} from './files';

export interface Box {
  width: number;
  height: number;
}

interface CopyOptions {
  format?: SaveFormat;
  /** The quality of a JPEG, from 0 to 1. */
  compress: number;
  /** Resizes the copy so that it just covers this box. The proportions stay the same. */
  box?: Box;
}

let last: Promise<unknown> = Promise.resolve();

/**
 * Saves a copy of a picture in the caches. The copy is upright and has no metadata. Several pictures are
 * copied one after another: in its full size, each of them takes 50 MB of memory or more.
 */
export function copyPicture(uri: string, options: CopyOptions): Promise<ImageResult> {
  const copied = last.then(() => copy(uri, options));
  last = copied.catch(() => {});
  return copied;
}

/** The last bytes of a complete JPEG or PNG file. */
const ENDING = /(\xff\xd9|IEND\xaeB`\x82)$/;

/** On a full disk, Android saves only the first part of a picture, without an error. */
async function checkIsComplete(uri: string) {
  const {size} = await fileDetails(uri);
  const end = atob(await readBase64(uri, Math.max(0, size - 8), 8));
  if (ENDING.test(end)) return;
  await removeFile(uri);
  throw new Error('The picture could not be saved completely.');
}

async function copy(uri: string, {format = SaveFormat.JPEG, compress, box}: CopyOptions) {
  const picture = ImageManipulator.manipulate(await fileUri(uri));
  try {
    let image = await picture.renderAsync();
    if (box) {
      const {width, height} = image;
      const scale = Math.max(box.width / width, box.height / height);
      picture.resize({width: Math.round(width * scale), height: Math.round(height * scale)});
      image.release();
      image = await picture.renderAsync();
    }
    try {
      const saved = await image.saveAsync({format, compress});
      await checkIsComplete(saved.uri);
      return saved;
    } finally {
      image.release();
    }
  } finally {
    picture.release();
  }
}

export interface PictureFile {
  uri: string;
  name: string;
  /** The MIME type. */
  type: string;
  /** In bytes. */
  size: number;
}

/** JPEG has no transparent pixels, so pictures of these formats become PNG files. */
const MAY_BE_TRANSPARENT = /\.(png|gif|webp)$/i;

/**
 * Saves a picture in the caches as a JPEG or PNG file, which all phones and browsers can show. The file
 * doesn't contain the place where the picture was taken.
 */
export async function plainPicture(path: string, name: string): Promise<PictureFile> {
  const isPng = MAY_BE_TRANSPARENT.test(name);
  const {uri} = await copyPicture(path, {format: isPng ? SaveFormat.PNG : SaveFormat.JPEG, compress: 0.8});
  return {
    uri,
    name: `${name.replace(/\.\w+$/, '')}.${isPng ? 'png' : 'jpg'}`,
    type: isPng ? 'image/png' : 'image/jpeg',
    size: (await fileDetails(uri)).size,
  };
}

/**
 * Returns a JPEG copy of a HEIC photo, because browsers and many phones can't show HEIC. Returns undefined
 * for other files, and for a photo that this phone can't read.
 */
export async function jpegOfHeic(path: string, name: string, type = ''): Promise<PictureFile | undefined> {
  const isHeic = /^image\/hei[cf]/.test(type) || /\.(heic|heif|hif)$/i.test(name);
  return isHeic ? plainPicture(path, name).catch(() => undefined) : undefined;
}
