/** Does nothing, because browsers send no cookies to a server with another origin. */
export const clearCookies = () => {};
