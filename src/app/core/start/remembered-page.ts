import { hasRememberedAnswers } from '../data/remembered-answers';
import { remembersLeague } from '../selection/league-context.service';
import { isPlatformAdminHost } from './platform-context';

/** Whether the app, opened without an address as on a phone, has a league to begin with. */
export const beginsAtHome = (): boolean => !isPlatformAdminHost() && hasRememberedAnswers() && remembersLeague();

/** Whoever signs in wants to see home next: its scripts come while they type. */
export function fetchHome(): void {
  ignoreFailures([
    import('../data/document-gateway'),
    import('firebase/functions'),
    import('../../frame/tabs.routes'),
    import('../../domain/league-sync/league-data-sync.service'),
    import('../../league/home/home.page'),
  ]);
}

/** After a release nothing loads any more. Whoever is in the middle of something can still store it. */
export function fetchWhatStores(): void {
  ignoreFailures([
    import('../data/firebase-data.service'),
    import('firebase/functions'),
    import('../files/firebase-storage.service'),
    import('../files/stored-files'),
    import('../files/redraw-in-background'),
    import('../../shared/layers/question.component'),
  ]);
}

/** What fails here is told when the page itself is opened. */
function ignoreFailures(scripts: readonly Promise<unknown>[]): void {
  for (const script of scripts) script.catch(() => undefined);
}
