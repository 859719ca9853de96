import {Component, type ReactNode} from 'react';
import {ScrollView, StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';
import {SheetBoundary} from './Boundary';
import {Sheet} from './Sheet';

interface Props {
  children?: ReactNode;
  /** The style of the view around the children. */
  containerStyle?: StyleProp<ViewStyle>;
  /**
   * Ignored, like `expandable`, because the sheet is as tall as its content. Some callers still pass them.
   */
  height?: number;
  expandable?: boolean;
  /** Set this to false if the children contain a list that scrolls by itself. */
  scrollable?: boolean;
  /** Called after the closing animation, no matter who closed the sheet. */
  onHidden?: () => void;
}

const styles = StyleSheet.create({content: {flexShrink: 1}});

/** A sheet for menus and questions, as tall as its content. Open and close it through its ref. */
export class BottomUpModal extends Component<Props, {isOpen: boolean}> {
  state = {isOpen: false};

  openBottomDrawer = (_callback?: unknown) => this.setState({isOpen: true});
  closeBottomDrawer = (_callback?: unknown) => this.setState({isOpen: false});
  open = this.openBottomDrawer;
  close = this.closeBottomDrawer;

  render() {
    const {containerStyle, scrollable = true, onHidden} = this.props;
    const children = <SheetBoundary>{this.props.children}</SheetBoundary>;
    return (
      <Sheet
        visible={this.state.isOpen}
        onDismiss={this.closeBottomDrawer}
        onHidden={onHidden}
        hideable={false}
        backdropOpacity={0.3}
      >
        <View style={[styles.content, containerStyle]}>
          {scrollable ? <ScrollView bounces={false}>{children}</ScrollView> : children}
        </View>
      </Sheet>
    );
  }
}
