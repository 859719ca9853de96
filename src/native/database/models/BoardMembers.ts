import {Model, type Relation} from '@nozbe/watermelondb';
import {field, relation} from '@nozbe/watermelondb/decorators';
import {tableNames} from '../tableNames';
import {belongsTo, table} from './table';
import type {Boards} from './Boards';
import type {Contacts} from './Contacts';

export const boardMembersTable = table(tableNames.BoardMembers, {
  memberId: 'string indexed',
  access: 'number',
  contact_id: 'string',
  owner_board_id: 'string',
  creator_board_id: 'string',
  member_board_id: 'string',
  recent_member_board_id: 'string',
});

export class BoardMembers extends Model {
  static table = tableNames.BoardMembers;
  static associations = {
    [tableNames.Contacts]: belongsTo('contact_id'),
    [tableNames.Boards]: belongsTo('recent_member_board_id'),
  };

  @field('memberId') memberId!: string;
  @field('access') access!: number;
  @relation(tableNames.Contacts, 'contact_id') contact!: Relation<Contacts>;
  @relation(tableNames.Boards, 'owner_board_id') ownerOfBoard!: Relation<Boards>;
  @relation(tableNames.Boards, 'creator_board_id') creatorOfBoard!: Relation<Boards>;
  @relation(tableNames.Boards, 'member_board_id') memberOfBoard!: Relation<Boards>;
  @relation(tableNames.Boards, 'recent_member_board_id') recentMemberOfBoard!: Relation<Boards>;
}
