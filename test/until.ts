type Truthy<T> = Exclude<T, false | '' | 0 | null | undefined>;

/** Waits until `look` returns a truthy value and returns it. Fails after `timeoutMs`. */
export async function until<T>(look: () => T | Promise<T>, timeoutMs = 10_000): Promise<Truthy<T>> {
  const end = Date.now() + timeoutMs;
  for (;;) {
    const found = await look();
    if (found) return found as Truthy<T>;
    if (Date.now() > end) throw new Error(`Still ${String(found)} after ${timeoutMs} ms: ${look}`);
    await new Promise(resolve => setTimeout(resolve, 5));
  }
}
