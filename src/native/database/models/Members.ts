import {Model, type Relation} from '@nozbe/watermelondb';
import {field, relation} from '@nozbe/watermelondb/decorators';
import {tableNames} from '../tableNames';
import {belongsTo, table} from './table';
import type {Contacts} from './Contacts';
import type {Messages} from './Messages';
import type {Posts} from './Posts';
import type {Workspaces} from './Workspaces';

export const membersTable = table(tableNames.Members, {
  memberId: 'string indexed',
  contact_id: 'string',
  member_message_id: 'string',
  rcm_post_id: 'string',
  author_message_id: 'string',
  from_message_id: 'string',
  author_post_id: 'string',
  from_post_id: 'string',
  ws_createdBy_id: 'string',
  owner_ws_id: 'string',
});

export class Members extends Model {
  static table = tableNames.Members;
  static associations = {
    [tableNames.Messages]: belongsTo('member_message_id'),
    [tableNames.Contacts]: belongsTo('contact_id'),
    [tableNames.Workspaces]: belongsTo('owner_ws_id'),
  };

  @field('memberId') memberId!: string;
  @relation(tableNames.Contacts, 'contact_id') contact!: Relation<Contacts>;
  @relation(tableNames.Messages, 'member_message_id') memberOfMessage!: Relation<Messages>;
  @relation(tableNames.Messages, 'author_message_id') authorOfMessage!: Relation<Messages>;
  @relation(tableNames.Messages, 'from_message_id') fromOfMessage!: Relation<Messages>;
  @relation(tableNames.Posts, 'author_post_id') authorOfPost!: Relation<Posts>;
  @relation(tableNames.Posts, 'from_post_id') fromOfPost!: Relation<Posts>;
  @relation(tableNames.Posts, 'rcm_post_id') rcmOfPost!: Relation<Posts>;
  @relation(tableNames.Workspaces, 'owner_ws_id') ownerOfWS!: Relation<Workspaces>;
  @relation(tableNames.Workspaces, 'ws_createdBy_id') wsCreatedBy!: Relation<Workspaces>;
}
