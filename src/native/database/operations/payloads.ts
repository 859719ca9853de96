import {Q, type Model, type Query} from '@nozbe/watermelondb';
import {nothing} from '@/lib/empty';
import {generateId, timeUuid, uuid} from '@/lib/ids';
import {serverNow} from '@/lib/serverClock';
import {pictureThumbnail, videoThumbnail, type Thumbnail} from '@/platform/thumbnails';
import {accountStore} from '../accountStore';
import {databaseManager} from '../databaseManager';
import type {Components, Messages, Posts} from '../models';
import {ResourceState, tableNames} from '../tableNames';
import type {
  BoardObject,
  ComponentPayload,
  LinkPreview,
  Mention,
  MessageObject,
  PersonOrId,
  PickedFile,
  PostObject,
  ReplyReference,
} from '../types';

/** A picked file that will be sent, or a stored file of a message that is being edited. */
export interface MediaListItem {
  uri?: string;
  path?: string;
  fileCopyUri?: string;
  name?: string;
  actualFileName?: string;
  size?: number;
  /** The MIME type. For a stored file, the type of its component. */
  type?: string;
  duration?: number | string;
  thumbNail?: string;
  thumbnailURL?: string;
  fileId?: string;
  componentId?: string;
  componentSize?: string | number;
  componentThumbnails?: ComponentPayload['componentThumbnails'];
}

/** What the compose bar passes on when the user sends a message, post or comment. */
export interface ComposeData extends MediaListItem {
  text?: string;
  unfurlData?: LinkPreview;
  mentions?: Mention[];
  everyoneMentioned?: boolean;
  /** Only for an edit: the record id and the server id of the message or post. */
  eId?: string;
  eMsgId?: string;
  ePostId?: string;
  /** Only for an edit: the files to keep and those to add. */
  mediaList?: MediaListItem[];
}

export interface PayloadInput {
  toList?: PersonOrId[];
  boardId?: string | null;
  boardClientId?: string | null;
  board_id?: string | null;
  mediaList?: MediaListItem[];
  replyObj?: ReplyReference | null;
  data: ComposeData;
}

export type OutgoingMessage = MessageObject & {board_id?: string | null; boardClientId?: string | null};
export type OutgoingPost = PostObject & {board_id?: string | null};

/** A new chat that the server doesn't know yet, with its first message. */
export interface OutgoingBoard extends BoardObject {
  message: OutgoingMessage;
}

export interface LocalPreview extends Partial<Thumbnail> {
  uri?: string;
  type?: string;
  mainUri?: string;
}

const THUMBNAIL = {width: 320, height: 240};
const VIDEO_FRAME_MS = 10000;

const sizeText = (size?: number | string) => (size === undefined || size === null ? '' : String(size));
const isNonEmpty = <T>(list?: T[] | null): list is T[] => !!list?.length;

const previewMakers: Partial<Record<string, (uri: string) => Promise<Thumbnail>>> = {
  image: uri => pictureThumbnail(uri, THUMBNAIL),
  video: uri => videoThumbnail(uri, THUMBNAIL, VIDEO_FRAME_MS),
};

