import {Model, type Relation} from '@nozbe/watermelondb';
import {field, relation} from '@nozbe/watermelondb/decorators';
import {tableNames} from '../tableNames';
import {belongsTo, table} from './table';
import type {UploadItem} from './UploadItem';

export const chunksTable = table(tableNames.Chunks, {
  uploadItem_id: 'string indexed',
  chunkOffset: 'number',
  chunkNumber: 'number',
  chunkSize: 'number',
  chunkStatus: 'boolean',
});

export class Chunks extends Model {
  static table = tableNames.Chunks;
  static associations = {
    [tableNames.UploadItems]: belongsTo('uploadItem_id'),
  };

  @relation(tableNames.UploadItems, 'uploadItem_id') uploadItem!: Relation<UploadItem>;
  @field('chunkOffset') chunkOffset!: number;
  @field('chunkNumber') chunkNumber!: number;
  @field('chunkSize') chunkSize!: number;
  @field('chunkStatus') chunkStatus!: boolean;
}
