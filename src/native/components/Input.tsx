import type {Ref} from 'react';
import {TextInput, type TextInputProps} from 'react-native';
import {isAndroid, isWeb} from '@/platform/flags';

/**
 * If `autoCorrect` is undefined, the keyboard of iPhones follows the user's setting, but Android's keyboards
 * only suggest words. If it is false, Android's keyboards don't even suggest words.
 */
const CORRECTED: TextInputProps = {autoCorrect: isAndroid || undefined};
const UNCORRECTED: TextInputProps = {autoCorrect: isAndroid ? undefined : false};

const KINDS = {
  /** Anything that contains sentences, such as a message, title or description. */
  text: CORRECTED,
  /** The name or address of a person, group or place. */
  name: UNCORRECTED,
  search: {...UNCORRECTED, autoCapitalize: 'none'},
  email: {
    ...UNCORRECTED,
    autoCapitalize: 'none',
    // In a browser, an e-mail field doesn't report a space at its end. So a space after an address wouldn't
    // add it to the invitations.
    keyboardType: isWeb ? undefined : 'email-address',
  },
  link: {...UNCORRECTED, autoCapitalize: 'none', keyboardType: 'url'},
} satisfies Record<string, TextInputProps>;

export interface InputProps extends TextInputProps {
  /** What the user types. The keyboard corrects words only in a "text", which is the default. */
  kind?: keyof typeof KINDS;
  ref?: Ref<TextInput>;
}

/** React Native's text input, with the right keyboard for what the user types. */
export const Input = ({kind = 'text', ...props}: InputProps) => (
  // eslint-disable-next-line no-restricted-syntax -- all other components use this one
  <TextInput {...KINDS[kind]} {...props} />
);
