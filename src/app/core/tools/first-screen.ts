import { afterNextRender, signal, type Signal } from '@angular/core';

/** Returns a signal that becomes true after the first paint of the page. Content below the fold waits for it. */
export function firstScreenStands(): Signal<boolean> {
  const stands = signal(false);
  afterNextRender(() => requestAnimationFrame(() => requestAnimationFrame(() => stands.set(true))));
  return stands.asReadonly();
}
