import { afterNextRender, signal, type Signal } from '@angular/core';

/** False until the page's first screen is in view: what lies further down is drawn and read after it. */
export function firstScreenStands(): Signal<boolean> {
  const stands = signal(false);
  afterNextRender(() => requestAnimationFrame(() => requestAnimationFrame(() => stands.set(true))));
  return stands.asReadonly();
}
