import type {StackNavigationOptions} from '@react-navigation/stack';
import BackButton from '@/components/BackButton';
import {normalize} from '@/lib/normalize';

/** The header of a screen that an answer of the assistant opens. */
export const screenHeader = (title = '', goBack?: () => void): StackNavigationOptions => ({
  title,
  headerTitleAlign: 'left',
  headerTitleStyle: {fontWeight: 'bold', fontSize: normalize(18), color: 'black'},
  headerStyle: {
    backgroundColor: 'white',
    elevation: 0,
    shadowOpacity: 0,
    borderBottomWidth: 0.4,
    borderBottomColor: 'grey',
  },
  headerLeft: () => <BackButton color="black" onPress={goBack} />,
});
