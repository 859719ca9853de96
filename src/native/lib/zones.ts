/** The zone that the phone's clock shows. */
export const deviceZone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone ?? '';

const SEASON_MS = 91 * 86_400_000;

/** Whether two names are of one time zone ("Asia/Kolkata", "Asia/Calcutta"): its clocks have always agreed since 1970. */
export function isSameZone(one: string, other: string): boolean {
  if (one === other) return true;
  try {
    const [clock, otherClock] = [one, other].map(
      timeZone =>
        new Intl.DateTimeFormat('en', {timeZone, day: 'numeric', hour: 'numeric', minute: 'numeric'}),
    );
    for (let time = 0; time < Date.now(); time += SEASON_MS) {
      if (clock.format(time) !== otherClock.format(time)) return false;
    }
    return true;
  } catch {
    return false; // a name that this phone doesn't know
  }
}

export function isKnownZone(zone: string): boolean {
  try {
    return !!Intl.DateTimeFormat('en', {timeZone: zone});
  } catch {
    return false;
  }
}

/** What a date's own fields read, as a number to reckon with. */
const reading = (date: Date) => date.getTime() - date.getTimezoneOffset() * 60_000;

/** What a clock in the zone shows at the moment, as a date whose own fields read so. */
export function clockIn(timeZone: string, moment: Date | number): Date {
  const date = new Date(moment);
  const text = date.toLocaleString('en-US', {
    timeZone: timeZone || undefined,
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    second: 'numeric',
    hour12: true,
  });
  const [month, day, year, hour, minute, second] = text.match(/\d+/g)!.map(Number);
  const hours = (hour % 12) + (/PM/i.test(text) ? 12 : 0);
  const shown = new Date(year, month - 1, day, hours, minute, second, date.getMilliseconds());
  // An hour that comes twice, when clocks are put back, stays the one that it is.
  return reading(shown) === reading(date) ? date : shown;
}

/** The moment at which a clock in the zone shows this. */
export function momentIn(zone: string, clock: Date): Date {
  let moment = clock;
  // The first step may lead over a change of the clocks; the second one mends that.
  for (let step = 0; step < 2; step++) {
    const ahead = reading(clockIn(zone, moment)) - reading(clock);
    if (ahead) moment = new Date(moment.getTime() - ahead);
  }
  return moment;
}
