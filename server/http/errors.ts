/** An error response in the format that the app reads: `{errors: [{code, msg}]}`. */
export class HttpError extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly code: number | string = status,
  ) {
    super(message);
  }

  get body() {
    return {errors: [{code: this.code, msg: this.message}]};
  }
}

export const badRequest = (message: string) => new HttpError(400, message);
export const forbidden = (message = "You don't have access to this object.") => new HttpError(403, message);
export const notFound = (what = 'This') => new HttpError(404, `${what} was not found.`);
