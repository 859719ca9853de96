import type {Fields} from '@/lib/fromOthers';

export type HeaderMode = (
  mode: number,
  title?: string,
  buttons?: readonly Fields[],
  selectedTasks?: readonly Fields[],
  tids?: readonly unknown[],
) => void;

/** The props that every template gets in addition to its data. */
export interface TemplateProps {
  template_type?: string;
  /** Whether the template belongs to the newest answer. */
  isLastMsz?: boolean;
  /** Whether the template is shown on a full screen instead of in the chat. */
  isFromViewMore?: boolean;
  onListItemClick?: (template_type: string | undefined, item: unknown) => void;
  onViewMoreClick?: (template_type: string | undefined, payload: unknown) => void;
  callGoBack?: () => void;
  /** Starts (1) or ends (0) the selection of several items in an answer. */
  headerMode?: HeaderMode;
}

export type GenericProps = TemplateProps & {payload?: Fields};

/** Whether a template ignores taps, because it belongs to an older answer in the chat. */
export const isViewDisable = ({isFromViewMore, isLastMsz}: TemplateProps) => !isFromViewMore && !isLastMsz;
