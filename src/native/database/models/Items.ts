import {Model} from '@nozbe/watermelondb';
import {date, field, json, readonly} from '@nozbe/watermelondb/decorators';
import {tableNames} from '../tableNames';
import type {Json} from '../types';
import {sanitizer, table} from './table';

export const itemsTable = table(tableNames.Items, {
  rId: 'string indexed',
  type: 'string',
  body: 'string',
  sync: 'boolean',
  updated_at: 'number',
});

export class Items extends Model {
  static table = tableNames.Items;

  @field('rId') rId!: string;
  @field('type') type!: string;
  @json('body', sanitizer) body?: Json;
  @field('sync') sync!: boolean;
  @readonly @date('updated_at') readonly updatedAt!: Date;
}
