import {Image, ImageBackground, StyleSheet, type ImageSourcePropType} from 'react-native';
import {Text} from '@/components/Text';
import {colors} from '@/lib/colors';
import {normalize} from '@/lib/normalize';
import {PrimaryButton} from '../signin/PrimaryButton';

interface Props {
  title: string;
  descpription: string;
  path: ImageSourcePropType;
  buttonName: string;
  onButtonClick?: () => void;
  isBusy?: boolean;
}

/** A greeting with a picture, and one way on. */
export const WelcomeCard = ({title, descpription, path, buttonName, onButtonClick, isBusy}: Props) => (
  <ImageBackground
    source={require('@/assets/login/welcome_background.png')}
    resizeMode="contain"
    style={styles.card}
  >
    <Image source={path} style={styles.picture} accessible={false} />
    <Text style={[styles.text, styles.title]} accessibilityRole="header">
      {title}
    </Text>
    <Text style={styles.text}>{descpription}</Text>
    <PrimaryButton name={buttonName} buttonOnPress={onButtonClick} isBusy={isBusy} />
  </ImageBackground>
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
