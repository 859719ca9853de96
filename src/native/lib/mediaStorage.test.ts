import {existsSync, mkdirSync, readFileSync, writeFileSync} from 'node:fs';
import type {PermissionAnswer} from '@/platform/permissions';

jest.mock('@/platform/files', () => require('../../../test/files'));
const mockFlags = {isIOS: false, isAndroid: false, isWeb: false};
jest.mock('@/platform/flags', () => mockFlags);
jest.mock('@/platform/appGroup', () => ({appGroupPath: {path: ''}}));
let mockAnswer: PermissionAnswer;
jest.mock('@/platform/permissions', () => ({
  requestPermissions: async () => ({writeStorage: mockAnswer, readStorage: mockAnswer, photos: mockAnswer}),
}));
const mockAlert = jest.fn();
jest.mock('./permissionsAlert', () => ({showPermissionsAlert: mockAlert}));

function start(platform: 'ios' | 'android') {
  jest.resetModules();
  Object.assign(mockFlags, {isIOS: platform === 'ios', isAndroid: platform === 'android'});
  mockAnswer = 'granted';
  mockAlert.mockClear();
  const {mediaStorage} = require('./mediaStorage') as typeof import('./mediaStorage');
  const {mediaLimits} = require('./unused/mediaLimits') as typeof import('./unused/mediaLimits');
  return {
    mediaStorage,
    mediaLimits,
    ...(require('@/platform/files') as typeof import('../../../test/files')),
  };
}

test('the name and folder of a file depend on its type', () => {
  const {mediaStorage, mediaLimits, sharedStorageFolder} = start('android');
  const root = `${sharedStorageFolder}/u1/`;
  expect(mediaStorage.containerPath()).toBe(`${sharedStorageFolder}/ZolvaV2/`);
  expect(mediaStorage.containerPath('u1')).toBe(root);
  expect(mediaStorage.path('AT_1', 'attachment', 'pdf', 'u1')).toBe(`${root}attachments/AT_1.pdf`);
  expect(mediaStorage.path('I_1', 'image', 'png', 'u1')).toBe(`${root}images/I_1.jpg`);
  expect(mediaLimits.thumbnailPath('V_1', 'video', 'u1')).toBe(`${root}videos/V_1_thumbnail.png`);
  expect(mediaLimits.thumbnailFileName('a', 'audio')).toBe('a.');
  expect(mediaStorage.getUUID('image')).toMatch(/^I_[\da-f]{8}-[\da-f]{4}-1/);
  expect(mediaStorage.getUUID('pdf')).toMatch(/^AT_/);
  expect([mediaStorage.folder('pdf'), mediaLimits.maxDuration('pdf')]).toEqual([undefined, 0]);
});

test("a user id can't lead to a folder outside the app's storage", () => {
  const {mediaStorage, sharedStorageFolder} = start('android');
  expect(mediaStorage.containerPath('../../other')).toBe(`${sharedStorageFolder}/.._.._other/`);
  expect(mediaStorage.containerPath('..')).toBe(`${sharedStorageFolder}/_/`);
});

test.each(['ios', 'android'] as const)("signing in on %s creates the user's folders", async platform => {
  const {mediaStorage} = start(platform);
  expect(await mediaStorage.configureZolvaContainer('u1')).toBeUndefined();
  expect(await mediaStorage.configureZolvaContainer('u1')).toBeUndefined();
  for (const folder of ['audios', 'videos', 'images', 'attachments']) {
    expect(existsSync(mediaStorage.containerPath('u1') + folder)).toBe(true);
  }
});

test("the folders are created in the app's own storage if the shared one is not writable", async () => {
  const {mediaStorage, sharedStorageFolder, documentsFolder} = start('android');
  writeFileSync(sharedStorageFolder, 'nothing can be made in here');
  await mediaStorage.configureZolvaContainer('u1');
  expect(mediaStorage.containerPath('u1')).toBe(`${documentsFolder}/u1/`);
  expect(existsSync(`${documentsFolder}/u1/images`)).toBe(true);
});

test('a denied permission shows an alert, and the folders are still created', async () => {
  const {mediaStorage, documentsFolder} = start('android');
  mockAnswer = 'denied';
  expect(await mediaStorage.configureZolvaContainer('u1')).toBeUndefined();
  expect(mockAlert).toHaveBeenCalledWith('photos or videos', 'Photos');
  expect(existsSync(`${documentsFolder}/u1`)).toBe(true);
});

test('saving replaces an existing file, and returns false on failure', async () => {
  const {mediaLimits, documentsFolder} = start('ios');
  mkdirSync(documentsFolder);
  const [from, to] = [`${documentsFolder}/new`, `${documentsFolder}/old`];
  writeFileSync(from, 'new');
  writeFileSync(to, 'old');
  expect(await mediaLimits.saveItem(from, to)).toBe(true);
  expect(readFileSync(to, 'utf8')).toBe('new');
  expect(await mediaLimits.removeItem(`${documentsFolder}/missing`)).toBe(false);
  expect(await mediaLimits.saveItem(`${documentsFolder}/missing`, to)).toBe(false);
});
