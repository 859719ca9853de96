import type {Collection, Model} from '@nozbe/watermelondb';
import type {RawRecord} from '@nozbe/watermelondb/RawRecord';

/**
 * A row on its way into the database without a record object. Of the rows that a sync brings most are never
 * looked at one by one: objects for them would cost as much time as storing them, and stay in memory.
 */
export class NewRow {
  readonly _preparedState = 'create';

  constructor(
    readonly collection: Collection<Model>,
    readonly _raw: RawRecord,
  ) {}

  get id() {
    return this._raw.id;
  }

  get table() {
    return this.collection.table;
  }

  toRecord(): Model {
    const ModelClass = this.collection.modelClass as unknown as new (
      collection: Collection<Model>,
      row: RawRecord,
    ) => Model;
    return Object.assign(new ModelClass(this.collection, this._raw), {_preparedState: this._preparedState});
  }
}
