import {Model, type Relation} from '@nozbe/watermelondb';
import {field, json, relation} from '@nozbe/watermelondb/decorators';
import {tableNames} from '../tableNames';
import type {ComponentData, ComponentThumbnail} from '../types';
import {componentData as readComponentData} from './sanitizers';
import {belongsTo, sanitizer, table} from './table';
import type {FileMetas} from './FileMetas';
import type {Messages} from './Messages';
import type {Posts} from './Posts';
import type {UploadItem} from './UploadItem';

export const componentsTable = table(
  tableNames.Components,
  // Columns that the server sends under the same names.
  {
    componentId: 'string',
    componentType: 'string',
    componentBody: 'string',
    componentThumbnails: 'json',
    componentData: 'json',
    componentSize: 'string',
    componentLength: 'string',
    thumbnailURL: 'string',
    componentFileId: 'string',
  },
  // Columns that the app fills itself.
  {
    localFilePath: 'string',
    message_id: 'string',
    post_id: 'string',
    fileMeta_id: 'string',
    uploadItem_id: 'string',
  },
);

export class Components extends Model {
  static table = tableNames.Components;
  static associations = {
    [tableNames.Messages]: belongsTo('message_id'),
    [tableNames.Posts]: belongsTo('post_id'),
  };

  @field('componentId') componentId!: string;
  @field('componentType') componentType!: string;
  @field('componentBody') componentBody!: string;
  @json('componentThumbnails', sanitizer) componentThumbnails?: ComponentThumbnail[];
  @json('componentData', readComponentData) componentData?: ComponentData;
  @field('componentSize') componentSize!: string;
  @field('componentLength') componentLength!: string;
  @field('thumbnailURL') thumbnailURL!: string;
  @field('componentFileId') componentFileId!: string;
  @field('localFilePath') localFilePath!: string;
  @relation(tableNames.Messages, 'message_id') message!: Relation<Messages>;
  @relation(tableNames.Posts, 'post_id') post!: Relation<Posts>;
  @relation(tableNames.FileMetas, 'fileMeta_id') fileMeta!: Relation<FileMetas>;
  @relation(tableNames.UploadItems, 'uploadItem_id') uploadItem!: Relation<UploadItem>;
}
