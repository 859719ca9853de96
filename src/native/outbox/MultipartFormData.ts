export interface DataPart {
  /** Base64 text. */
  data: string;
  fileName?: string;
}
type Value = string | number | boolean | DataPart;

const quotable = (fileName: string) =>
  fileName.replace(/["\r\n]/g, mark => ({'"': '%22', '\r': '%0D', '\n': '%0A'})[mark]!);

/**
 * The body of an upload request. The server expects files as base64 text, which the platform's `FormData`
 * can't send.
 */
export class MultipartFormData {
  readonly boundary = `--------MultipartData${Math.random()}`;
  private readonly fields: [string, Value][] = [];

  append(name: string, value: Value): this {
    this.fields.push([name, value]);
    return this;
  }

  get contentType() {
    return `multipart/form-data; boundary=${this.boundary}`;
  }

  toString(): string {
    const lines: string[] = [];
    for (const [name, value] of this.fields) {
      const disposition = `Content-Disposition: form-data; name="${name}"`;
      lines.push(`--${this.boundary}`);
      if (typeof value === 'object') {
        const fileName = value.fileName ? `; filename="${quotable(value.fileName)}"` : '';
        lines.push(`${disposition}${fileName}`, 'Content-Transfer-Encoding: base64', '', value.data);
      } else {
        lines.push(`${disposition};`, '', String(value));
      }
    }
    return [...lines, `--${this.boundary}--`].join('\r\n');
  }
}
