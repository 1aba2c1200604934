import type { ChildProcess } from 'node:child_process';

export const root: string;
export function endWithThis(child: ChildProcess, what?: 'process' | 'group' | 'tree'): void;
