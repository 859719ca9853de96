import {shareAsync} from 'expo-sharing';
import {copyFile, downloadFile, openFile, readBase64} from './files';

/** The content of each file on the phone, by its URI. */
const mockFiles = new Map<string, string>();
/** What the phone does with a download, and when the download is cancelled. */
const mockPhone = {
  download: async (_file: string, _report: (progress: object) => void) => {},
  cancel: () => {},
  isFull: false,
};

jest.mock('expo-file-system/legacy', () => ({
  copyAsync: async ({from, to}: {from: string; to: string}) => mockFiles.set(to, mockFiles.get(from)!),
}));
jest.mock('expo-file-system', () => {
  class File {
    uri: string;
    constructor(uri: string) {
      this.uri = uri;
    }
    get exists() {
      return mockFiles.has(this.uri);
    }
    parentDirectory = {create() {}};
    delete = () => mockFiles.delete(this.uri);
    /** Like the library's function, this also changes the URI of this object. */
    async move(target: File) {
      mockFiles.set(target.uri, mockFiles.get(this.uri)!);
      mockFiles.delete(this.uri);
      this.uri = target.uri;
    }
    get size() {
      return mockFiles.get(this.uri)?.length ?? 0;
    }
    /** Like on Android, the copy is empty if the original is in a cloud drive that only streams its files. */
    async copy(target: File) {
      if (mockPhone.isFull) {
        mockFiles.set(target.uri, 'beginning');
        throw new Error('No space left on device');
      }
      mockFiles.set(target.uri, this.uri.startsWith('content://drive/') ? '' : mockFiles.get(this.uri)!);
    }
    /** Like iOS, this opens a read-only file only for reading. */
    open(mode = 'rw') {
      if (mode !== 'r') throw new Error('You don’t have permission.');
      return {offset: 0, readBytes: () => Uint8Array.of(1, 2, 3), close() {}};
    }
    static createDownloadTask = (_url: string, file: File, {onProgress}: any) => ({
      downloadAsync: () => mockPhone.download(file.uri, onProgress),
      cancel: () => mockPhone.cancel(),
    });
  }
  const Paths = {document: {uri: 'file:///documents'}, cache: {uri: 'file:///caches'}};
  return {File, FileMode: {ReadOnly: 'r'}, Paths};
});
jest.mock('expo-sharing', () => ({shareAsync: jest.fn()}));
jest.mock('./appGroup', () => ({appGroupPath: {path: '/group'}}));

beforeEach(() => {
  jest.useFakeTimers();
  mockFiles.clear();
});
afterEach(() => jest.useRealTimers());

const never = () => new Promise<void>(() => {});

test('a download appears under its name when it is complete', async () => {
  mockPhone.download = async file => void mockFiles.set(file, 'all');
  expect(await downloadFile('http://x', '/a.pdf').done).toBe(true);
  jest.runAllTimers();
  expect([...mockFiles]).toEqual([['file:///a.pdf', 'all']]);
});

test('a download fails after a minute without data, because iOS would wait for days', async () => {
  mockPhone.download = (_, report) => {
    setTimeout(() => report({bytesWritten: 1, totalBytes: 2}), 50_000);
    return never();
  };
  const failed = jest.fn();
  downloadFile('http://x', '/a.pdf').done.catch(failed);
  await jest.advanceTimersByTimeAsync(100_000);
  expect(failed).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(20_000);
  expect(failed).toHaveBeenCalled();
});

test('a cancelled download ends, and leaves no file', async () => {
  // Android can still create the file after `cancel`, and then never settles the promise.
  mockPhone.download = file => {
    mockPhone.cancel = () => setTimeout(() => mockFiles.set(file, 'beginning'), 50);
    return never();
  };
  const {done, cancel} = downloadFile('http://x', '/a.pdf');
  cancel();
  expect(await done).toBe(false);
  jest.runAllTimers();
  expect([...mockFiles]).toEqual([]);
});

test.each(['content://drive/7', 'content://media/7'])(
  'the picked file %s is copied completely',
  async uri => {
    mockFiles.set(uri, 'all');
    await copyFile(uri, '/a.pdf');
    expect(mockFiles.get('file:///a.pdf')).toBe('all');
  },
);

test('a copy that fails on a full disk leaves no incomplete file', async () => {
  mockFiles.set('file:///a.pdf', 'all');
  mockPhone.isFull = true;
  await expect(copyFile('/a.pdf', '/b.pdf')).rejects.toThrow();
  mockPhone.isFull = false;
  expect([...mockFiles]).toEqual([['file:///a.pdf', 'all']]);
});

test('a double tap on a file opens one share sheet on iOS', async () => {
  mockFiles.set('file:///f1.pdf', 'all');
  await Promise.all([openFile('/f1.pdf', 'Plan.pdf'), openFile('/f1.pdf', 'Plan.pdf')]);
  expect(shareAsync).toHaveBeenCalledTimes(1);
});

test('a part of a read-only file can be read', async () => {
  mockFiles.set('file:///locked.pdf', 'locked');
  expect(await readBase64('/locked.pdf', 3, 3)).toBe(btoa('\x01\x02\x03'));
});
