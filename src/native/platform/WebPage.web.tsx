/** A web page that fills its parent. */
export const WebPage = ({url}: {url: string}) => (
  <iframe src={url || 'about:blank'} title={url} style={{flex: 1, border: 0}} />
);
