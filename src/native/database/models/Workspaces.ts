import {Model, type Query, type Relation} from '@nozbe/watermelondb';
import {children, date, field, json, readonly, relation} from '@nozbe/watermelondb/decorators';
import {tableNames} from '../tableNames';
import type {Json, Logo, ShareLink, WorkspaceSettings} from '../types';
import {hasMany, sanitizer, table} from './table';
import {boardLogo} from './sanitizers';
import type {Boards} from './Boards';
import type {Members} from './Members';

export const workspacesTable = table(
  tableNames.Workspaces,
  // Columns that the server sends under the same names.
  {
    settings: 'json',
    type: 'string',
    category: 'string',
    requesttojoin: 'boolean',
    status: 'string',
    name: 'string',
    namelower: 'string',
    color: 'string',
    logo: 'json',
    orgId: 'string',
    createDate: 'date',
    modifiedDate: 'date',
    memberLastModified: 'number',
    link: 'json',
    geoFenceDetails: 'json',
    userStatus: 'string',
    membersCount: 'number',
    lMod: 'date',
    sortTime: 'date',
    hidden: 'boolean',
    isWSStarred: 'boolean',
    counter: 'json',
    moreAvailable: 'boolean',
    portal: 'json',
  },
  // Columns that the app fills itself.
  {
    wsId: 'string indexed',
    owner_id: 'string',
    createdBy_id: 'string',
    modifiedBy: 'string',
    desc: 'string',
    layout: 'string',
    updated_at: 'number',
    isMember: 'boolean',
  },
);

export class Workspaces extends Model {
  static table = tableNames.Workspaces;
  static associations = {
    [tableNames.Members]: hasMany('owner_ws_id'),
    [tableNames.Boards]: hasMany('workspace_id'),
  };

  @field('wsId') wsId!: string;
  @json('settings', sanitizer) settings?: WorkspaceSettings;
  @field('type') type!: string;
  @field('requesttojoin') requesttojoin!: boolean;
  @field('status') status!: string;
  @field('name') name!: string;
  @field('color') color!: string;
  @json('logo', boardLogo) logo?: Logo;
  @field('category') category!: string;
  @field('orgId') orgId!: string;
  @date('createDate') createDate!: Date;
  @date('modifiedDate') modifiedDate!: Date;
  @field('memberLastModified') memberLastModified!: number;
  @field('modifiedBy') modifiedBy!: string;
  @field('desc') desc!: string;
  @json('geoFenceDetails', sanitizer) geoFenceDetails?: Json;
  @field('userStatus') userStatus!: string;
  @field('membersCount') membersCount!: number;
  @date('lMod') lMod!: Date;
  @date('sortTime') sortTime!: Date;
  @field('namelower') namelower!: string;
  @field('hidden') hidden!: boolean;
  @field('isWSStarred') isWSStarred!: boolean;
  @json('counter', sanitizer) counter?: Json;
  @json('portal', sanitizer) portal?: Json;
  @json('layout', sanitizer) layout?: Json;
  @json('link', sanitizer) link?: ShareLink;
  @field('moreAvailable') moreAvailable!: boolean;
  @relation(tableNames.Members, 'createdBy_id') createdBy!: Relation<Members>;
  @relation(tableNames.Members, 'owner_id') owner!: Relation<Members>;
  @readonly @date('updated_at') readonly updatedAt!: Date;
  @children(tableNames.Boards) boards!: Query<Boards>;
  @field('isMember') isMember!: boolean;
}
