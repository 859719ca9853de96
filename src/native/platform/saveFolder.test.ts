import {Directory, File as mockFile} from 'expo-file-system';
import * as mockFlags from './flags';
import {chooseDestination} from './saveFolder';

/** The names of the files in the folder. */
const mockTaken = new Set<string>();
let mockIsFull = false;
jest.mock('expo-file-system', () => ({
  Directory: {pickDirectoryAsync: jest.fn()},
  File: function (folder: unknown, name: string) {
    return {
      name,
      get exists() {
        return mockTaken.has(this.name);
      },
      async copy() {
        const isTaken = this.exists;
        const code = isTaken && mockFlags.isAndroid ? 'ERR_DESTINATION_ALREADY_EXISTS' : 'ERR_UNEXPECTED';
        mockTaken.add(this.name); // on a full disk, a part of the file is left
        if (mockIsFull || isTaken) throw Object.assign(new Error('No space left'), {code});
      },
      async move(target: {name: string}) {
        this.name = target.name;
      },
      delete() {
        if (folder) mockTaken.delete(this.name);
      },
    };
  },
}));
jest.mock('./files', () => ({
  fileToHandOut: async (_path: string, name: string) => new mockFile('', name),
}));
/** As on Android, the files of the folder can only be found in its list. */
const folder = {
  uri: 'content://a.test/tree/1A2B-3C4D%3ATrips/',
  list: () =>
    [...mockTaken].map(name => ({
      uri: `content://a.test/tree/1A2B-3C4D%3ATrips/document/${encodeURIComponent(`1A2B-3C4D:Trips/${name}`)}`,
      delete: () => mockTaken.delete(name),
    })),
};

const pick = jest.mocked(Directory.pickDirectoryAsync);

test.each<[string, string | undefined]>([
  ['content://com.android.externalstorage.documents/tree/primary%3ADocuments%2FTrips%20home/', 'Trips home'],
  ['content://com.android.externalstorage.documents/tree/primary%3ADocuments', 'Documents'],
  ['file:///private/var/mobile/Library/Mobile%20Documents/Reports/', 'Reports'],
  ['file:///private/var/mobile/Library/Mobile%20Documents/com~apple~CloudDocs/', undefined],
  ['content://com.android.externalstorage.documents/tree/primary%3A/', undefined],
])('the folder with the URI %s has the name "%s"', async (uri, name) => {
  pick.mockResolvedValueOnce({uri} as Directory);
  expect((await chooseDestination())?.name).toBe(name);
});

test.each(['iOS', 'Android'])(
  'on %s, saving a file never overwrites another one, and leaves no incomplete file on a full disk',
  async system => {
    jest.replaceProperty(mockFlags, 'isAndroid', system === 'Android');
    mockTaken.clear();
    for (const name of ['plan.pdf', 'plan (1).pdf', 'README']) mockTaken.add(name);
    mockIsFull = false;
    pick.mockResolvedValueOnce(folder as never);
    const place = (await chooseDestination())!;
    for (const name of ['plan.pdf', 'README', 'new.pdf']) await place.add('/kept/f1.pdf', name);
    expect([...mockTaken].slice(3)).toEqual(['plan (2).pdf', 'README (1)', 'new.pdf']);
    mockIsFull = true;
    await expect(place.add('/kept/f1.pdf', '100% last.pdf')).rejects.toThrow('No space left');
    expect(mockTaken).toHaveProperty('size', 6);
  },
);

test('closing the picker returns no folder', async () => {
  pick.mockRejectedValueOnce(new Error('The file picker was cancelled by the user'));
  expect(await chooseDestination()).toBeUndefined();
});
