import {Model, type Relation} from '@nozbe/watermelondb';
import {field, relation} from '@nozbe/watermelondb/decorators';
import {tableNames} from '../tableNames';
import {table} from './table';
import type {Components} from './Components';

export const fileMetasTable = table(tableNames.FileMetas, {
  rId: 'string indexed',
  downloadStatus: 'number',
  duration: 'number',
  encryptionStatus: 'boolean',
  fileExtension: 'string',
  fileId: 'string',
  fileName: 'string',
  fileExtn: 'string',
  fileSize: 'number',
  fileType: 'string',
  fileCopyUri: 'string',
  filePath: 'string',
  uri: 'string',
  hash: 'string',
  thumbnailURL: 'string',
  component_id: 'string',
});

export class FileMetas extends Model {
  static table = tableNames.FileMetas;

  @field('rId') rId!: string;
  @field('downloadStatus') downloadStatus!: number;
  @field('duration') duration!: number;
  @field('encryptionStatus') encryptionStatus!: boolean;
  @field('fileExtension') fileExtension!: string;
  @field('fileId') fileId!: string;
  @field('fileName') fileName!: string;
  @field('fileExtn') fileExtn!: string;
  @field('fileSize') fileSize!: number;
  @field('fileType') fileType!: string;
  @field('fileCopyUri') fileCopyUri!: string;
  @field('filePath') filePath!: string;
  @field('uri') uri!: string;
  @field('hash') hash!: string;
  @field('thumbnailURL') thumbnailURL!: string;
  @relation(tableNames.Components, 'component_id') component!: Relation<Components>;
}
