import {useEffect, useImperativeHandle, useRef, useState, type ComponentProps} from 'react';
import type * as phone from './BoardPage';
import {originOf} from './links';

export type {BoardPageRef} from './BoardPage';

/** What a web page may do in the frame. It may not replace the whole app by another page. */
const SANDBOX = 'allow-scripts allow-same-origin allow-forms allow-popups';

/**
 * Shows the page in a frame. The app can't call functions of a page from another origin, so it posts a
 * message to it instead.
 */
export function BoardPage({ref, source, onMessage, loader}: ComponentProps<typeof phone.BoardPage>) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [isLoaded, setLoaded] = useState(false);
  const ownPage = 'html' in source ? source.baseUrl : undefined;

  useImperativeHandle(
    ref,
    () => ({
      call(name, argument, origin) {
        const page = frame.current?.contentWindow as (Window & Record<string, any>) | null | undefined;
        if (ownPage) page?.[name]?.(argument);
        else page?.postMessage({call: name, argument}, origin);
      },
      goBack() {},
    }),
    [ownPage],
  );
  useEffect(() => {
    const receive = ({source: sender, origin, data}: MessageEvent) => {
      if (sender === frame.current?.contentWindow) onMessage(String(data), originOf(ownPage ?? origin));
    };
    window.addEventListener('message', receive);
    return () => window.removeEventListener('message', receive);
  }, [ownPage, onMessage]);

  return (
    <>
      {!isLoaded && loader}
      <iframe
        ref={frame}
        {...('html' in source ? {srcDoc: source.html} : {src: source.uri, sandbox: SANDBOX})}
        title="Board"
        onLoad={() => setLoaded(true)}
        style={{flex: isLoaded || !loader ? 1 : 0, border: 0}}
      />
    </>
  );
}
