import {Directory, File as mockFile} from 'expo-file-system';
import {chooseDestination} from './saveFolder';

const mockTaken = new Set(['plan.pdf', 'plan (1).pdf', 'README']);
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
        mockTaken.add(this.name); // on a full disk, iOS leaves a part of the file
        if (mockIsFull || isTaken) throw new Error('„plan.pdf“ konnte nicht kopiert werden.');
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

test('saving a file never overwrites another one, and closing the picker returns no folder', async () => {
  pick.mockResolvedValueOnce({uri: 'file:///x/'} as Directory);
  const place = (await chooseDestination())!;
  for (const name of ['plan.pdf', 'README', 'new.pdf']) await place.add('/kept/f1.pdf', name);
  expect([...mockTaken].slice(3)).toEqual(['plan (2).pdf', 'README (1)', 'new.pdf']);
  mockIsFull = true;
  await expect(place.add('/kept/f1.pdf', 'last.pdf')).rejects.toThrow();
  expect(mockTaken).not.toContain('last.pdf');

  pick.mockRejectedValueOnce(new Error('The file picker was cancelled by the user'));
  expect(await chooseDestination()).toBeUndefined();
});
