export interface Part {
  name: string;
  filename?: string;
  data: Buffer;
}

const BLANK_LINE = Buffer.from('\r\n\r\n');

/**
 * Reads a multipart/form-data body. The usual parsers can't read the app's: its text fields have a semicolon
 * at the end of their header, and some parts are encoded as base64.
 */
export function parseMultipart(body: Buffer, contentType: string): Part[] {
  const boundary = /boundary="?([^";]+)"?/i.exec(contentType)?.[1];
  if (!boundary) return [];
  const mark = Buffer.from(`--${boundary}`);
  const parts: Part[] = [];
  let start = body.indexOf(mark);
  while (start >= 0) {
    const end = body.indexOf(mark, start + mark.length);
    const headerEnd = body.indexOf(BLANK_LINE, start);
    if (end < 0 || headerEnd < 0 || headerEnd > end) break;
    const header = body.toString('utf8', start + mark.length, headerEnd);
    const name = /[;\s]name="([^"]*)"/i.exec(header)?.[1];
    const content = body.subarray(headerEnd + BLANK_LINE.length, end - 2);
    if (name !== undefined) {
      const encoded = /content-transfer-encoding:\s*base64/i.test(header);
      parts.push({
        name,
        filename: /filename="([^"]*)"/i.exec(header)?.[1],
        data: encoded ? Buffer.from(content.toString('latin1'), 'base64') : Buffer.from(content),
      });
    }
    start = end;
  }
  return parts;
}
