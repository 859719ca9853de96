import fs from 'fs';
import path from 'path';

interface Measurement {
  name: string;
  value: number;
  unit: string;
  limit: number;
}

const files = fs.readdirSync(__dirname).filter(file => file.endsWith('.bench.ts'));

test.each(files)(
  '%s',
  async file => {
    const {run}: {run(): Promise<Measurement[]>} = require(path.join(__dirname, file));
    const measured = await run();
    const lines = measured.map(({name, value, unit, limit}) => {
      const most = Number.isFinite(limit) ? ` (at most ${limit} ${unit})` : '';
      return `${name}: ${value.toFixed(1)} ${unit}${most}`;
    });
    process.stdout.write(`${lines.join('\n')}\n`);
    expect(measured.filter(({value, limit}) => value > limit)).toEqual([]);
  },
  600_000,
);
