// Stubs for the browser APIs that plain rules use, so that their tests run in Node.
import '@angular/compiler';
import { vi } from 'vitest';

const kept = new Map<string, string>();
vi.stubGlobal('navigator', { onLine: true });
vi.stubGlobal('addEventListener', () => undefined);
vi.stubGlobal('localStorage', {
  getItem: (name: string) => kept.get(name) ?? null,
  setItem: (name: string, value: string) => kept.set(name, value),
  removeItem: (name: string) => kept.delete(name),
  clear: () => kept.clear(),
});
