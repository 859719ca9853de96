import fs from 'fs';
import path from 'path';
import {report, type Measurement} from './report';

const files = fs.readdirSync(__dirname).filter(file => file.endsWith('.bench.ts'));

test.each(files)(
  '%s',
  async file => {
    const {run}: {run(): Promise<Measurement[]>} = require(path.join(__dirname, file));
    expect(report(await run())).toEqual([]);
  },
  600_000,
);
