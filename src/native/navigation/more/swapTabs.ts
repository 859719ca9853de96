import type {TabRouteItem} from '@/store/slices/bottomTab';

const FIXED = ['Home', 'More', 'Vantu'];

/** Tabs that never change place. */
export const isFixed = ({name}: TabRouteItem) => FIXED.includes(name);

/** The list after two tabs, wherever they are, have changed places. */
export const swapped = (list: TabRouteItem[], one: TabRouteItem, other: TabRouteItem) =>
  list.map(item => ({[one.name]: other, [other.name]: one})[item.name] ?? item);
