import { afterNextRender, signal, type Signal } from '@angular/core';

/** True after the first paint of the page. Content below the fold is drawn and read after that. */
export function firstScreenStands(): Signal<boolean> {
  const stands = signal(false);
  afterNextRender(() => requestAnimationFrame(() => requestAnimationFrame(() => stands.set(true))));
  return stands.asReadonly();
}
