import {accountStore} from '@/database';
import {MessagesDao} from '@/database/operations';
import {getUserId} from '@/lib/currentUser';
import {generateId} from '@/lib/ids';
import {ResumableComponentUploader} from '@/outbox/ResumableComponentUploader';
import type {UploadedFile} from '@/outbox/uploadProtocol';
import {lastStep} from '@/platform/filePaths';
import {dropOutgoing} from '@/platform/outgoing';
import {plainPicture, type PictureFile} from '@/platform/pictureCopies';
import type {Attachment} from './options/AttachmentOptionsSheet';

/**
 * Uploads a picture of the user or of a group. With the context "profile", the server makes it the user's
 * profile picture. Everybody in the organisation can download it, so it's uploaded without the place where it
 * was taken. The promise resolves to the uploaded file.
 */
export async function uploadPicture(
  {path = '', filename}: Attachment,
  fileContext: 'profile' | 'icon',
): Promise<UploadedFile & PictureFile> {
  const picture = await plainPicture(path, filename || lastStep(path));
  void dropOutgoing(path);
  const {uri, name, type, size} = picture;
  const component = await MessagesDao.upsertNewComponent({
    componentId: generateId(6),
    componentType: 'image',
    componentSize: String(size),
    componentData: {filename: name},
    componentThumbnails: [{width: 320, height: 240, size: 'smaller'}],
    fileMeta: {fileName: name, fileSize: size, fileType: type, fileCopyUri: uri, filePath: uri, uri},
  });
  const uploaded = await new Promise<UploadedFile>((onSuccess, onFailure) =>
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
  return {...picture, ...uploaded};
}
