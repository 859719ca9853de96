/** An item that another app has shared with this app. Missing fields are null. */
export interface SharedItem {
  filePath: string | null;
  text: string | null;
  weblink: string | null;
  mimeType: string | null;
  contentUri: string | null;
  fileName: string | null;
  extension: string | null;
}

/** Stands for an item that can't be read. */
export const emptyItem: SharedItem = {
  filePath: null,
  text: null,
  weblink: null,
  mimeType: null,
  contentUri: null,
  fileName: null,
  extension: null,
};

/** Returns the item for a shared text. `weblink` is only set if the text consists of nothing but a link. */
export function sharedText(text: string): SharedItem {
  const [weblink] = /^https?:\/\/\S+$/i.exec(text.trim()) ?? [null];
  return {...emptyItem, text, weblink};
}

export const sharedFile = (filePath: string, fileName: string, mimeType: string | null): SharedItem => ({
  ...emptyItem,
  filePath,
  mimeType,
  fileName,
  extension: fileName.includes('.') ? fileName.slice(fileName.lastIndexOf('.') + 1) : null,
});
