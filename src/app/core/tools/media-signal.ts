import { DestroyRef, DOCUMENT, inject, signal, type Signal } from '@angular/core';

/** Returns a signal that says whether a media query matches. It is updated until the caller is destroyed. */
export function mediaSignal(query: string): Signal<boolean> {
  const media = inject(DOCUMENT).defaultView?.matchMedia(query);
  const matches = signal(media?.matches ?? false);
  const follow = (event: MediaQueryListEvent) => matches.set(event.matches);
  media?.addEventListener('change', follow);
  inject(DestroyRef).onDestroy(() => media?.removeEventListener('change', follow));
  return matches.asReadonly();
}
