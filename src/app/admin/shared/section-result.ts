import { signal } from '@angular/core';

/** The result of the last action in a section. It stays until the next one. */
export function sectionResult() {
  const message = signal<string | null>(null);
  const error = signal<string | null>(null);

  function showResult(result: { readonly message?: string; readonly error?: string } = {}): void {
    message.set(result.message ?? null);
    error.set(result.error ?? null);
  }

  return {
    message: message.asReadonly(),
    error: error.asReadonly(),
    /** Without an argument, removes the last result. */
    showResult,
    /** Null removes the last result. */
    showError: (text: string | null): void => showResult({ error: text ?? undefined }),
  };
}
