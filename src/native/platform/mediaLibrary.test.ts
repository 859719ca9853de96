import {Asset} from 'expo-media-library';
import {startActivityAsync} from 'expo-intent-launcher';
import {saveFile} from './mediaLibrary';

jest.mock('./flags', () => ({isAndroid: true}));
const mockAdd = jest.fn();
jest.mock('./destination', () => ({chooseDestination: async () => ({add: mockAdd})}));
jest.mock('expo-intent-launcher', () => ({startActivityAsync: jest.fn(async () => {})}));
jest.mock('expo-media-library', () => ({
  Asset: {create: jest.fn()},
  requestPermissionsAsync: async () => ({granted: true}),
}));
jest.mock('expo-file-system', () => {
  const folder = (name: string) => ({uri: `file:///data/user/0/app/${name}/`});
  /** As Android's: it tells the kind of a file only by a name of the plainest letters. */
  const File = function (uri: string) {
    const name = decodeURIComponent(uri).replace(/.*\//, '');
    const extension = name.slice(name.lastIndexOf('.'));
    const type = {'.jpg': 'image/jpeg', '.pdf': 'application/pdf'}[extension];
    return {uri, exists: true, extension, type: /^[\w.()%-]+$/.test(name) ? type : null};
  };
  return {File, Paths: {document: folder('files'), cache: folder('cache')}};
});

test('pictures go into the photo library under their own names, other files to the phone’s viewer', async () => {
  expect(await saveFile('/data/user/0/app/files/f1.jpg', 'Über den Wolken, 2.jpg')).toBe(true);
  expect(Asset.create).toHaveBeenCalledWith(expect.stringMatching(/\/%C3%9Cber%20den%20Wolken,%202\.jpg$/));
  expect(await saveFile('/data/user/0/app/files/outgoing/Unser Plan.pdf')).toBe(false);
  expect(startActivityAsync).toHaveBeenCalledWith(
    'android.intent.action.VIEW',
    expect.objectContaining({type: 'application/pdf'}),
  );
  expect(mockAdd).not.toHaveBeenCalled();
});

test('a file that no app on the phone opens is saved where the user chooses', async () => {
  jest.mocked(startActivityAsync).mockRejectedValueOnce(new Error('No Activity found to handle Intent'));
  expect(await saveFile('/data/user/0/app/files/f2.dwg', 'House.dwg')).toBe(true);
  expect(mockAdd.mock.calls).toEqual([['/data/user/0/app/files/f2.dwg', 'House.dwg']]);
});

test('a file that two taps want to open is opened, not saved', async () => {
  mockAdd.mockClear();
  const failure = Object.assign(new Error(), {code: 'E_ACTIVITY_ALREADY_STARTED'});
  jest.mocked(startActivityAsync).mockRejectedValueOnce(failure);
  expect(await saveFile('/data/user/0/app/files/f3.pdf')).toBe(false);
  expect(mockAdd).not.toHaveBeenCalled();
});
