import type {Row, SqliteFile, SqlValue} from '@/platform/sqliteFile';

/** The rows of a table that meet a condition, as far as they can still be read. */
export type ReadRows = (table: string, condition: string, values?: SqlValue[]) => Promise<Row[]>;

/** So many failures tell of more than some bad pages, and the user waits. */
const MOST_FAILURES = 1000;

/** Reads around the bad pages of a damaged file: a stretch of rows that can't be read is halved until it can. */
export function readDamaged(file: SqliteFile): ReadRows {
  let hasFailed = true; // or nobody would ask for this
  const attempt = async (sql: string, values: SqlValue[] = []) => {
    try {
      if (hasFailed) await file.reconnect?.();
      hasFailed = false;
      return await file.query(sql, values);
    } catch {
      hasFailed = true;
      return undefined;
    }
  };

  return async (table, condition, values = []) => {
    // The end of the table, or else of one of its indexes.
    const end =
      (await attempt(`select max(rowid) as "last" from "${table}"`)) ??
      (await attempt(`select max(+rowid) as "last" from "${table}"`));
    const inStretch = `select * from "${table}" not indexed where rowid between ? and ? and (${condition})`;
    const found: Row[] = [];
    let failures = 0;
    const stretches = [[1, Number(end?.[0]?.last ?? 0)]];
    while (stretches.length && failures < MOST_FAILURES) {
      const [from, to] = stretches.pop()!;
      if (from > to) continue;
      const rows = await attempt(inStretch, [from, to, ...values]);
      if (rows) found.push(...rows);
      else {
        failures++;
        const middle = Math.floor((from + to) / 2);
        // The newest come first.
        if (from < to) stretches.push([from, middle], [middle + 1, to]);
      }
    }
    return found;
  };
}
