const {createPortal} = require('react-dom');

/** Draws above everything, open modals included. */
export function WindowOverlay({children}: {children: React.ReactNode}) {
  return createPortal(children, document.body);
}
