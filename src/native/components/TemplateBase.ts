import React from 'react';

export interface TemplateCallbacks {
  onClick: (...args: any[]) => void;
  onViewMoreClick: (...args: any[]) => void;
  onListItemClick: (...args: any[]) => void;
  callGoBack: (...args: any[]) => void;
}

const doNothing = () => {};

/** Base of everything that draws an answer of the assistant. */
export class TemplateBase<P = object, S = object> extends React.Component<P & TemplateCallbacks, S> {
  static defaultProps: TemplateCallbacks = {
    onClick: doNothing,
    onViewMoreClick: doNothing,
    onListItemClick: doNothing,
    callGoBack: doNothing,
  };

  /** Whether what can be tapped is switched off. */
  isViewDisabled = () => false;
}
