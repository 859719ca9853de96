/** What another app shared into this one; what is absent is null. */
export interface SharedItem {
  filePath: string | null;
  text: string | null;
  weblink: string | null;
  mimeType: string | null;
  contentUri: string | null;
  fileName: string | null;
  extension: string | null;
}

export const emptyItem: SharedItem = {
  filePath: null,
  text: null,
  weblink: null,
  mimeType: null,
  contentUri: null,
  fileName: null,
  extension: null,
};
