import {format} from 'date-fns/format';
import {StyleSheet, View} from 'react-native';
import {PersonAvatar} from '@/components/PersonAvatar';
import {Text} from '@/components/Text';
import {useToday} from '@/components/useMinute';
import {colors} from '@/lib/colors';
import {dayLabel} from '@/lib/days';
import {fieldsOf, momentOf, objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {AccordionSection} from './AccordionSection';
import {CheckRow} from './CheckRow';
import {Divider, HiddenCount, InfoRow, SmallPicture, splitButtons, TemplateButton} from './templateParts';
import {renderImage} from './renderImage';
import {Touch, TouchRow} from './Touch';

export interface ItemProps {
  item: Fields;
  isFromViewMore: boolean;
  /** Whether the texts at the end of the title row are dates. */
  hasDates: boolean;
  /** The ticked options of the item. */
  otherOptions: Fields[];
  setSeletedSlot: (option: Fields, isChecked: boolean) => void;
  report: (record: Fields) => void;
  /** Closes the full screen that shows the list. Does nothing in the chat. */
  leave: () => void;
  /** Returns the button with the ticked options in its text. */
  withTicks: (button: Fields) => Fields;
}

/** Returns "04:05 pm - Yesterday", "Friday", or the full date and time if the day is a week or more away. */
export function dateToFromNowDaily(value: unknown): string {
  const moment = momentOf(value || undefined);
  if (moment === undefined) return textOf(value) ?? '';
  return dayLabel(moment, {
    far: day => format(day, 'EEE, MMM d, yyyy hh:mm aaa'),
    near: label => `${format(moment, 'hh:mm aaa')} - ${label}`,
  });
}

function HeaderOption({option, hasDates}: {option: Fields; hasDates: boolean}) {
  useToday(); // "04:05 pm - Today" becomes "04:05 pm - Yesterday" at midnight
  const {type, icon, iconShape, iconSize, value, styles: look} = option;
  if (!type) return null;
  if (type === 'icon' && icon !== '') {
    const picture = renderImage({image: icon, iconShape, iconSize, width: 10, height: 10});
    return picture && <View style={styles.mark}>{picture}</View>;
  }
  if (type !== 'text') return <Text style={styles.markText}>Empty</Text>;
  const text = hasDates ? dateToFromNowDaily(value) : textOf(value);
  return text ? (
    <Text style={[styles.markText, {color: textOf(fieldsOf(look).color) ?? '#A3A9AD'}]}>{text}</Text>
  ) : null;
}

const HeaderOptions = ({item, hasDates}: Pick<ItemProps, 'item' | 'hasDates'>) => (
  <View style={styles.marks}>
    {objectsOf<Fields>(item.headerOptions)?.map((option, index) => (
      <HeaderOption key={index} option={option} hasDates={hasDates} />
    ))}
  </View>
);

function Sender({sender}: {sender: Fields}) {
  const {id, fN, icon} = sender;
  const color = textOf(sender.color);
  const initials = textOf(sender.senderInitials);
  if (!id && initials && color) {
    return (
      <View style={[styles.initials, {backgroundColor: color}]}>
        <Text style={styles.initialsText}>{initials}</Text>
      </View>
    );
  }
  return (
    <PersonAvatar
      size={32}
      borderRadius={32}
      style={styles.avatar}
      textStyle={styles.letter}
      name={textOf(fN)}
      color={color}
      profileIcon={textOf(icon)}
      userId={textOf(id)}
    />
  );
}

function Buttons({item, isFromViewMore, report, withTicks}: ItemProps) {
  const {shown, hidden} = splitButtons(item, isFromViewMore);
  if (!shown.length && !hidden.length) return null;
  return (
    <View style={styles.buttons}>
      {shown.map((button, index) => (
        <TemplateButton key={index} button={button} onPress={() => report(withTicks(button))} />
      ))}
      {hidden.length > 0 && (
        <HiddenCount
          count={hidden.length}
          onPress={() => report({buttons: hidden.map(withTicks), action_type: 'show_buttons'})}
        />
      )}
    </View>
  );
}

/** A line of text in the default layout, with the item's picture before or after it. */
function TextRow({row, item}: {row: Fields; item: Fields}) {
  const {iconShape, iconSize} = row;
  const picture = renderImage({image: item.icon, iconShape, iconSize, width: 10, height: 15});
  const isLeft = row.iconAlignment === 'left';
  return (
    <View style={styles.textRow}>
      {isLeft && picture}
      <Text numberOfLines={1} style={styles.grey}>
        {textOf(row.title)}
      </Text>
      {!isLeft && picture}
    </View>
  );
}

export function DefaultListItem(props: ItemProps) {
  const {item, hasDates, otherOptions, setSeletedSlot, report} = props;
  const title = textOf(item.title);
  const description = textOf(item.description)?.replace(/[\r\n]+/g, '');
  return (
    <View style={styles.item}>
      <Touch onPress={item.type === 'url' ? () => report({...item}) : undefined}>
        <View style={styles.titleRow}>
          {renderImage({image: item.icon, iconShape: item.iconShape, iconSize: 'small'})}
          {!!item.sender && <Sender sender={fieldsOf(item.sender)} />}
          <View style={styles.fill}>
            {!!title?.trim() && (
              <Text numberOfLines={1} style={styles.title}>
                {title}
              </Text>
            )}
            {!!description && (
              <Text numberOfLines={1} style={styles.grey}>
                {description}
              </Text>
            )}
          </View>
          <HeaderOptions item={item} hasDates={hasDates} />
        </View>
        {objectsOf<Fields>(item.textInformation)?.map((row, index) => (
          <TextRow key={index} row={row} item={item} />
        ))}
      </Touch>
      {objectsOf<Fields>(item.optionsData)?.map((option, index) => {
        if (!textOf(option.label)) return null;
        const isChecked = otherOptions.some(({title: ticked}) => ticked === option.title);
        return option.type === 'checkbox' ? (
          <CheckRow
            key={index}
            text={textOf(option.label)}
            isChecked={isChecked}
            onToggle={() => setSeletedSlot(option, !isChecked)}
          />
        ) : (
          <Text key={index} style={styles.label}>
            {textOf(option.label)}
          </Text>
        );
      })}
      <Buttons {...props} />
    </View>
  );
}

const isStrikeLine = ({userAcceptanceStatus}: Fields) => userAcceptanceStatus === 'no';
const getStatusColor = ({userAcceptanceStatus}: Fields) =>
  userAcceptanceStatus === 'yes' ? colors.blue : 'white';

function NormalTitle({item, hasDates, isSection}: ItemProps & {isSection: boolean}) {
  const title = textOf(item.title);
  const description = textOf(item.description);
  if (!title) return null;
  const barColor = textOf(fieldsOf(item.borderStyles).background) ?? 'white';
  return (
    <View style={[styles.titleRow, isSection && styles.sectionTitle]}>
      {isSection && !!item.borderAvailable && <View style={[styles.bar, {backgroundColor: barColor}]} />}
      {renderImage({image: item.icon, iconShape: item.iconShape, iconSize: item.iconSize})}
      <View style={styles.fill}>
        <Text
          numberOfLines={1}
          style={[
            styles.title,
            {fontSize: normalize(item.icon ? 16 : 14)},
            isStrikeLine(item) && styles.struck,
          ]}
        >
          {title}
        </Text>
        {!!description?.trim() && <Text style={styles.grey}>{description}</Text>}
      </View>
      <HeaderOptions item={item} hasDates={hasDates} />
    </View>
  );
}

const Info = (props: ItemProps) => (
  <View>
    {objectsOf<Fields>(props.item.textInformation)?.map((row, index) => (
      <InfoRow key={index} row={row} onPick={props.report} label={textOf(row.title)} style={styles.infoRow}>
        {!!row.icon && <SmallPicture address={row.icon} />}
      </InfoRow>
    ))}
    <Buttons {...props} />
  </View>
);

export function NormalListItem(props: ItemProps) {
  const {item, isFromViewMore, report, leave} = props;
  if (item.isAccordian) {
    return (
      <View style={styles.section}>
        <AccordionSection
          titleView={<NormalTitle {...props} isSection />}
          subView={<Info {...props} />}
          type={item.type}
          itemPress={() => report({...item})}
        />
      </View>
    );
  }
  const press = item.type ? () => report({...item}) : isFromViewMore ? leave : undefined;
  return (
    <View>
      <View style={[styles.item, styles.normal]}>
        {!!item.borderAvailable && <View style={[styles.bar, {backgroundColor: getStatusColor(item)}]} />}
        <TouchRow onPress={press} style={styles.fill} head={<NormalTitle {...props} isSection={false} />}>
          <Info {...props} />
        </TouchRow>
      </View>
      <Divider />
    </View>
  );
}

const styles = StyleSheet.create({
  item: {paddingHorizontal: 12, paddingVertical: 8},
  normal: {flexDirection: 'row', alignItems: 'center', gap: 8},
  section: {paddingLeft: 12},
  sectionTitle: {paddingRight: 45},
  fill: {flex: 1, gap: 2},
  titleRow: {flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 36},
  title: {fontSize: normalize(14), fontWeight: 'bold', color: colors.color_202124},
  struck: {textDecorationLine: 'line-through'},
  grey: {flexShrink: 1, fontSize: normalize(13), color: colors.zolvaGray},
  marks: {flexDirection: 'row', alignItems: 'center', gap: 6, maxWidth: '40%'},
  mark: {marginRight: 10},
  markText: {flexShrink: 1, textAlign: 'right', fontSize: normalize(12)},
  initials: {width: 28, height: 28, borderRadius: 14, alignItems: 'center', justifyContent: 'center'},
  initialsText: {color: 'white', fontSize: normalize(12)},
  avatar: {overflow: 'hidden'},
  letter: {fontSize: normalize(18)},
  textRow: {flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 2},
  infoRow: {alignSelf: 'flex-start'},
  label: {paddingVertical: 6, fontSize: normalize(14), color: 'black'},
  buttons: {flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingVertical: 6},
  bar: {
    width: 6,
    alignSelf: 'stretch',
    marginVertical: 4,
    borderRadius: 10,
    borderWidth: 0.5,
    borderColor: colors.blue,
  },
});
