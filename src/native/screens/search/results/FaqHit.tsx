import {StyleSheet, View} from 'react-native';
import {SvgIcon} from '@/components/SvgIcon';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {navigate} from '@/lib/navigationService';
import {normalize} from '@/lib/normalize';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {MarkedText} from '../MarkedText';
import {Label, RowBox} from './hitParts';
import type {RowProps} from './resultTab';

export const FaqHit = ({hit}: RowProps) =>
  hit.type === 'board' ? (
    <RowBox>
      <Label>FAQ Collection</Label>
      <View style={styles.line}>
        <SvgIcon name="FAQCollection" />
        <View style={styles.fill}>
          <MarkedText isBold>{hit.title}</MarkedText>
        </View>
      </View>
    </RowBox>
  ) : (
    <RowBox onPress={() => navigate(ROUTE_NAMES.FAQ_FULL_VIEW_SCREEN, {item: hit})}>
      <View style={styles.line}>
        <SvgIcon name="FAQ_black" />
        <Label>FAQ Collection</Label>
      </View>
      <Text style={styles.question}>{hit.faq_question}</Text>
      <Text numberOfLines={2} style={styles.answer}>
        {hit.faq_answer_str}
      </Text>
    </RowBox>
  );

const styles = StyleSheet.create({
  line: {flexDirection: 'row', alignItems: 'center', gap: 8},
  fill: {flex: 1},
  question: {fontSize: normalize(16), fontWeight: '600', color: colors.color_202124},
  answer: {fontSize: normalize(15), color: colors.zolvaGray},
});
