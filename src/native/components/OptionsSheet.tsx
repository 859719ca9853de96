import {Component, createRef} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {BottomUpModal} from './BottomUpModal';
import {Text} from './Text';

export interface SheetOption {
  /** An option with the name "Cancel" is shown as plain text, not as a button. */
  name: string;
  /** Tells the caller which option was chosen. */
  key: number;
  id?: string;
  color?: string;
}

/** The options of a sheet that asks before something is deleted. */
export const delteOptionsArray: readonly SheetOption[] = [
  {name: 'Delete', key: 1, color: colors.zolvaAlertNegative},
  {name: 'Cancel', key: 2, color: colors.zolvaAlertPositive},
];

interface Props {
  title?: string;
  delteOptionsArray?: readonly SheetOption[];
}

type OnClickOption = (option: SheetOption) => void;

const styles = StyleSheet.create({
  box: {backgroundColor: 'white', borderRadius: 15, paddingHorizontal: 16, paddingTop: 20, gap: 10},
  text: {fontSize: normalize(16), fontWeight: '400', color: colors.color_202124, textAlign: 'center'},
  title: {textAlign: 'left', lineHeight: normalize(22), marginBottom: 8},
  option: {minHeight: 46, justifyContent: 'center', paddingHorizontal: 12, borderRadius: 4},
  button: {backgroundColor: colors.color_DD3646},
  buttonText: {color: 'white'},
  pressed: {opacity: 0.5},
});

/** Asks the user to confirm an action, such as deleting a message or signing out. */
export class OptionsSheet extends Component<Props> {
  private sheet = createRef<BottomUpModal>();
  private onClickOption?: OnClickOption;

  openModal = (_onStatus?: unknown, onClickOption?: OnClickOption) => {
    this.onClickOption = onClickOption;
    this.setVisibility(true);
  };
  closeModal = () => this.setVisibility(false);
  setVisibility = (isVisible: boolean) =>
    isVisible ? this.sheet.current?.open() : this.sheet.current?.close();

  private choose(option: SheetOption) {
    if (typeof this.onClickOption === 'function') this.onClickOption(option);
    this.closeModal();
  }

  render() {
    const {title, delteOptionsArray} = this.props;
    return (
      <BottomUpModal ref={this.sheet}>
        <View style={styles.box}>
          <Text accessibilityRole="header" style={[styles.text, styles.title]}>
            {title}
          </Text>
          {delteOptionsArray?.map((option, index) => {
            const isButton = option.name !== 'Cancel';
            return (
              <Pressable
                key={`${option.id}-${option.name}-${index}`}
                accessibilityRole="button"
                onPress={() => this.choose(option)}
                style={({pressed}) => [styles.option, isButton && styles.button, pressed && styles.pressed]}
              >
                <Text style={[styles.text, isButton && styles.buttonText]}>{option.name}</Text>
              </Pressable>
            );
          })}
        </View>
      </BottomUpModal>
    );
  }
}