async function preview(uri: string, type = ''): Promise<LocalPreview> {
  const [kind] = type.split('/');
  const file = {uri, type, mainUri: uri};
  const make = previewMakers[kind];
  if (!make) return file;
  try {
    return {...(await make(uri)), mainUri: uri};
  } catch {
    // An image can be its own preview, but a video can't.
    return kind === 'image' ? {...file, path: uri.replace(/^file:\/\//, '')} : {...file, uri: '', path: ''};
  }
}

/**
 * Creates a small local preview of an image or video. Other files are their own preview. Calls the callback
 * even after a failure.
 */
export function generateThumbnail(
  uri: string,
  type?: string,
  callback: (result: LocalPreview) => void = () => {},
) {
  preview(uri, type).then(callback);
}

const pickedFile = ({name, size, type, fileCopyUri, path, uri}: MediaListItem): PickedFile => ({
  id: uuid(),
  fileName: name,
  fileSize: size,
  fileType: type,
  fileCopyUri,
  filePath: path,
  uri,
});

function mediaKind({type = '', duration}: MediaListItem): {componentType: string; componentLength: string} {
  const componentType = ['audio', 'image', 'video'].find(kind => type.includes(kind)) ?? 'attachment';
  const hasLength = componentType === 'audio' || componentType === 'video';
  return {componentType, componentLength: hasLength ? sizeText(duration) : ''};
}

async function mediaComponent(item: MediaListItem, filename?: string): Promise<ComponentPayload> {
  const {componentType, componentLength} = mediaKind(item);
  const isReady =
    isNonEmpty(item.componentThumbnails) ||
    (componentType === 'attachment' && Number(item.componentSize) > 0);
  if (isReady) return item as ComponentPayload;

  const isItsOwnPreview = !!item.thumbnailURL || !item.type;
  const local = isItsOwnPreview ? item : await preview(item.uri ?? '', item.type);
  return {
    componentId: item.componentId ?? generateId(6),
    componentType,
    componentFileId: item.fileId,
    componentSize: sizeText(item.size),
    componentData: {filename},
    componentThumbnails: [
      {
        ...THUMBNAIL,
        size: 'smaller',
        url: item.thumbnailURL,
        localFilePath: local.uri,
        localMainUri: item.uri,
      },
    ],
    componentLength,
    fileMeta: pickedFile(item),
  };
}

const voiceClip = (clip: ComposeData): ComponentPayload => ({
  componentId: generateId(6),
  componentType: 'audio',
  componentSize: sizeText(clip.size),
  componentData: {filename: clip.name},
  componentLength: sizeText(clip.duration),
  fileMeta: pickedFile(clip),
});

const storedComponent = (part: Components): ComponentPayload => ({
  componentId: part.componentId,
  componentType: part.componentType,
  componentFileId: part.componentFileId,
  componentSize: part.componentSize,
  componentData: part.componentData,
  componentThumbnails: part.componentThumbnails,
  componentLength: part.componentLength,
  thumbnailURL: part.thumbnailURL,
});

type Sendable = Model & {components: Query<Components>};

interface Kind<T extends Sendable> {
  table: string;
  keptTime: (record: T) => Date | null | undefined;
  filename: (item: MediaListItem) => string | undefined;
}

const message: Kind<Messages> = {
  table: tableNames.Messages,
  keptTime: record => record.sentOn,
  filename: item => item.actualFileName ?? item.name,
};

const post: Kind<Posts> = {
  table: tableNames.Posts,
  keptTime: record => record.deliveredOn,
  filename: item => item.name,
};

/**
 * Returns the message or post that is being edited, or undefined for a new one. Throws an error if it can't
 * be read. Otherwise, the edit could be sent as a new message.
 */
async function findEdited<T extends Sendable>(table: string, id?: string) {
  if (!id) return undefined;
  const [record] = await databaseManager.active.get<T>(table).query(Q.where('id', id)).fetch();
  return record && {record, parts: await record.components.fetch()};
}

async function build<T extends Sendable>(kind: Kind<T>, input: PayloadInput) {
  const {data, toList, boardId, boardClientId, board_id, replyObj} = input;
  const media = isNonEmpty(data.mediaList)
    ? data.mediaList.map(item => ({...item, componentId: item.componentId ?? generateId(6)}))
    : (input.mediaList ?? []);
  const newClientId = timeUuid();
  const startedOn = serverNow();

  const edited = await findEdited<T>(kind.table, data.eId);
  const listed = new Set(media.map(item => item.componentId));
  // The type is checked, too, because components from other apps can have an empty id.
  const kept =
    edited?.parts.filter(part => part.componentType !== 'text' && listed.has(part.componentId)) ?? [];
  const keptIds = new Set<string | undefined>(kept.map(part => part.componentId));
  const added = media.filter(item => !keptIds.has(item.componentId));

  const components = [
    ...kept.map(storedComponent),
    ...(await Promise.all(added.map(item => mediaComponent(item, kind.filename(item))))),
  ];
  if (data.type === 'audio') components.push(voiceClip(data));
  if (data.text) {
    const storedText = edited?.parts.find(part => part.componentType === 'text');
    components.push({
      componentId: storedText?.componentId ?? generateId(6),
      componentType: 'text',
      componentBody: data.text,
    });
  }

  return {
    components,
    encrypted: false,
    to: toList,
    author: accountStore.getUser(),
    from: accountStore.getUser(),
    clientId: data.eId || newClientId,
    boardId: boardId ?? undefined,
    boardClientId,
    board_id,
    sentOn: (edited && kind.keptTime(edited.record)?.getTime()) ?? startedOn,
    messageState: ResourceState.SENDING,
    replyTo: replyObj ?? null,
    linkPreviews: data.type === 'link' && data.unfurlData ? [data.unfurlData] : [],
    isSender: true,
    isEdited: !!edited,
    ...(isNonEmpty(data.mentions) && {mentions: data.mentions}),
    ...(data.everyoneMentioned && {everyoneMentioned: true}),
  };
}

/** Builds the message to send. The callback is called once, when the previews of the files are ready. */
export async function messagePayload(
  input: PayloadInput,
  callback: (payload: OutgoingMessage) => void = nothing,
): Promise<OutgoingMessage> {
  const payload = {...(await build(message, input)), messageId: input.data.eMsgId};
  callback(payload);
  return payload;
}

/** Builds the post to send. With `postId`, builds a comment on that post. */
export async function postPayload(
  input: PayloadInput & {postId?: string},
  callback: (payload: OutgoingPost) => void = nothing,
): Promise<OutgoingPost> {
  const {postId: commented, data} = input;
  const built = await build(post, input);
  const payload = {
    ...built,
    postId: data.ePostId,
    parentId: commented || data.ePostId,
    deliveredOn: built.sentOn,
    createdOn: built.sentOn,
    postType: commented ? 'comment' : 'default',
  };
  callback(payload);
  return payload;
}

export function boardPayload({
  toList = [],
  topicName,
  message: firstMessage,
}: {
  toList?: PersonOrId[];
  topicName?: string;
  message: OutgoingMessage;
}): OutgoingBoard {
  const id = firstMessage?.clientId || timeUuid();
  const me = accountStore.getUser();
  const members = me ? [...toList, me] : [...toList];
  const groupChat = toList.length > 1;
  const now = serverNow();
  return {
    id,
    clientId: id,
    name: topicName || '',
    message: firstMessage,
    members,
    membersCount: members.length,
    groupChat,
    type: groupChat ? 'groupChat' : 'directChat',
    lastModified: now,
    createdOn: now,
    boardState: ResourceState.DRAFT,
    isMember: true,
    creator: me,
  };
}
