import {act, renderHook} from '@testing-library/react-native';
import {useSharedItems} from './sharedItems.android';

const mockPhone = {
  shared: [] as object[],
  taken: null as object | null,
};
jest.mock('expo', () => ({
  requireNativeModule: () => ({
    take: async () => mockPhone.shared.splice(0),
    addListener: () => ({remove() {}}),
  }),
}));
jest.mock('expo-image-picker', () => ({
  async getPendingResultAsync() {
    const {taken} = mockPhone;
    mockPhone.taken = null;
    return taken;
  },
}));

test('a picture that was taken while Android had ended the app can still be sent, after what was shared', async () => {
  const start = async () => {
    const {result} = renderHook(useSharedItems);
    await act(async () => {});
    return result.current.items.map(({filePath, text, extension}) => filePath ?? text ?? extension);
  };
  mockPhone.taken = {canceled: false, assets: [{uri: 'file:///cache/Image%20Picker/a.jpg', type: 'image'}]};
  mockPhone.shared = [{text: 'Hello'}];
  expect(await start()).toEqual(['Hello']);
  expect(await start()).toEqual(['/cache/Image Picker/a.jpg']);
  expect(await start()).toEqual([]);
});
