import {existsSync, writeFileSync} from 'node:fs';
import {tmpdir} from 'node:os';
import {join} from 'node:path';

const APPLICATIONS = '/private/var/mobile/Containers/Data/Application';
const GROUPS = '/private/var/mobile/Containers/Shared/AppGroup';
const mockTaken = join(tmpdir(), `taken ${process.pid}.jpg`);

beforeEach(() => jest.resetModules());

test('a picture from the camera is moved out of the caches before it is sent', async () => {
  jest.doMock('./files', () => require('../../../test/files'));
  jest.doMock('expo-image-picker', () => ({
    ...jest.requireActual('expo-image-picker'),
    launchCameraAsync: async () => ({assets: [{uri: `file://${encodeURI(mockTaken)}`, type: 'image'}]}),
  }));
  writeFileSync(mockTaken, 'a picture');
  const {outgoingFolder} = require('./files') as typeof import('./files');
  const {openCamera} = require('./photos') as typeof import('./photos');
  const [{path}] = await openCamera();
  expect(path.startsWith(outgoingFolder)).toBe(true);
  expect([path, mockTaken].map(existsSync)).toEqual([true, false]);
  jest.dontMock('./files');
});

test('a path that was stored before an update or on an earlier phone still leads to the file', async () => {
  const folder = (name: string) => ({uri: `file://${APPLICATIONS}/NEW/${name}/`});
  jest.doMock('expo-file-system', () => ({
    Paths: {
      document: folder('Documents'),
      cache: folder('Library'),
      appleSharedContainers: {'group.com.zolva.v2': {uri: `file://${GROUPS}/NEW/`}},
    },
  }));
  const {fileUri} = require('./files') as typeof import('./files');
  expect(await fileUri(`${APPLICATIONS}/OLD/Documents/outgoing/a clip.m4a`)).toBe(
    `file://${APPLICATIONS}/NEW/Documents/outgoing/a%20clip.m4a`,
  );
  expect(await fileUri(`${GROUPS}/OLD/me/attachments/a.pdf`)).toBe(
    `file://${GROUPS}/NEW/me/attachments/a.pdf`,
  );
  expect(await fileUri('/elsewhere/b.jpg')).toBe('file:///elsewhere/b.jpg');
});
