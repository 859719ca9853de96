import {createHash, randomBytes, randomUUID} from 'node:crypto';

const SERVER = 'server://here/';
/** An address on this server; whoever is answered gets it with the host by which they reached us. */
export const here = (path: string) => SERVER + path;
export const withServer = (json: string, server: string) =>
  json.replaceAll(SERVER, () => JSON.stringify(server).slice(1, -1));

/** The same id at every start, so that links and stored copies outlive a restart of the server. */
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
