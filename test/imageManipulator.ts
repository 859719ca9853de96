// Replaces "expo-image-manipulator" in tests. A picture is a JSON file with a text instead of pixels. Like
// the library on both systems, this saves only the pixels of a picture, not its metadata.
import {mkdirSync, readFileSync, writeFileSync} from 'node:fs';
import {randomUUID} from 'node:crypto';
import {cachesFolder, plainPath} from './files';

interface Picture {
  pixels: string;
  format?: string;
  /** Metadata: the place where the picture was taken. */
  gps?: string;
}

export const picture = (content: Picture) => JSON.stringify(content);
/** Returns the picture whose file has the content `text`. */
export const pictureIn = (text: string): Picture => JSON.parse(text.slice(0, text.lastIndexOf('}') + 1));
export const readPicture = (path: string) => pictureIn(readFileSync(plainPath(path), 'utf8'));

/** On a full disk, Android saves pictures without their last bytes, and reports no error. */
export const disk = {isFull: false};
const ending = () => (disk.isFull ? [] : [0xff, 0xd9]);

export const SaveFormat = {JPEG: 'jpeg', PNG: 'png'};

const FULL_SIZE = {width: 4032, height: 3024};

/** The number of references to pictures in their full size, now and at most. */
export const memory = {now: 0, most: 0};

/** The library frees a picture when everything that refers to it was released. */
function reference() {
  memory.most = Math.max(memory.most, ++memory.now);
  return {release: () => void memory.now--};
}

function image(pixels: string, size: {width: number; height: number}) {
  return {
    ...size,
    ...(size === FULL_SIZE ? reference() : {release() {}}),
    async saveAsync({format = SaveFormat.JPEG}) {
      const folder = `${cachesFolder}/ImageManipulator`;
      mkdirSync(folder, {recursive: true});
      const path = `${folder}/${randomUUID()}.${format === SaveFormat.JPEG ? 'jpg' : format}`;
      writeFileSync(path, Buffer.from([...Buffer.from(picture({pixels, format})), ...ending()]));
      return {uri: `file://${path}`, ...size};
    },
  };
}

export const ImageManipulator = {
  manipulate(uri: string) {
    let size = FULL_SIZE;
    return {
      ...reference(),
      resize: (smaller: typeof size) => void (size = smaller),
      /** Rejects if the file isn't a picture. */
      renderAsync: async () => image(readPicture(uri).pixels, size),
    };
  },
};
