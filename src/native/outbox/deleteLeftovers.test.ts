import {mkdirSync, readdirSync, writeFileSync} from 'node:fs';
import {databaseManager, tableNames, type FileMetas} from '@/database';
import {outgoingFolder} from '@/platform/files';
import {signIn} from '../../../test/signIn';
import {deleteLeftovers} from './deleteLeftovers';

jest.mock('@/platform/files', () => require('../../../test/files'));

const add = (name: string) => {
  mkdirSync(`${outgoingFolder}/${name}`, {recursive: true});
  writeFileSync(`${outgoingFolder}/${name}/film.mp4`, 'a film');
};

test('an app start deletes all files that belong to no message, but no new files', async () => {
  await signIn('ann');
  const {active} = databaseManager;
  ['7-sent', '8-lost'].forEach(add);
  writeFileSync(`${outgoingFolder}/voice_record_1.m4a`, 'a clip');
  writeFileSync(`${outgoingFolder}/voice_record_2.m4a`, 'a clip');
  const paths = ['file:///phone/before/its/update/outgoing/7-sent/film.mp4', '/outgoing/voice_record_1.m4a'];
  await active.write(() =>
    active.batch(
      paths.map(path =>
        active.get<FileMetas>(tableNames.FileMetas).prepareCreate(file => void (file.filePath = path)),
      ),
    ),
  );
  await deleteLeftovers();
  expect(readdirSync(outgoingFolder)).toEqual(['7-sent', 'voice_record_1.m4a']);

  add('9-new');
  await deleteLeftovers();
  expect(readdirSync(outgoingFolder)).toContain('9-new');
});
