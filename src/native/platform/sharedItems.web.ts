import type {SharedItem} from './sharedItems';

export type {SharedItem} from './sharedItems';

// Nothing can be shared into the browser build.
const none = {items: [] as SharedItem[], forget: () => {}};
export const useSharedItems = () => none;
