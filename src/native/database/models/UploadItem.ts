import {Model, type Query, type Relation} from '@nozbe/watermelondb';
import {children, date, field, relation} from '@nozbe/watermelondb/decorators';
import {tableNames} from '../tableNames';
import {hasMany, table} from './table';
import type {Chunks} from './Chunks';
import type {Components} from './Components';

export const uploadItemTable = table(tableNames.UploadItems, {
  cookie: 'string',
  expiresOn: 'number',
  fileContext: 'string',
  fileName: 'string',
  fileExtn: 'string',
  fileToken: 'string',
  mergeStatus: 'boolean',
  numberOfChunks: 'number',
  uploadStatus: 'boolean',
  component_id: 'string',
});

export class UploadItem extends Model {
  static table = tableNames.UploadItems;
  static associations = {
    [tableNames.Chunks]: hasMany('uploadItem_id'),
  };

  @field('cookie') cookie!: string;
  @date('expiresOn') expiresOn!: Date;
  @field('fileContext') fileContext!: string;
  @field('fileName') fileName!: string;
  @field('fileExtn') fileExtn!: string;
  @field('fileToken') fileToken!: string;
  @field('mergeStatus') mergeStatus!: boolean;
  @field('numberOfChunks') numberOfChunks!: number;
  @field('uploadStatus') uploadStatus!: boolean;
  @relation(tableNames.Components, 'component_id') component!: Relation<Components>;
  @children(tableNames.Chunks) chunks!: Query<Chunks>;
}
