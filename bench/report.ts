export interface Measurement {
  name: string;
  value: number;
  unit: string;
  /** `Infinity` for a figure that is only told. */
  limit: number;
}

/** Prints the figures; gives a line for each that is over its limit. */
export function report(measured: Measurement[]): string[] {
  return measured.flatMap(({name, value, unit, limit}) => {
    const isOver = value > limit;
    // Over the limit by little, it would read as being within.
    const digits = (unit === 'ms' ? 0 : 1) + (isOver ? 1 : 0);
    const figure = `${name}: ${value.toFixed(digits)} ${unit}`;
    const most = Number.isFinite(limit) ? ` (at most ${limit} ${unit})` : '';
    process.stdout.write(`${isOver ? '✗' : '✓'} ${figure}${most}\n`);
    return isOver ? `${figure}, and ${limit} ${unit} is the limit` : [];
  });
}
