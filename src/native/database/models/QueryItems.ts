import {Model} from '@nozbe/watermelondb';
import {date, field, readonly} from '@nozbe/watermelondb/decorators';
import {tableNames} from '../tableNames';
import {table} from './table';

export const queryItemsTable = table(tableNames.QueryItems, {
  moreAvailable: 'boolean',
  laMod: 'number',
  lastBoardSortTime: 'number',
  icon: 'string',
  name: 'string',
  filter: 'string',
  index: 'number',
  active: 'boolean',
  updated_at: 'number',
});

export class QueryItems extends Model {
  static table = tableNames.QueryItems;

  @field('moreAvailable') moreAvailable!: boolean;
  @date('laMod') laMod!: Date;
  @date('lastBoardSortTime') lastBoardSortTime!: Date;
  @field('icon') icon!: string;
  @field('name') name!: string;
  @field('filter') filter!: string;
  @field('index') index!: number;
  @field('active') active!: boolean;
  @readonly @date('updated_at') readonly updatedAt!: Date;
}
