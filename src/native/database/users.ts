import {appSchema, Model} from '@nozbe/watermelondb';
import {date, field, json} from '@nozbe/watermelondb/decorators';
import {schemaMigrations} from '@nozbe/watermelondb/Schema/migrations';
import {sanitizer, table} from './models/table';
import {tableNames} from './tableNames';

/** The schema of the users database: the signed-in user, their session and the servers in use. */
export const usersSchema = appSchema({
  version: 1,
  tables: [
    table(tableNames.Users, {
      userId: 'string',
      enrollType: 'string',
      roles: 'string',
      pwdChangeRequire: 'string',
      makeConsentPolicyAccept: 'boolean',
      makeBTConsentPolicyAccept: 'boolean',
      sourceType: 'string',
      isManage: 'boolean',
      img: 'string',
      orgID: 'string',
      emailId: 'string',
      profImage: 'string',
      profColour: 'string',
      fName: 'string',
      lName: 'string',
      isFirstTimeLogin: 'boolean',
    }),
    table(tableNames.Authorizations, {
      identity: 'string',
      resourceOwnerID: 'string',
      orgID: 'string',
      clientID: 'string',
      sesId: 'string',
      accountId: 'string',
      managedBy: 'string',
      botOrgID: 'string',
      showNotificationContent: 'string',
      scope: 'string',
      platDevType: 'string',
      lastActivity: 'string',
      tokenIP: 'string',
      accessToken: 'string',
      refreshToken: 'string',
      token_type: 'string',
      expiresDate: 'date',
      refreshExpiresDate: 'date',
      issuedDate: 'date',
    }),
    table(tableNames.Servers, {appServer: 'string', presenceServer: 'string', botServer: 'string'}),
  ],
});

export const usersMigrations = schemaMigrations({migrations: []});

/** The signed-in user. The record id is the user id. */
export class Users extends Model {
  static table = tableNames.Users;

  @field('userId') userId!: string;
  @field('enrollType') enrollType!: string;
  @json('roles', sanitizer) roles?: unknown;
  @field('pwdChangeRequire') pwdChangeRequire!: string;
  @field('makeConsentPolicyAccept') makeConsentPolicyAccept!: boolean;
  @field('makeBTConsentPolicyAccept') makeBTConsentPolicyAccept!: boolean;
  @field('sourceType') sourceType!: string;
  @field('isManage') isManage!: boolean;
  @field('img') img!: string;
  @field('orgID') orgID!: string;
  @field('emailId') emailId!: string;
  @field('profImage') profImage!: string;
  @field('profColour') profColour!: string;
  @field('fName') fName!: string;
  @field('lName') lName!: string;
  @field('isFirstTimeLogin') isFirstTimeLogin!: boolean;
}

/** A session. The record id is the account id. */
export class Authorizations extends Model {
  static table = tableNames.Authorizations;

  @field('identity') identity!: string;
  @field('resourceOwnerID') resourceOwnerID!: string;
  @field('orgID') orgID!: string;
  @field('clientID') clientID!: string;
  @field('sesId') sesId!: string;
  @field('accountId') accountId!: string;
  @field('managedBy') managedBy!: string;
  @field('botOrgID') botOrgID!: string;
  @field('showNotificationContent') showNotificationContent!: string;
  @field('scope') scope!: string;
  @field('platDevType') platDevType!: string;
  @field('lastActivity') lastActivity!: string;
  @field('tokenIP') tokenIP!: string;
  @field('accessToken') accessToken!: string;
  @field('refreshToken') refreshToken!: string;
  @field('token_type') token_type!: string;
  @date('expiresDate') expiresDate!: Date;
  @date('refreshExpiresDate') refreshExpiresDate!: Date;
  @date('issuedDate') issuedDate!: Date;
  /** The identity provider of the session. It is known after a sign-in, but never stored. */
  idp?: string;
}

export class Servers extends Model {
  static table = tableNames.Servers;

  @field('appServer') appServer!: string;
  @field('presenceServer') presenceServer!: string;
  @field('botServer') botServer!: string;
}
