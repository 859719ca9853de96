/** Returns the CPU time of `work` in ms. Unlike the elapsed time, it hardly depends on other programs. */
export function cpuTime(work: () => void): number {
  const before = process.cpuUsage();
  work();
  const {user, system} = process.cpuUsage(before);
  return (user + system) / 1000;
}
