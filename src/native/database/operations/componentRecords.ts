import type {Database} from '@nozbe/watermelondb';
import {groupBy, present} from '@/lib/lists';
import type {Components} from '../models';
import {componentsTable} from '../models/Components';
import {tableNames} from '../tableNames';
import type {ComponentPayload} from '../types';
import {columnValues, notEmpty, type Values} from './columns';
import {fetchIn} from './find';
import {collect, isBeingDeleted, prepareRow, prepareDestroy, prepareIfChanged} from './prepare';

const PICKED_FILE = ['fileName', 'fileSize', 'fileType', 'fileCopyUri', 'filePath', 'uri'];

type Owner = 'message_id' | 'post_id';

interface OwnedParts {
  ownerId: string;
  components?: ComponentPayload[] | null;
}

export const componentValues = (part: ComponentPayload): Values =>
  columnValues(componentsTable.fields, part, notEmpty);

/** Returns the file of a part: as it was picked on this phone, or as the server describes it. */
export function fileValues(part: ComponentPayload): Values | undefined {
  const {fileMeta, componentData} = part;
  if (fileMeta) return columnValues({plain: PICKED_FILE}, {...fileMeta});
  if (!componentData) return undefined;
  return {
    fileName: componentData.filename,
    fileSize: parseInt(part.componentSize ?? '', 10),
    fileType: part.componentType,
    uri: part.thumbnailURL,
    fileId: part.componentFileId,
  };
}

/**
 * Whether a received part is the same as a stored one. Parts without an id are the same if they have the same
 * type.
 */
const isSamePart = ({componentId, componentType}: ComponentPayload, row: Components) =>
  componentId
    ? componentId === row.componentId
    : !row.componentId && (componentType ?? '') === row.componentType;

/**
 * Replaces the stored parts of messages or posts. If the new list is missing or empty, the stored parts stay.
 */
const prepareParts = (database: Database, link: Owner, owners: OwnedParts[]) =>
  collect(async add => {
    const given = owners.filter(({components}) => present(components).length);
    if (!given.length) return;
    const ids = given.map(({ownerId}) => ownerId);
    const stored = groupBy(
      await fetchIn<Components>(database, tableNames.Components, link, ids),
      record => record._getRaw(link) as string,
    );

    for (const {ownerId, components} of given) {
      const parts = present(components);
      const rows = (stored.get(ownerId) ?? []).filter(row => !isBeingDeleted(row));
      for (const row of rows) {
        // Several parts can have the same id or none, so each stored row is matched with only one of them.
        const at = parts.findIndex(part => isSamePart(part, row));
        if (at < 0) add(prepareDestroy(row));
        else add(prepareIfChanged(row, componentValues(parts.splice(at, 1)[0])));
      }
      for (const part of parts) {
        const file = fileValues(part);
        const fileMeta = file && prepareRow(database, tableNames.FileMetas, {...file, rId: ownerId});
        if (fileMeta) add(fileMeta);
        add(
          prepareRow(database, tableNames.Components, {
            ...componentValues(part),
            [link]: ownerId,
            fileMeta_id: fileMeta?.id,
          }),
        );
      }
    }
  });

type Parts = Pick<OwnedParts, 'components'>;

export const prepareMessageComponents = (database: Database, messages: (Parts & {messageId: string})[]) =>
  prepareParts(
    database,
    'message_id',
    messages.map(({messageId, components}) => ({ownerId: messageId, components})),
  );

export const preparePostComponents = (database: Database, posts: (Parts & {postId: string})[]) =>
  prepareParts(
    database,
    'post_id',
    posts.map(({postId, components}) => ({ownerId: postId, components})),
  );
