import {getDocumentAsync} from 'expo-document-picker';
import {randomUUID} from 'expo-crypto';
import {moveFile, outgoingFolder, safeFileName} from './files';
import {isIOS} from './flags';

export interface PickedDocument {
  uri: string;
  name: string;
  /** The MIME type. */
  type: string;
  size: number;
  /** Where the app's own copy lies: a path that lasts; on iOS an address among the caches. */
  fileCopyUri: string;
}

/** The user chooses any number of files of the given MIME types; nothing when they think better of it. */
export async function pickDocuments(types: string[] = ['*/*']): Promise<PickedDocument[] | undefined> {
  const {assets} = await getDocumentAsync({type: types, multiple: true, copyToCacheDirectory: true});
  return (
    (assets &&
      (await Promise.all(
        assets.map(async ({uri, name, mimeType = '', size = 0}) => {
          const fileCopyUri = isIOS ? uri : await keep(uri, name);
          return {uri, name, type: mimeType, size, fileCopyUri};
        }),
      ))) ??
    undefined
  );
}

/** The system may empty the caches while a file still waits to be sent. */
async function keep(uri: string, name: string): Promise<string> {
  const path = `${outgoingFolder}/${randomUUID()}/${safeFileName(name)}`;
  await moveFile(uri, path);
  return path;
}

const office = 'application/vnd.openxmlformats-officedocument';

/** The kinds of files that can be asked for. */
export const documentTypes = {
  images: 'image/*',
  video: 'video/*',
  audio: 'audio/*',
  csv: 'text/csv',
  doc: 'application/msword',
  docx: `${office}.wordprocessingml.document`,
  pdf: 'application/pdf',
  plainText: 'text/plain',
  ppt: 'application/vnd.ms-powerpoint',
  pptx: `${office}.presentationml.presentation`,
  xls: 'application/vnd.ms-excel',
  xlsx: `${office}.spreadsheetml.sheet`,
  zip: 'application/zip',
} as const;
