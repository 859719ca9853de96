import {Component, type ReactNode} from 'react';
import {nothing} from '@/lib/empty';
import {SheetBoundary} from './Boundary';
import {Sheet} from './Sheet';

interface Props {
  children?: ReactNode;
  height?: number;
  expandable?: boolean;
  hideOnPressOutside?: boolean;
  hideable?: boolean;
  hideOnBackButtonPressed?: boolean;
  /** Called when the user closes the sheet, but not when `close` does. */
  onDismissSheet?: () => void;
}

/** A sheet with a given height, for pickers. Props decide in which ways the user can close it. */
export class BottomUpModalShare extends Component<Props, {openBottomDrawer: boolean}> {
  state = {openBottomDrawer: false};

  openBottomDrawer = (callback: () => void = nothing) => this.setState({openBottomDrawer: true}, callback);
  closeBottomDrawer = (callback: () => void = nothing) => this.setState({openBottomDrawer: false}, callback);
  open = this.openBottomDrawer;
  close = this.closeBottomDrawer;

  private dismissed = () => {
    this.setState({openBottomDrawer: false});
    this.props.onDismissSheet?.();
  };

  render() {
    const {onDismissSheet: _, children, ...settings} = this.props;
    return (
      <Sheet
        {...settings}
        visible={this.state.openBottomDrawer}
        onDismiss={this.dismissed}
        backdropOpacity={0.6}
      >
        <SheetBoundary>{children}</SheetBoundary>
      </Sheet>
    );
  }
}
