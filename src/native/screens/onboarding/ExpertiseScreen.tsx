import type {StackScreenProps} from '@react-navigation/stack';
import {useTranslation} from 'react-i18next';
import {useDispatch, useSelector} from 'react-redux';
import {ROUTE_NAMES} from '@/lib/routeNames';
import {accountActions} from '@/store/actions/signin';
import type {RootState} from '@/store/rootReducer';
import {AuthScreen} from '../signin/AuthScreen';
import {useRequest} from '../signin/useRequest';
import type {StepParams} from './inviteeStep';
import {OnboardingHeader} from './OnboardingHeader';
import {SelectionGrid} from './SelectionGrid';
import {SignUpFooter} from './SignUpFooter';
import {StepIndicator} from './StepIndicator';
import {StepText} from './StepText';

/** The server expects exactly these names, including the typing error. */
const areas = [
  'Design',
  'Human Resources',
  'Operations',
  'Advertising',
  'Finance',
  'IT & support',
  'Manufacture',
  'Customer Service',
  'Sales',
  'Software develeopement',
  'Others',
].map(name => ({name}));

type Props = StackScreenProps<Record<string, StepParams | undefined>>;

/** Asks for the user's field of work. A tap saves it and opens the next step. */
export function ExpertiseScreen({navigation, route}: Props) {
  const {t} = useTranslation();
  const dispatch = useDispatch();
  const session = useSelector(({auth}: RootState) => auth.loginResponse?.session);
  const {ask} = useRequest();

  const choose = ({name}: {name: string}) =>
    ask(
      callback => dispatch(accountActions.profilePreference({payload: {specs: [name]}, session}, callback)),
      reply => {
        if (!navigation.isFocused()) return; // the user has gone back
        navigation.navigate(ROUTE_NAMES.POST_SIGN_UP_SELECTION_TWO, {
          email: reply?.identity,
          currentIndicator: 1,
          totalIndicator: 4,
        });
      },
    );

  return (
    <AuthScreen header={<OnboardingHeader />} footer={<SignUpFooter email={route.params?.email} />}>
      <StepIndicator position={1} totalIndicator={4} />
      <StepText title={t('whatIsExpertise')} text={t('thisWillHelp')} />
      <SelectionGrid data={areas} onPressGridItem={choose} />
    </AuthScreen>
  );
}
