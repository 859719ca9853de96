/** A column in the server's format. */
export interface TableColumn {
  id: string;
  name: string;
  type: string;
  /** Whether a drop-down column allows several options. */
  multi?: boolean;
  data?: {values: {id: string; name?: string}[]};
  /** The range of a progress column. */
  config?: {min: number; max: number; step: number};
}

export const TableColumnType = {
  TEXT: 'text',
  NUMBER: 'number',
  DATE: 'date',
  DROP_DOWN: 'dropdown',
  RICH_TEXT: 'richtext',
  PHONE_NUMBER: 'phone',
  CURRENCY: 'currency',
  CHECK_BOX: 'checkbox',
  PEOPLE: 'people',
  EMAIl: 'email',
  LINK: 'link',
  LOCATION: 'location',
  RATING: 'rating',
  PROGRESS: 'progress',
  PERCENTAGE: 'percentage',
} as const;
const types = TableColumnType;

const ICONS: Record<string, string> = {
  [types.TEXT]: 'Font',
  [types.NUMBER]: 'Number',
  [types.DATE]: 'Clock',
  [types.DROP_DOWN]: 'Dropdown',
  [types.RICH_TEXT]: 'CheckBox',
  [types.PHONE_NUMBER]: 'DR_Starred',
  [types.CHECK_BOX]: 'CheckBox',
  [types.PEOPLE]: 'qn-contacts',
  [types.EMAIl]: 'Mail',
  [types.LINK]: 'Link',
  [types.LOCATION]: 'Location',
  [types.RATING]: 'DR_Starred',
  [types.PROGRESS]: 'DR_Starred',
  [types.PERCENTAGE]: 'DR_Starred',
};
export const columnIcon = ({type}: TableColumn) => ICONS[type] ?? 'qn-tick';

/** The edited cells, by column index. Other indexes are empty. */
export type Edits = readonly ({key: string; value: unknown} | undefined)[];

/** Number columns accept only digits. This also means that they can't be emptied. */
const isRefused = ({type}: TableColumn, value: unknown) =>
  type === types.NUMBER && !/^[0-9]+$/.test(String(value));

export function recordEdit(edits: Edits, index: number, value: unknown, column: TableColumn): Edits {
  if (isRefused(column, value)) return edits;
  const next = [...edits];
  next[index] = {key: column.id, value};
  return next;
}

/** Returns the changed cells by column id, or undefined if there are none. */
export function changedCells(edits: Edits): Record<string, unknown> | undefined {
  const changed = edits.flatMap(edit => (edit && edit.value !== '' ? [[edit.key, edit.value]] : []));
  return changed.length ? Object.fromEntries(changed) : undefined;
}

/** Formats an amount while it is typed. The last two digits are the decimals. */
export function maskMoney(text: string): string {
  const digits = text.replace(/\D/g, '').replace(/^0+/, '').padStart(3, '0');
  const whole = digits.slice(0, -2).replace(/\B(?=(\d{3})+$)/g, '.');
  return `$${whole},${digits.slice(-2)}`;
}
