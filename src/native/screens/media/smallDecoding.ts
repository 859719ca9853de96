/**
 * Returns props for the picture at `uri`. Without them, iOS decodes a photo on the phone in its full size, which
 * takes 50 MB or more. Pictures from the server don't need these props, because they are small. With the props, iOS
 * would download them again.
 */
export const smallDecoding = (uri?: string) => ({enforceEarlyResizing: !!uri?.startsWith('file:')});
