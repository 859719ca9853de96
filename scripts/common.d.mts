import type {ChildProcess, SpawnOptions} from 'node:child_process';

export const root: string;
export function giveUp(line: string): never;
export function start(command: string, args: string[], options?: SpawnOptions): ChildProcess;
export function stopAll(): void;
export function run(command: string, args: string[], options?: SpawnOptions): Promise<number>;
export function isPortBusy(port: number): Promise<boolean>;
export function freePort(): Promise<number>;
export function findBrowser(): string | undefined;
