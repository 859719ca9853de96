import type {Database} from '@nozbe/watermelondb';
import {databaseManager} from '../databaseManager';
import type {Profiles, WorkHours} from '../models';
import {tableNames} from '../tableNames';
import type {ProfileRecord, WorkHourEntry} from '../types';
import {fetchIn} from './find';
import {prepareUpdate} from './prepare';
import {changeFirst, inBackground, trueOrFail, writeBatch} from './writing';

export type ProfileObject = Partial<ProfileRecord> & {id: string; workHours?: WorkHourEntry[] | null};

const change = (id: string, update: (profile: Profiles) => void) =>
  trueOrFail(() => changeFirst(tableNames.Profiles, 'id', id, update));

async function prepareProfile(database: Database, profile: ProfileObject) {
  const [stored] = await fetchIn<Profiles>(database, tableNames.Profiles, 'id', [profile.id]);
  const copy = (record: Profiles) => record.updateProfile(profile);
  if (stored) return prepareUpdate(stored, copy);
  return database.get<Profiles>(tableNames.Profiles).prepareCreate(record => {
    record._raw.id = profile.id;
    copy(record);
  });
}

/** Work hours have no ids of their own, so the record id of each entry is its index in the list. */
async function prepareWorkHours(database: Database, profileId: string, entries: WorkHourEntry[]) {
  const ids = entries.map((_, index) => String(index));
  const rows = await fetchIn<WorkHours>(database, tableNames.WorkHours, 'id', ids);
  const stored = new Map(rows.map(row => [row.id, row]));
  return entries.map((entry, index) => {
    const row = stored.get(ids[index]);
    if (row) return prepareUpdate(row, () => row.updateWorkHour(entry));
    return database.get<WorkHours>(tableNames.WorkHours).prepareCreate(record => {
      record._raw.id = ids[index];
      record.profile.id = profileId;
      record.updateWorkHour(entry);
    });
  });
}

export const profileOps = {
  /** Stores a profile from the server in the background. */
  async updateProfile(profile: ProfileObject): Promise<void> {
    const database = databaseManager.active;
    inBackground(
      writeBatch(database, async () => [
        await prepareProfile(database, profile),
        ...(await prepareWorkHours(database, profile.id, profile.workHours ?? [])),
      ]),
    );
  },

  updateDNDProfile: (id: string, dndTill: number) =>
    change(id, profile => {
      profile.nPrefs = {dndTill};
    }),

  updateIconProfile: (id: string, icon: string) =>
    change(id, profile => {
      profile.icon = icon;
    }),
};
