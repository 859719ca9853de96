import {createHash, randomBytes, randomUUID} from 'node:crypto';

const SERVER = 'server://here/';
/**
 * Returns a URL on this server with a placeholder for the host. In responses `withServer` replaces it with
 * the host that the client has used.
 */
export const localUrl = (path: string) => SERVER + path;
export const withServer = (json: string, server: string) =>
  json.replaceAll(SERVER, () => JSON.stringify(server).slice(1, -1));

/**
 * Returns an id that is the same at every start, so that links and the data on phones stay valid after a
 * restart of the server.
 */
export function fixedId(name: string): string {
  const hex = createHash('sha256').update(name).digest('hex');
  return [
    hex.slice(0, 8),
    hex.slice(8, 12),
    `4${hex.slice(13, 16)}`,
    `a${hex.slice(17, 20)}`,
    hex.slice(20, 32),
  ].join('-');
}

export const newId = () => randomUUID();
export const secret = () => randomBytes(24).toString('hex');
export const shortId = () => randomBytes(4).toString('hex').slice(0, 6);
