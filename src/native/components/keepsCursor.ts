import {isWeb} from '@/platform/flags';

/**
 * Props for a button next to a text field. Without them, a click on the button would take the focus from the
 * field in a browser.
 */
export const keepsCursor: object = isWeb
  ? {onMouseDown: (event: {preventDefault: () => void}) => event.preventDefault()}
  : {};
