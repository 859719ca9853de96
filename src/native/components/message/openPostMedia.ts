import type {Components} from '@/database';
import {personName} from '@/lib/names';
import {navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {isMedia, type PartSource} from './parts';
import type {StoredPost} from './postRow';
import {singleAttachementPreview} from './singleAttachementPreview';

/** Returns a stored component as the plain object that the media gallery expects. */
const storedPart = ({_raw, componentData, componentThumbnails}: Components) => ({
  ..._raw,
  componentData,
  componentThumbnails,
  filename: componentData?.filename,
});

/**
 * Opens the media gallery of a post or comment at the chosen file. A single file that the app can't show
 * opens in the system's viewer instead.
 */
export function openPostMedia({post, components, from, author}: StoredPost, selectedComponentID: string) {
  const media: PartSource[] = components.filter(isMedia).map(storedPart);
  if (media.length === 0) return;
  const {postId: messageId} = post;
  const titleName = personName(from ?? author);
  void singleAttachementPreview(media, messageId, isOpened => {
    if (isOpened) return;
    navigate(ROUTE_NAMES.CHAT_MEDIA_VIEW, {components: media, messageId, titleName, selectedComponentID});
  });
}
