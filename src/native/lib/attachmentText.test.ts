import {getAttachmentCount, getFileKilobyteSize, getPrettifiedFileSize} from './attachmentText';

test('attachments are counted by type, and file sizes have two decimals', () => {
  const parts = ['attachment', 'image', 'text', 'attachment'].map(componentType => ({componentType}));
  expect(getAttachmentCount(parts)).toBe(' 1 image  2 files');
  expect(getAttachmentCount()).toBe('');
  expect([0, 1536, '1536', 128].map(getFileKilobyteSize)).toEqual([
    '0.00 kb',
    '1.50 kb',
    '1.50 kb',
    '0.13 kb',
  ]);
  expect(getPrettifiedFileSize(1024)).toBe('1.00 kB');
});
