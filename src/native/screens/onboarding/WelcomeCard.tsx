import {Image, StyleSheet, View, type ImageSourcePropType} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {authScreenStyles} from '../signin/AuthScreen';
import {PrimaryButton} from '../signin/PrimaryButton';
import {WelcomeBackground} from './WelcomeBackground';

interface Props {
  title: string;
  descpription: string;
  path: ImageSourcePropType;
  buttonName: string;
  onButtonClick?: () => void;
  isBusy?: boolean;
}

export const WelcomeCard = ({title, descpription, path, buttonName, onButtonClick, isBusy}: Props) => (
  <WelcomeBackground>
    <View style={[authScreenStyles.globalInnerRootStyle, styles.card]}>
      <Image source={path} style={styles.picture} accessible={false} />
      <Text style={[styles.text, styles.title]} accessibilityRole="header">
        {title}
      </Text>
      <Text style={styles.text}>{descpription}</Text>
      <PrimaryButton name={buttonName} buttonOnPress={onButtonClick} isBusy={isBusy} />
    </View>
  </WelcomeBackground>
);

const styles = StyleSheet.create({
  card: {flex: 1, justifyContent: 'center'},
  picture: {alignSelf: 'center', maxWidth: '100%', marginBottom: 32, resizeMode: 'contain'},
  text: {
    textAlign: 'center',
    fontSize: normalize(18),
    lineHeight: normalize(26),
    color: colors.color_202124,
  },
  title: {fontWeight: '600'},
});
