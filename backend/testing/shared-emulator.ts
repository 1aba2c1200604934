import type { TestProject } from 'vitest/node';

import { startEmulator } from './document-emulator';

declare module 'vitest' {
  interface ProvidedContext {
    /** The address of the hosted database's emulator, which may still be starting. Empty if it isn't installed. */
    readonly hostedDatabase: string;
  }
}

/** Starts one emulator for all test files. Each file uses its own project. */
export default async function ({ provide }: TestProject): Promise<() => void> {
  const emulator = await startEmulator();
  provide('hostedDatabase', emulator?.address ?? '');
  return () => emulator?.stop();
}
