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

/** What the server is asked for. Sizes are in kilobytes, the days are the midnights that begin them. */
export interface BoardFilesFilter {
  size: {min: number; max: number};
  date?: {from: Date; to: Date};
  type?: string;
  name?: string;
  from?: string;
}

export function boardFilesFilter(form: FilterForm): BoardFilesFilter {
  const {fromUserId, fromUserName, defaultType, minValue = 0, maxValue = 1024} = form;
  const [from, to] = [readDay(form.afterdate), readDay(form.beforeDate)];
  return {
    size: {min: minValue, max: maxValue},
    ...(from && to && {date: {from, to}}),
    ...(defaultType !== 'All' && {type: defaultType.toLowerCase()}),
    ...(fromUserId && {name: fromUserName, from: fromUserId}),
  };
}
