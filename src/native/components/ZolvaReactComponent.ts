import React from 'react';

/**
 * Base of screens that still wait for answers when the user leaves them: once unmounted, an instance
 * drops its state updates and their callbacks. A subclass with its own unmount step calls this one too.
 */
export class ZolvaReactComponent<P = object, S = object> extends React.Component<P, S> {
  componentWillUnmount() {
    this.setState = () => {};
  }
}
