import type {AlertButton, AlertOptions} from 'react-native';
import {fontFamily} from './fonts';

/** Shows a modal dialog of the browser, which keeps the focus and reacts to the Escape key. */
export function showAlert(
  title: string,
  message = '',
  buttons: AlertButton[] = [{text: 'OK'}],
  {cancelable = false, onDismiss}: AlertOptions = {},
) {
  const dialog = document.createElement('dialog');
  dialog.setAttribute('role', 'alertdialog');
  dialog.setAttribute('aria-label', [title, message].filter(Boolean).join('. '));
  dialog.style.cssText = `width:270px;padding:20px 20px 8px;border:0;border-radius:14px;font:15px/1.4 ${fontFamily};
    color:#202124;box-shadow:0 8px 32px #0004`;

  for (const [text, weight] of [
    [title, 600],
    [message, 400],
  ] as const) {
    if (!text) continue;
    const line = dialog.appendChild(document.createElement('p'));
    line.textContent = text;
    line.style.cssText = `margin:0 0 8px;font-weight:${weight};white-space:pre-line`;
  }

  const close = (button?: AlertButton) => {
    dialog.remove();
    if (button) button.onPress?.();
    else onDismiss?.();
  };
  const row = dialog.appendChild(document.createElement('div'));
  row.style.cssText = 'display:flex;flex-wrap:wrap;justify-content:flex-end;gap:4px';
  for (const button of buttons) {
    const element = row.appendChild(document.createElement('button'));
    element.textContent = button.text ?? 'OK';
    element.style.cssText = `min-height:44px;padding:0 12px;border:0;background:none;cursor:pointer;
      font:600 15px ${fontFamily};color:${button.style === 'destructive' ? '#DD3646' : '#0D6EFD'}`;
    element.onclick = () => close(button);
  }
  dialog.oncancel = event => {
    event.preventDefault();
    const cancel = buttons.find(({style}) => style === 'cancel');
    if (cancel || cancelable) close(cancel);
  };
  dialog.onclick = ({clientX, clientY}) => {
    const {left, right, top, bottom} = dialog.getBoundingClientRect();
    const isOutside = clientX < left || clientX > right || clientY < top || clientY > bottom;
    if (cancelable && isOutside) close();
  };

  document.body.append(dialog);
  dialog.showModal();
}
