import {Component, type ReactNode} from 'react';
import {ScrollView, StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';
import {SheetBoundary} from './Boundary';
import {Sheet} from './Sheet';

interface Props {
  children?: ReactNode;
  /** For the box that holds the children. */
  containerStyle?: StyleProp<ViewStyle>;
  /** Accepted and not applied: the panel is as tall as its content. */
  height?: number;
  expandable?: boolean;
  /** False when the content holds a list that scrolls by itself. */
  scrollable?: boolean;
  /** It has left the screen, whoever closed it. */
  onHidden?: () => void;
}

const styles = StyleSheet.create({content: {flexShrink: 1}});

/** The sheet of menus and questions, opened and closed through its reference. */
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
          {scrollable ? (
            <ScrollView bounces={false} keyboardShouldPersistTaps="handled">
              {children}
            </ScrollView>
          ) : (
            children
          )}
        </View>
      </Sheet>
    );
  }
}
