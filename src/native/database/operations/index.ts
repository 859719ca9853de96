import {boardLookup} from './boardLookup';

export {prepareUpsertBadges, upsertBadges} from './badges';
export {ContactsDao} from './contacts';
export * from './payloads';
export {QueryItemsDao} from './queryItems';
export {SyncDao} from './sync';

export const BoardsDao = {...boardLookup};
