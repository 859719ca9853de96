import {Component, createRef} from 'react';
import {Pressable, StyleSheet, View} from 'react-native';
import {BottomUpModal} from '@/components/BottomUpModal';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {memberPermissions, type AccessChoice} from './accessLevels';

interface State {
  choices: readonly AccessChoice[];
  current?: number;
}

/** A menu to choose the access of a member or a group to a room. */
export class AccessSheet extends Component<object, State> {
  state: State = {choices: memberPermissions};
  private sheet = createRef<BottomUpModal>();
  private onChoose?: (access: number) => void;

  open = (
    choices: readonly AccessChoice[],
    current: number | undefined,
    onChoose: (access: number) => void,
  ) => {
    this.onChoose = onChoose;
    this.setState({choices, current});
    this.sheet.current?.open();
  };
  private choose(access: number) {
    this.onChoose?.(access);
    this.sheet.current?.close();
  }

  render() {
    const {choices, current} = this.state;
    return (
      <BottomUpModal ref={this.sheet}>
        <View style={styles.list}>
          {choices.map(({key, text, description}) => (
            <Pressable
              key={key}
              role="radio"
              aria-checked={key === current}
              accessibilityLabel={text}
              onPress={() => this.choose(key)}
              style={({pressed}) => [styles.row, pressed && styles.pressed]}
            >
              <View style={styles.texts}>
                <Text style={styles.text}>{text}</Text>
                {description !== '' && <Text style={styles.description}>{description}</Text>}
              </View>
              {key === current && <Icon name="SingleTick" size={normalize(18)} color={colors.blue} />}
            </Pressable>
          ))}
        </View>
      </BottomUpModal>
    );
  }
}

const styles = StyleSheet.create({
  list: {paddingTop: 31},
  row: {flexDirection: 'row', alignItems: 'center', minHeight: 60, paddingHorizontal: 20},
  pressed: {backgroundColor: colors.greyLight},
  texts: {flex: 1, gap: 2},
  text: {fontSize: normalize(16), color: colors.color_202124},
  description: {fontSize: normalize(13), color: colors.zolvaGray},
});
