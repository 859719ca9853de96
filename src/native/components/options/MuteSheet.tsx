import {Component, createRef} from 'react';
import {StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {ActionOptionItem} from '../ActionOptionItem';
import {BottomUpModal} from '../BottomUpModal';
import {Text} from '../Text';
import {muteOptions} from './muteOptions';

type OnChoose = (minutes: number) => void;

/** Asks how long to mute a chat or room. */
export class MuteSheet extends Component<{hasCancel?: boolean}, {title: string}> {
  state = {title: ''};
  private sheet = createRef<BottomUpModal>();
  private onChoose?: OnChoose;

  open = (onChoose: OnChoose, title = 'Mute Notification') => {
    this.setState({title});
    this.onChoose = onChoose;
    this.sheet.current?.open();
  };
  private choose = (minutes: number) => {
    this.onChoose?.(minutes);
    this.sheet.current?.close();
  };

  render() {
    return (
      <BottomUpModal ref={this.sheet}>
        <View style={styles.header}>
          <Text numberOfLines={1} ellipsizeMode="middle" accessibilityRole="header" style={styles.title}>
            {this.state.title}
          </Text>
        </View>
        {muteOptions.map(({text, value}) => (
          <ActionOptionItem
            key={value}
            itemType="titleOnly"
            title={text}
            optionSelected={() => this.choose(value)}
          />
        ))}
        {this.props.hasCancel && (
          <ActionOptionItem
            itemType="titleOnly"
            title="Cancel"
            optionSelected={() => this.sheet.current?.close()}
          />
        )}
      </BottomUpModal>
    );
  }
}

const styles = StyleSheet.create({
  header: {
    paddingTop: 20,
    paddingHorizontal: 16,
    paddingBottom: 11,
    borderBottomWidth: 0.4,
    borderColor: '#9AA0A6',
  },
  title: {fontSize: normalize(16), fontWeight: '600', color: colors.color_202124},
});
