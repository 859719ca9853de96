import {isWeb} from '@/platform/flags';

/** For the views around buttons that are pressed while somebody writes: a browser takes the cursor out of the text. */
export const keepsCursor: object = isWeb
  ? {onMouseDown: (event: {preventDefault: () => void}) => event.preventDefault()}
  : {};
