import type {Components} from '@/database';
import {personName} from '@/lib/names';
import {navigate} from '@/lib/navigationService';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {isMedia, type PartSource} from './parts';
import type {StoredPost} from './postRow';
import {singleAttachementPreview} from './singleAttachementPreview';

/** A part as the media gallery takes it: all that is stored of it, as plain values. */
const storedPart = ({_raw, componentData, componentThumbnails}: Components) => ({
  ..._raw,
  componentData,
  componentThumbnails,
  filename: componentData?.filename,
});

/** Shows the media of a post or comment, beginning with one of them; a single file opens in the phone's own viewer. */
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
