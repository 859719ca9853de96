import {useEffect, useRef} from 'react';
import {StyleSheet, View} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {DefaultListItem, NormalListItem, type ItemProps} from './AdvancedListItems';
import {shownItems} from './AdvancedMultiListTemplateView';
import {Divider, frames, LinkStrip, MoreLink, titleOf} from './templateParts';
import {screenHeader} from './screenHeader';
import {LIST_TEMPLATE_TYPES, TemplateType} from './templateConstants';
import type {GenericProps} from './templateProps';
import {LiveArea} from './Touch';
import {useLatest} from './useLatest';

interface Props extends GenericProps {
  /** The `navigation` and `route` props of the screen that shows this template. */
  navigation?: {setOptions: (options: object) => void};
  route?: {params?: {headerTitle?: string; callGoBack?: () => void}};
}

/** Returns the button with the values of the ticked options in its text: "Send: a,b,". */
function withOptions(button: Fields, options: Fields[]): Fields {
  if (!options.length) return {...button};
  const text = `${titleOf(button)}: ${options.map(({value}) => `${textOf(value) ?? ''},`).join('')}`;
  return {...button, title: text, payload: text};
}

/** A list of detailed items, such as e-mails or meetings, in one of two layouts. */
export function AdvancedListTemplateView({
  payload,
  template_type = '',
  isFromViewMore = false,
  isLastMsz,
  onListItemClick,
  onViewMoreClick,
  navigation,
  route,
}: Props) {
  /** The ticked options of each item, by the index of the item. */
  const ticked = useLatest<Record<number, Fields[]>>(() => ({}));
  const params = useRef(route?.params).current;
  useEffect(() => {
    if (isFromViewMore) navigation?.setOptions(screenHeader(params?.headerTitle, params?.callGoBack));
  }, [isFromViewMore, navigation, params]);

  if (!payload) return <Text>---- listViewTemplate payload empty ----</Text>;

  const leave = () => {
    if (isFromViewMore) route?.params?.callGoBack?.();
  };
  const report = (record: Fields) => {
    if (!onListItemClick) return;
    leave(); // before the callback, because that may open a screen, which `leave` would close
    onListItemClick(template_type, record);
  };
  const optionsOf = (place: number) => ticked.current[place] ?? [];
  const tick = (place: number, option: Fields, isChecked: boolean) => {
    const others = optionsOf(place).filter(({title}) => title !== option.title);
    ticked.set({...ticked.current, [place]: isChecked ? [...others, {...option, isChecked}] : others});
  };

  const isNormal = payload.listViewType === LIST_TEMPLATE_TYPES.NORMAL;
  const titles = (isNormal ? [payload.title] : [payload.title, payload.previewModalTitle])
    .map(textOf)
    .filter(title => title?.trim());
  const linkText = textOf(payload.seeMoreTitle);
  const items = shownItems(payload, isFromViewMore).map((item, place): ItemProps => ({
    item,
    isFromViewMore,
    hasDates: payload.localTemplateName === 'email-lookup',
    otherOptions: optionsOf(place),
    setSeletedSlot: (option, isChecked) => tick(place, option, isChecked),
    report,
    leave,
    withTicks: button => withOptions(button, optionsOf(place)),
  }));
  return (
    <LiveArea isFromViewMore={isFromViewMore} isLastMsz={isLastMsz}>
      <View style={frames.thin}>
        {!isFromViewMore &&
          titles.map((title, index) => (
            <Text key={index} style={[styles.title, index > 0 && styles.secondTitle]}>
              {title}
            </Text>
          ))}
        {items.map((props, index) =>
          isNormal ? (
            <NormalListItem key={index} {...props} />
          ) : (
            <View key={index}>
              {index > 0 && <Divider />}
              <DefaultListItem {...props} />
            </View>
          ),
        )}
        {!isFromViewMore &&
          !!payload.seeMore &&
          (isNormal ? (
            <MoreLink
              text={linkText || 'See more'}
              onPress={() => onViewMoreClick?.(TemplateType.ADVANCED_LIST, payload)}
            />
          ) : (
            !!linkText && (
              <LinkStrip
                text={linkText}
                onPress={() => onViewMoreClick?.(TemplateType.ADVANCED_MULTI_LIST, payload)}
              />
            )
          ))}
      </View>
    </LiveArea>
  );
}

const styles = StyleSheet.create({
  title: {
    paddingHorizontal: 12,
    paddingTop: 10,
    fontSize: normalize(16),
    fontWeight: 'bold',
    color: colors.color_202124,
  },
  secondTitle: {paddingTop: 2, fontSize: normalize(14), fontWeight: '500', color: colors.zolvaGray},
});
