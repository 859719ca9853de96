import {StyleSheet, View} from 'react-native';
import {Icon} from '@/components/Icon';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {RoundPicture} from './RoundPicture';
import {TextLink} from './TextLink';

interface Props {
  text: string;
  hint: string;
  /** The label of the link that sends the e-mail again. */
  resend: string;
  onResend: () => void;
}

/** Tells the user that an e-mail was sent. */
export const MailNotice = ({text, hint, resend, onResend}: Props) => (
  <View style={styles.middle}>
    <RoundPicture>
      <Icon name="email" size={44} color={colors.blue} />
    </RoundPicture>
    <Text style={styles.text}>{text}</Text>
    <Text style={styles.hint}>{hint}</Text>
    <TextLink text={resend} onPress={onResend} />
  </View>
);

const styles = StyleSheet.create({
  middle: {flexGrow: 1, alignItems: 'center', justifyContent: 'center'},
  text: {
    alignSelf: 'stretch', // lets a long e-mail address wrap
    marginTop: 24,
    fontSize: normalize(16),
    lineHeight: normalize(24),
    color: colors.color_202124,
    textAlign: 'center',
  },
  hint: {
    marginVertical: 12,
    fontSize: normalize(14),
    lineHeight: normalize(21),
    color: colors.zolvaGray,
    textAlign: 'center',
  },
});
