const [FIRST_HOUR, LAST_HOUR] = [8, 20];
const QUARTERS = (LAST_HOUR - FIRST_HOUR) * 4 + 1;
const twoDigits = (value: number) => String(value).padStart(2, '0');

const timeText = (quarter: number) => {
  const hour = FIRST_HOUR + Math.floor(quarter / 4);
  return `${twoDigits(hour % 12 || 12)}:${twoDigits((quarter % 4) * 15)} ${hour < 12 ? 'am' : 'pm'}`;
};

/** Every quarter of an hour of a working day, and none. */
export const dueTimes = ['None', ...Array.from({length: QUARTERS}, (_, quarter) => timeText(quarter))];
