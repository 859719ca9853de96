import {Component, createRef} from 'react';
import {StyleSheet, View} from 'react-native';
import {t} from '@/i18n';
import {getTimeline} from '@/lib/dates';
import {showToast} from '@/lib/toast';
import {ActionOptionItem} from '../ActionOptionItem';
import {BottomUpModal} from '../BottomUpModal';
import {Text} from '../Text';
import {messageBubbleStyles} from './messageBubbleStyles';
import {reminderOptions, type ReminderRequest} from './reminderOptions';

interface Props {
  /** The host asks the server, and closes the sheet when it sees fit. */
  onChoose: (scheduleAfter: ReminderRequest['scheduleAfter'], close: () => void) => void;
}

export const tellReminder = (isSet: boolean) =>
  showToast(t(isSet ? 'Reminder set' : 'The reminder could not be set.'));

/** The two sheets about reminders of a message or post: when to be reminded, and when one will be. */
export class ReminderSheets extends Component<Props, {remindAt?: number}> {
  state: {remindAt?: number} = {};
  private offers = createRef<BottomUpModal>();
  private time = createRef<BottomUpModal>();

  askWhen = () => this.offers.current?.open();
  showTime = (remindAt?: number) => {
    this.setState({remindAt});
    this.time.current?.open();
  };

  private close = () => this.offers.current?.close();
  private choose = (id?: string) => {
    const scheduleAfter = reminderOptions.find(option => option.id === id)?.data;
    if (scheduleAfter) this.props.onChoose(scheduleAfter, this.close);
    else this.close();
  };

  render() {
    return (
      <>
        <BottomUpModal ref={this.offers}>
          <ActionOptionItem itemType="header" title="Remind in" />
          <View style={styles.divider} />
          {reminderOptions.map(({id, text, icon}) => (
            <ActionOptionItem
              key={id}
              id={id}
              itemType="titleOnly"
              title={text}
              iconName={icon}
              optionSelected={this.choose}
            />
          ))}
        </BottomUpModal>
        <BottomUpModal ref={this.time}>
          <Text
            translate
            accessibilityRole="header"
            style={[messageBubbleStyles.reminderHeaderStyle, styles.line]}
          >
            You will be reminded at
          </Text>
          <View style={styles.divider} />
          <Text style={[messageBubbleStyles.reminderTimeStyle, styles.line]}>
            {getTimeline(this.state.remindAt, 'remiderTime')}
          </Text>
        </BottomUpModal>
      </>
    );
  }
}

const styles = StyleSheet.create({
  divider: {height: 1, backgroundColor: '#EFF0F1'},
  line: {paddingHorizontal: 16, paddingVertical: 14},
});
