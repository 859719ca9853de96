/** The browser build has no cookies, because browsers don't send any to another origin. */
export const clearCookies = () => {};
