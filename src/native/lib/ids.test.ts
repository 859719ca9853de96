import {validate, version} from 'uuid';
import {generateId, timeUuid, uuid} from './ids';

test('long ids are valid UUIDs, and short ids have the requested length', () => {
  const ids = [uuid(), uuid(), timeUuid(), timeUuid()];
  expect(new Set(ids).size).toBe(4);
  expect(ids.every(validate)).toBe(true);
  expect(ids.map(version)).toEqual([4, 4, 1, 1]);
  expect(generateId(6)).toMatch(/^[0-9a-z]{1,6}$/);
  expect(generateId().length).toBeGreaterThan(6);
});
