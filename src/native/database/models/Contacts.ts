import {Model} from '@nozbe/watermelondb';
import {date, field, readonly} from '@nozbe/watermelondb/decorators';
import {tableNames} from '../tableNames';
import {hasMany, table} from './table';

export const contactsTable = table(
  tableNames.Contacts,
  // Columns that the server sends under the same names.
  {
    accountId: 'string',
    fN: 'string',
    lN: 'string',
    emailId: 'string',
    phoneNo: 'string',
    color: 'string',
    icon: 'string',
    orgId: 'string',
  },
  // Columns that the app fills itself.
  {
    updated_at: 'number',
  },
);

export class Contacts extends Model {
  static table = tableNames.Contacts;
  static associations = {
    [tableNames.Members]: hasMany('contact_id'),
    [tableNames.BoardMembers]: hasMany('contact_id'),
  };

  @field('accountId') accountId!: string;
  @field('fN') fN!: string;
  @field('lN') lN!: string;
  @field('emailId') emailId!: string;
  @field('phoneNo') phoneNo!: string;
  @field('color') color!: string;
  @field('icon') icon!: string;
  @field('orgId') orgId!: string;
  @readonly @date('updated_at') readonly updatedAt!: Date;
}
