import { inject, signal } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';

import { noteOpened, notePage, pathOf } from '../tools/whereabouts';

type OpenPage = () => Promise<unknown>;

const offered = signal<OpenPage | undefined>(undefined);
/** Opens a page that was ready only after its user had gone on. */
export const readyPage = offered.asReadonly();

const failed = signal<unknown>(undefined);
/** Why a page could not be opened for which its user still waits. */
export const pageFailure = failed.asReadonly();
export const tellPageFailure = (error: unknown): void => failed.set(error);

/**
 * Opens a page at the end of an action. If the user has gone on meanwhile, the app offers the page in a toast instead.
 * For chats, see `chatAfterAction`.
 */
export async function openOrOffer(isHere: () => boolean, open: OpenPage): Promise<void> {
  if (isHere()) await open();
  else offered.set(open);
}

/** Notes each page that the user asks for, also while it loads. */
export function followPages(): void {
  let leave = noteOpened();
  const router = inject(Router);
  // A section of the dashboard ends with its messages, like a page.
  const placeOf = (url: string) => [pathOf(url), router.parseUrl(url).queryParams['section']].join();
  router.events.subscribe((event) => {
    if (!(event instanceof NavigationStart)) return;
    offered.set(undefined);
    if (placeOf(event.url) !== placeOf(router.url)) notePage();
    leave();
    leave = noteOpened();
  });
}
