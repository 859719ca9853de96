import React from 'react';
import {nothing} from '@/lib/empty';

export interface TemplateCallbacks {
  onClick: (...args: any[]) => void;
  onViewMoreClick: (...args: any[]) => void;
  onListItemClick: (...args: any[]) => void;
  callGoBack: (...args: any[]) => void;
}

/** The base class of all components that show an answer of the assistant. */
export class TemplateBase<P = object, S = object> extends React.Component<P & TemplateCallbacks, S> {
  static defaultProps: TemplateCallbacks = {
    onClick: nothing,
    onViewMoreClick: nothing,
    onListItemClick: nothing,
    callGoBack: nothing,
  };

  /** Whether buttons and links are disabled. */
  isViewDisabled = () => false;
}
