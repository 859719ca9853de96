// The app shows this page in a web view. Both send each other messages.

type Event =
  /** The page is ready. Now the app can call `initializeTableApp`. */
  | 'document_load'
  /** The user has written something that isn't saved yet. */
  | 'changed'
  /** Everything has been saved. */
  | 'save_successfull'
  | 'not_saved'
  /** The payload holds the texts that aren't saved yet. The app stores them, because this page may be closed. */
  | 'unsaved_texts'
  /** The payload says whether "Back" has to close something in this page first, such as a form. */
  | 'can_go_back'
  /** The user has opened or closed a row of a table. */
  | 'table_details'
  /** The user has tapped a link. */
  | 'link'
  | 'comment_added';

const {ReactNativeWebView} = window as {ReactNativeWebView?: {postMessage(text: string): void}};

export function postToApp(event: Event, payload?: object) {
  const text = JSON.stringify({event, payload});
  if (ReactNativeWebView) ReactNativeWebView.postMessage(text);
  // In a browser, the app shows this page in a frame.
  else window.parent.postMessage(text, '*');
}

/** Makes functions global, so that the app can call them by name. */
export const letAppCall = (functions: Record<string, ((argument: never) => void) | undefined>) =>
  Object.assign(window, functions);
