import {existsSync, writeFileSync} from 'node:fs';
import {tmpdir} from 'node:os';
import {join} from 'node:path';

const APPLICATIONS = '/private/var/mobile/Containers/Data/Application';
const mockTaken = join(tmpdir(), `taken ${process.pid}.jpg`);

beforeEach(() => jest.resetModules());

test('what was taken with the camera leaves the caches before it waits to be sent', async () => {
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

test('a file that was stored before an update is found where the update has moved it', async () => {
  const folder = (name: string) => ({uri: `file://${APPLICATIONS}/NEW/${name}/`});
  jest.doMock('expo-file-system', () => ({Paths: {document: folder('Documents'), cache: folder('Library')}}));
  const {fileUri} = require('./files') as typeof import('./files');
  expect(await fileUri(`${APPLICATIONS}/OLD/Documents/outgoing/a clip.m4a`)).toBe(
    `file://${APPLICATIONS}/NEW/Documents/outgoing/a%20clip.m4a`,
  );
  expect(await fileUri('/elsewhere/b.jpg')).toBe('file:///elsewhere/b.jpg');
});
