import {useState, type ReactNode} from 'react';
import {useTranslation} from 'react-i18next';
import {AuthScreen} from './AuthScreen';
import {emailProblem} from './checks';
import {FormField} from './FormField';
import {PrimaryButton} from './PrimaryButton';
import {useProblem} from './useProblem';

interface Props {
  title: string;
  /** Gets the address as typed. */
  onContinue: (email: string) => void;
  /** The way back to the login. */
  children: ReactNode;
}

/** The screen with which a sign-up begins: it asks for the e-mail address alone. */
export function EmailStep({title, onContinue, children}: Props) {
  const {t} = useTranslation();
  const [email, setEmail] = useState('');
  const problem = useProblem();
  const goOn = () => problem.accept(emailProblem(email)) && onContinue(email);
  return (
    <AuthScreen
      title={title}
      footer={children}
      button={<PrimaryButton name={t('continueButton')} buttonOnPress={goOn} />}
    >
      <FormField
        {...problem.field('email', email, setEmail)}
        kind="email"
        placeholder={t('emailPlaceHolder')}
        onSubmit={goOn}
        focusFirst
      />
    </AuthScreen>
  );
}
