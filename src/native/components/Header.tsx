import {View} from 'react-native';
import BackButton from './BackButton';
import {Text} from './Text';

export const Header = ({navigation, title, goBack}: any) => (
  <View style={{flexDirection: 'row', alignItems: 'center'}}>
    {goBack && <BackButton onPress={() => navigation.goBack()} />}
    <Text>{title}</Text>
  </View>
);
