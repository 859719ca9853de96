/** The size in bytes of the largest file that the app can send. */
export const LARGEST_FILE = 25_000_000;
