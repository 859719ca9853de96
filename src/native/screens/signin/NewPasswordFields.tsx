import {useRef, type RefObject} from 'react';
import type {TextInput} from 'react-native';
import {useTranslation} from 'react-i18next';
import {FormField} from './FormField';
import type {useProblem} from './useProblem';

interface Props {
  firstInput?: RefObject<TextInput | null>;
  focusFirst?: boolean;
  /** The password, and the same once more. */
  values: [string, string];
  onChange: [(text: string) => void, (text: string) => void];
  problem: ReturnType<typeof useProblem>;
  next?: RefObject<TextInput | null>;
  onSubmit?: () => void;
}

export function NewPasswordFields({
  firstInput,
  focusFirst,
  values,
  onChange,
  problem,
  next,
  onSubmit,
}: Props) {
  const {t} = useTranslation();
  const confirmationInput = useRef<TextInput>(null);
  return (
    <>
      <FormField
        ref={firstInput}
        kind="newPassword"
        placeholder={t('passwordPlaceHolder')}
        value={values[0]}
        onChange={problem.clearing('password', onChange[0])}
        problem={problem.of('password')}
        next={confirmationInput}
        focusFirst={focusFirst}
      />
      <FormField
        ref={confirmationInput}
        kind="newPassword"
        placeholder={t('confirmPassword')}
        value={values[1]}
        onChange={problem.clearing('confirmation', onChange[1])}
        problem={problem.of('confirmation')}
        next={next}
        onSubmit={onSubmit}
      />
    </>
  );
}
