import {useEffect, useRef, useState, type ComponentProps} from 'react';
import type * as phone from './SignOnPage';

/**
 * Browsers don't reveal to which URL a frame redirects. The browser build is only used with the local server
 * (`server/`), whose sign-in page posts this URL as a message.
 */
export function SignOnPage({url, redirectTo, onRedirect, loader}: ComponentProps<typeof phone.SignOnPage>) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [isLoaded, setLoaded] = useState(false);

  useEffect(() => {
    const receive = ({source, origin, data}: MessageEvent) => {
      const isOurs = source === frame.current?.contentWindow && origin === new URL(url).origin;
      const address = isOurs && data?.event === 'redirect' && String(data.url);
      if (address && address.startsWith(redirectTo)) onRedirect(address);
    };
    window.addEventListener('message', receive);
    return () => window.removeEventListener('message', receive);
  }, [url, redirectTo, onRedirect]);

  return (
    <>
      {!isLoaded && loader}
      <iframe
        ref={frame}
        src={url}
        title="Company Login"
        onLoad={() => setLoaded(true)}
        style={{flex: isLoaded ? 1 : 0, border: 0}}
      />
    </>
  );
}
