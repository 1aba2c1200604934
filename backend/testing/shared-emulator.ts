import type { TestProject } from 'vitest/node';

import { startEmulator } from './document-emulator';

declare module 'vitest' {
  interface ProvidedContext {
    /** Where an emulator of the hosted database answers, or will in a moment; empty where none is installed. */
    readonly hostedDatabase: string;
  }
}

/** One for all test files, each with a project of its own. */
export default async function ({ provide }: TestProject): Promise<() => void> {
  const emulator = await startEmulator();
  provide('hostedDatabase', emulator?.address ?? '');
  return () => emulator?.stop();
}
