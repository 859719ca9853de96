import {writeFileSync} from 'node:fs';
import {cachesFolder} from '@/platform/files';
import {openApp, type TestApp} from '../../../test/app';
import {picture, pictureIn} from '../../../test/imageManipulator';
import {uploadPicture} from './uploadPicture';

jest.mock('@/platform/files', () => require('../../../test/files'));
jest.mock('expo-image-manipulator', () => require('../../../test/imageManipulator'));

let app: TestApp;
beforeAll(async () => {
  app = await openApp();
});
afterAll(() => app.close());

test.each([
  ['profile', 'IMG_1.HEIC', 'IMG_1.jpg', 'jpeg'],
  ['icon', 'logo.png', 'logo.png', 'png'],
] as const)(
  'a picture for the context "%s" is uploaded without the place where it was taken',
  async (context, filename, name, format) => {
    const path = `${cachesFolder}-${filename}`;
    writeFileSync(path, picture({pixels: 'a harbour', gps: '53.54,9.98'}));
    const uploaded = await uploadPicture({path, filename}, context);
    expect(uploaded).toMatchObject({name, type: `image/${format}`});
    const file = app.server.controls.world.organisation.files.get(uploaded.fileId);
    expect(file?.name).toBe(name);
    expect(pictureIn(String(file?.read()))).toEqual({pixels: 'a harbour', format});
  },
);
