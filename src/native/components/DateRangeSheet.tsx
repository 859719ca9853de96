import {format} from 'date-fns/format';
import {Component, createRef} from 'react';
import {Pressable, ScrollView, StyleSheet, View} from 'react-native';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {isAndroid} from '@/platform/flags';
import {BottomUpModalShare} from './BottomUpModalShare';
import {readDay, type CalendarState} from './dateRange';
import {Icon} from './Icon';
import {MonthCalendar} from './MonthCalendar';
import {Text} from './Text';
import {Buttons} from './ZolvaButton';

interface Props {
  setDateRange?: (start: Date, end: Date | null) => void;
  setDateTime?: (day: Date | null) => void;
  isAllDay?: boolean;
  setMinimumDate?: boolean;
}

type Day = string | number | Date | null;

interface Options {
  title?: string;
  buttonTitle?: string;
  isDateRange?: boolean;
  /** The earliest and the latest day that the user can choose. Ignored if the user chooses a single day. */
  startDate?: Day;
  endDate?: Day;
  fromUniversalSearch?: boolean;
}

interface State extends Omit<CalendarState, 'displayedDate'> {
  /** A date in the month that the user has chosen to see. Undefined while the calendar shows the current month. */
  displayedDate?: Date;
  title: string;
  buttonTitle: string;
  isDateRange: boolean;
  fromUniversalSearch: boolean;
  minDate: Date | null;
  maxDate: Date | null;
}

const RESET_AFTER_MS = 500;

const styles = StyleSheet.create({
  box: {flex: 1, paddingHorizontal: 16},
  heading: {flexDirection: 'row', alignItems: 'center', paddingTop: 8},
  title: {flex: 1, fontSize: normalize(16), fontWeight: '600', color: colors.color_202124},
  searchTitle: {fontSize: normalize(18)},
  close: {width: 44, height: 44, alignItems: 'center', justifyContent: 'center', marginRight: -12},
  pressed: {opacity: 0.5},
  band: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 16,
    minHeight: 52,
    marginTop: 4,
    paddingVertical: 6,
    backgroundColor: colors.blueLight,
    borderRadius: 8,
  },
  day: {alignItems: 'center'},
  year: {fontSize: normalize(12), color: colors.zolvaGray},
  date: {fontSize: normalize(16), fontWeight: '600', color: colors.color_202124},
  calendar: {flex: 1, marginVertical: 4},
});

function DayBlock({day}: {day: Date}) {
  return (
    <View style={styles.day}>
      <Text style={styles.year}>{format(day, 'yyyy')}</Text>
      <Text style={styles.date}>{format(day, 'E, MMM dd')}</Text>
    </View>
  );
}

/** A sheet in which the user chooses one day or a range of days. Only its own buttons close it. */
export class DateRangeSheet extends Component<Props, State> {
  state: State = {
    title: '',
    buttonTitle: '',
    isDateRange: false,
    fromUniversalSearch: false,
    date: new Date(),
    startDate: null,
    endDate: null,
    minDate: null,
    maxDate: null,
  };
  private sheet = createRef<BottomUpModalShare>();
  private pendingReset?: ReturnType<typeof setTimeout>;

  componentWillUnmount() {
    clearTimeout(this.pendingReset);
  }

  openModal = ({
    title = '',
    buttonTitle = '',
    isDateRange = false,
    startDate,
    endDate,
    fromUniversalSearch = false,
  }: Options) => {
    if (this.pendingReset) this.resetAll(); // otherwise the pending reset would clear the new values
    this.setState({
      title,
      buttonTitle,
      isDateRange,
      fromUniversalSearch,
      date: new Date(),
      minDate: readDay(startDate),
      maxDate: readDay(endDate),
    });
    this.sheet.current?.openBottomDrawer();
  };

  setDates = (change: Partial<CalendarState>) => this.setState(change as State);

  resetAll = () => {
    clearTimeout(this.pendingReset);
    this.pendingReset = undefined;
    this.setState({
      date: null,
      startDate: null,
      endDate: null,
      minDate: null,
      maxDate: null,
      title: '',
      buttonTitle: '',
      isDateRange: false,
      displayedDate: undefined,
    });
  };

  private close = () => this.sheet.current?.closeBottomDrawer();

  private canConfirm() {
    const {startDate, endDate, isDateRange, fromUniversalSearch} = this.state;
    return fromUniversalSearch ? !!startDate : !isDateRange || !!endDate;
  }
  private confirm = () => {
    const {date, startDate, endDate, isDateRange, fromUniversalSearch} = this.state;
    if (isDateRange || fromUniversalSearch) {
      this.props.setDateRange?.(startDate!, endDate);
    } else {
      this.props.setDateTime?.(date);
    }
    this.close();
    clearTimeout(this.pendingReset);
    // Clears the content only after the closing animation, because the sheet is visible until then.
    this.pendingReset = setTimeout(this.resetAll, RESET_AFTER_MS);
  };

  private renderLayout(isRange: boolean, titleStyle: object | undefined, band: React.ReactNode) {
    const {title, buttonTitle, date, startDate, endDate, displayedDate, minDate, maxDate} = this.state;
    return (
      <View style={styles.box}>
        <View style={styles.heading}>
          <Text accessibilityRole="header" numberOfLines={3} style={[styles.title, titleStyle]}>
            {title}
          </Text>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Close"
            onPress={this.close}
            style={({pressed}) => [styles.close, pressed && styles.pressed]}
          >
            <Icon name="close" size={normalize(20)} />
          </Pressable>
        </View>
        <View style={styles.band}>{band}</View>
        <ScrollView style={styles.calendar}>
          <MonthCalendar
            isRange={isRange}
            date={isRange ? null : date}
            startDate={isRange ? startDate : null}
            endDate={isRange ? endDate : null}
            displayedDate={displayedDate ?? new Date()}
            minDate={isRange ? minDate : null}
            maxDate={isRange ? maxDate : null}
            onChange={this.setDates}
          />
        </ScrollView>
        <Buttons.Primary text={buttonTitle} onPress={this.confirm} disabled={!this.canConfirm()} />
      </View>
    );
  }

  /** Despite its name, renders the layout for questions of the assistant. */
  setDateTime = () => {
    const {isDateRange, date, startDate, endDate} = this.state;
    if (!isDateRange) return this.renderLayout(false, undefined, date && <DayBlock day={date} />);
    const end = startDate ? endDate : new Date();
    return this.renderLayout(
      true,
      undefined,
      <>
        <DayBlock day={startDate ?? new Date()} />
        <Text>-</Text>
        {end ? <DayBlock day={end} /> : <Text style={styles.date}>Select date</Text>}
      </>,
    );
  };

  /** The layout for the search filter. There, the user can also choose a single day, without an end date. */
  renderDateRangePicker = () => {
    const {startDate, endDate} = this.state;
    return this.renderLayout(
      true,
      styles.searchTitle,
      <>
        <DayBlock day={startDate ?? new Date()} />
        {endDate && <Text>-</Text>}
        {endDate && <DayBlock day={endDate} />}
      </>,
    );
  };

  render() {
    return (
      <BottomUpModalShare
        ref={this.sheet}
        height={isAndroid ? 480 : 550}
        hideOnPressOutside={false}
        hideable={false}
        hideOnBackButtonPressed={false}
      >
        {this.state.fromUniversalSearch ? this.renderDateRangePicker() : this.setDateTime()}
      </BottomUpModalShare>
    );
  }
}
