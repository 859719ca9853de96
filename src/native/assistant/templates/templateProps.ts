import type {Fields} from '@/lib/fromOthers';

export type HeaderMode = (
  mode: number,
  title?: string,
  buttons?: readonly Fields[],
  selectedTasks?: readonly Fields[],
  tids?: readonly unknown[],
) => void;

/** What every template is given beside its record. */
export interface TemplateProps {
  template_type?: string;
  /** It belongs to the newest answer. */
  isLastMsz?: boolean;
  /** It fills a screen of its own. */
  isFromViewMore?: boolean;
  /** Told what the user chose, with the kind of template that offered it. */
  onListItemClick?: (template_type: string | undefined, item: any) => void;
  onViewMoreClick?: (template_type: string | undefined, payload: any) => void;
  callGoBack?: () => void;
  /** Selects several things of an answer (1), or ends that (0). */
  headerMode?: HeaderMode;
}

export type GenericProps = TemplateProps & {payload?: Fields};

/** Older answers look the same and take no touches. */
export const isViewDisable = ({isFromViewMore, isLastMsz}: TemplateProps) => !isFromViewMore && !isLastMsz;
