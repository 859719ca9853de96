import {useRef, type RefObject} from 'react';
import type {TextInput} from 'react-native';
import {useTranslation} from 'react-i18next';
import {FormField, type FieldState} from './FormField';

interface Props {
  password: FieldState;
  /** The field where the user repeats the password. */
  confirmation: FieldState;
  firstInput?: RefObject<TextInput | null>;
  focusFirst?: boolean;
  next?: RefObject<TextInput | null>;
  onSubmit?: () => void;
}

export function NewPasswordFields({password, confirmation, firstInput, focusFirst, next, onSubmit}: Props) {
  const {t} = useTranslation();
  const confirmationInput = useRef<TextInput>(null);
  return (
    <>
      <FormField
        {...password}
        ref={firstInput}
        kind="newPassword"
        placeholder={t('passwordPlaceHolder')}
        next={confirmationInput}
        focusFirst={focusFirst}
      />
      <FormField
        {...confirmation}
        ref={confirmationInput}
        kind="newPassword"
        placeholder={t('confirmPassword')}
        next={next}
        onSubmit={onSubmit}
      />
    </>
  );
}
