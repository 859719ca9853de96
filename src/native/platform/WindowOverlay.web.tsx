const {createPortal} = require('react-dom');

/** Shows its children above everything else, also above open modals. */
export function WindowOverlay({children}: {children: React.ReactNode}) {
  return createPortal(children, document.body);
}
