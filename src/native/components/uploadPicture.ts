import {accountStore} from '@/database';
import {MessagesDao} from '@/database/operations';
import {getUserId} from '@/lib/currentUser';
import {generateId} from '@/lib/ids';
import {ResumableComponentUploader} from '@/outbox/ResumableComponentUploader';
import type {UploadedFile} from '@/outbox/uploadProtocol';
import type {Attachment} from './options/AttachmentOptionsSheet';

/** Uploads a picture. With the context "profile", the server makes it the user's profile picture. */
export async function uploadPicture(
  picked: Attachment,
  fileContext: 'profile' | 'icon',
): Promise<UploadedFile> {
  const {path = '', size = 0} = picked;
  const name = picked.filename || path.slice(path.lastIndexOf('/') + 1);
  const component = await MessagesDao.upsertNewComponent({
    componentId: generateId(6),
    componentType: 'image',
    componentSize: String(size),
    componentData: {filename: name},
    componentThumbnails: [{width: 320, height: 240, size: 'smaller'}],
    fileMeta: {
      fileName: name,
      fileSize: size,
      fileType: picked.type ?? picked.mime,
      fileCopyUri: path,
      filePath: path,
      uri: path,
    },
  });
  return new Promise((onSuccess, onFailure) =>
    new ResumableComponentUploader({
      component,
      userId: getUserId()!,
      accessToken: accountStore.getAccessToken(),
      tokenType: accountStore.getTokenType(),
      fileContext,
      onSuccess,
      onFailure,
    }).sendComponent(),
  );
}
