import {useState, type ReactNode} from 'react';
import {useTranslation} from 'react-i18next';
import {AuthScreen} from './AuthScreen';
import {emailProblem} from './formRules';
import {FormField} from './FormField';
import {PrimaryButton} from './PrimaryButton';
import {useFormError} from './useFormError';

interface Props {
  title: string;
  /** Called with the e-mail address as it was typed. */
  onContinue: (email: string) => void;
  /** A link back to the sign-in screen. */
  children: ReactNode;
}

/** The first step of a sign-up. It asks only for the e-mail address. */
export function EmailStep({title, onContinue, children}: Props) {
  const {t} = useTranslation();
  const [email, setEmail] = useState('');
  const problem = useFormError();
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
