import {Model, type Relation} from '@nozbe/watermelondb';
import {date, readonly, relation} from '@nozbe/watermelondb/decorators';
import {tableNames} from '../tableNames';
import {table} from './table';
import type {Boards} from './Boards';
import type {Messages} from './Messages';
import type {Posts} from './Posts';

export const activitiesTable = table(tableNames.Activities, {
  board_id: 'string',
  message_id: 'string',
  post_id: 'string',
  updated_at: 'number',
});

export class Activities extends Model {
  static table = tableNames.Activities;

  @relation(tableNames.Boards, 'board_id') board!: Relation<Boards>;
  @relation(tableNames.Messages, 'message_id') message!: Relation<Messages>;
  @relation(tableNames.Posts, 'post_id') post!: Relation<Posts>;
  @readonly @date('updated_at') readonly updatedAt!: Date;
}
