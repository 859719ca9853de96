import {StyleSheet, View} from 'react-native';
import {HtmlText} from '@/components/message/HtmlText';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {objectsOf, textOf, type Fields} from '@/lib/fromOthers';
import {normalize} from '@/lib/normalize';
import {frames, HiddenCount, InfoRow, SmallPicture, splitButtons, TemplateButton} from './templateParts';
import {FramedPicture} from './renderImage';
import {LIST_TEMPLATE_TYPES} from './templateConstants';
import type {GenericProps} from './templateProps';

interface Props {
  card: Fields;
  /** The user's answer to the meeting on the card. "yes" colours the bar beside the card. */
  userMeetingStatus?: string;
  report: (action: Fields) => void;
}

function DefaultCard({card, userMeetingStatus, report}: Props) {
  const {shown, hidden} = splitButtons(card);
  const title = textOf(card.title);
  return (
    <View style={[frames.thick, styles.card]}>
      {!!userMeetingStatus && <View style={[styles.bar, userMeetingStatus === 'yes' && styles.accepted]} />}
      <View style={styles.column}>
        {!!title && <Text style={styles.title}>{title}</Text>}
        {objectsOf<Fields>(card.textInformation)?.map((row, index) => (
          <InfoRow key={index} row={row} onPick={report}>
            <SmallPicture address={row.icon} />
            <View style={styles.info}>
              <HtmlText isInert style={row.type === 'web_url' ? looks.link : looks.plain}>
                {textOf(row.title)}
              </HtmlText>
            </View>
          </InfoRow>
        ))}
        <View style={styles.buttons}>
          {shown.map(({type, payload, url, ...look}, index) => (
            <TemplateButton
              key={index}
              button={look}
              icon={<FramedPicture address={textOf(look.icon) ?? ''} width={14} height={14} />}
              style={styles.button}
              onPress={() => type && report({type, payload, url})}
            />
          ))}
          {hidden.length > 0 && (
            <HiddenCount
              count={hidden.length}
              onPress={() => report({buttons: hidden, action_type: 'show_buttons'})}
            />
          )}
        </View>
      </View>
    </View>
  );
}

/** Cards with information and buttons. They react to taps in older answers, too. */
export function DefaultCardTemplateView({payload, template_type = '', onListItemClick}: GenericProps) {
  if (!payload) return <Text>---- CardView Template payload empty ----</Text>;
  return objectsOf<Fields>(payload.elements)?.map((card, index) => (
    <View key={index} style={styles.place}>
      {card.view === LIST_TEMPLATE_TYPES.DEFAULT ? (
        <DefaultCard
          card={card}
          userMeetingStatus={textOf(payload.userMeetingStatus)}
          report={action => onListItemClick?.(template_type, action)}
        />
      ) : (
        <Text>{`-- CardTemplate type:${textOf(card.view) ?? ''} pending--`}</Text>
      )}
    </View>
  ));
}

const plain = {fontSize: 14, fontWeight: 'normal', textAlign: 'justify', color: colors.zolvaGray} as const;
const looks = {plain, link: {...plain, color: colors.blue}};

const styles = StyleSheet.create({
  place: {marginBottom: 10},
  card: {flexDirection: 'row', alignItems: 'center', padding: 10, gap: 10},
  bar: {
    width: 5,
    alignSelf: 'stretch',
    borderRadius: 10,
    borderWidth: 0.5,
    borderColor: colors.blue,
    backgroundColor: 'white',
  },
  accepted: {backgroundColor: colors.blue},
  column: {flex: 1},
  title: {marginBottom: 4, fontSize: normalize(14), fontWeight: 'bold', color: colors.color_202124},
  info: {flex: 1},
  buttons: {flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 4},
  button: {borderRadius: 3},
});
