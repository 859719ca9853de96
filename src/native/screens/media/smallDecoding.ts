/**
 * Returns props for the picture at `uri`. Without them, iOS decodes a photo on the phone in its full size, which
 * takes 50 MB or more. Pictures from the server don't get them: they are small, and iOS would download them again.
 */
export const smallDecoding = (uri?: string) => ({enforceEarlyResizing: !!uri?.startsWith('file:')});
