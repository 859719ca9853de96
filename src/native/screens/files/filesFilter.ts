import {addDays} from 'date-fns/addDays';
import {startOfToday} from 'date-fns/startOfToday';
import {readDay} from '@/components/dateRange';

/** The filter form, as it is opened again. Texts are empty, and sizes missing, until something is chosen. */
export interface FilterForm {
  fromUserId: string;
  fromUserName: string;
  /** What the name field shows. */
  query: string;
  defaultType: FileKind;
  /** The slider shows. */
  sizeEnabled: boolean;
  /** The pickers of the two days show. */
  dateEnabled: boolean;
  /** In kilobytes. */
  minValue?: number;
  maxValue?: number;
  /** Days, as "31/12/2026". */
  afterdate: string;
  beforeDate: string;
}

export const FILE_KINDS = ['All', 'Image', 'Audio', 'Video', 'Attachment'] as const;
export type FileKind = (typeof FILE_KINDS)[number];

export const emptyForm: FilterForm = {
  fromUserId: '',
  fromUserName: '',
  query: '',
  defaultType: 'All',
  sizeEnabled: false,
  dateEnabled: false,
  afterdate: '',
  beforeDate: '',
};

/** The right end of the size slider, which stands for all that is larger, too. */
export const LARGEST_KB = 1024;
/** Larger than any file. */
const UNLIMITED_KB = 2 ** 30;

export const sizeText = ({minValue, maxValue}: FilterForm) =>
  minValue === undefined ? '' : `${minValue} - ${maxValue}${maxValue === LARGEST_KB ? '+' : ''}`;

/** What the server is asked for. Sizes are in kilobytes, the moment `to` is past the last day. */
export interface BoardFilesFilter {
  size?: {min: number; max: number};
  date?: {from: Date; to: Date};
  type?: string;
  name?: string;
  from?: string;
}

/** Only what was chosen; nothing when that is nothing. */
export function boardFilesFilter(form: FilterForm): BoardFilesFilter | undefined {
  const {fromUserId, fromUserName, defaultType, minValue, maxValue = LARGEST_KB} = form;
  const [first, last] = [readDay(form.afterdate), readDay(form.beforeDate)];
  const filter = {
    ...(minValue !== undefined && {
      size: {min: minValue, max: maxValue < LARGEST_KB ? maxValue : UNLIMITED_KB},
    }),
    ...((first || last) && {date: {from: first ?? new Date(0), to: addDays(last ?? startOfToday(), 1)}}),
    ...(defaultType !== 'All' && {type: defaultType.toLowerCase()}),
    ...(fromUserId && {name: fromUserName, from: fromUserId}),
  };
  return Object.keys(filter).length ? filter : undefined;
}
