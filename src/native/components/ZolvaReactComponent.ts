import React from 'react';

/**
 * The base class of screens that may receive a response after the user has left them. Once it is unmounted,
 * `setState` does nothing and doesn't call its callback. A subclass with its own `componentWillUnmount` must
 * call this one as well.
 */
export class ZolvaReactComponent<P = object, S = object> extends React.Component<P, S> {
  componentWillUnmount() {
    this.setState = () => {};
  }
}
