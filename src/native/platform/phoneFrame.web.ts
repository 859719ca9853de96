const PHONE_WIDTH = 430;

/**
 * In a wide window, starts the app inside a frame as wide as a phone, and returns true. The frame is a page
 * of its own, so that sheets, measured widths and gestures work as on a phone's screen.
 */
export function startedInPhoneFrame() {
  if (window !== window.top || window.innerWidth <= PHONE_WIDTH * 1.5) return false;
  const frame = document.createElement('iframe');
  frame.src = window.location.href;
  frame.title = document.title;
  frame.allow = 'microphone; camera; clipboard-read; clipboard-write; fullscreen; geolocation';
  frame.style.cssText = `width:${PHONE_WIDTH}px;height:100vh;border:0;background:white;box-shadow:0 0 32px #20212426`;
  document.body.style.cssText = 'margin:0;display:flex;justify-content:center;background:#F1F3F4';
  document.body.replaceChildren(frame);
  return true;
}
