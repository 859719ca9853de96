import {Model} from '@nozbe/watermelondb';
import {date, field, readonly} from '@nozbe/watermelondb/decorators';
import {tableNames} from '../tableNames';
import {table} from './table';

export const badgesTable = table(tableNames.Badges, {
  nAll: 'number',
  nChats: 'number',
  nDiscussion: 'number',
  nStarred: 'number',
  nMuted: 'number',
  nUnread: 'number',
  nVantu: 'number',
  nWorkspaces: 'number',
  updated_at: 'number',
});

export class Badges extends Model {
  static table = tableNames.Badges;

  @field('nAll') nAll!: number;
  @field('nChats') nChats!: number;
  @field('nDiscussion') nDiscussion!: number;
  @field('nStarred') nStarred!: number;
  @field('nMuted') nMuted!: number;
  @field('nUnread') nUnread!: number;
  @field('nVantu') nVantu!: number;
  @field('nWorkspaces') nWorkspaces!: number;
  @readonly @date('updated_at') readonly updatedAt!: Date;
}
