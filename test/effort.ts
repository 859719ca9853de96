/** For how many milliseconds a computer works at something, however busy it is with other things. */
export function effort(work: () => void): number {
  const before = process.cpuUsage();
  work();
  const {user, system} = process.cpuUsage(before);
  return (user + system) / 1000;
}
