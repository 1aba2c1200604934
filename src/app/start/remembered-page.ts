import { ignoreFailures } from '../core/tools/fetch-later';
import { hasLastAnswers } from '../core/data/last-answers';
import { remembersLeague } from '../core/selection/league-context.service';
import { isPlatformAdminHost } from '../core/start/platform-context';

/** Whether the app, opened without an address as on a phone, has a league to begin with. */
export const beginsAtHome = (): boolean => !isPlatformAdminHost() && hasLastAnswers() && remembersLeague();

/** Whoever signs in wants to see home next: its scripts come while they type. */
export function fetchHome(): void {
  ignoreFailures([
    import('../core/data/document-gateway'),
    import('firebase/functions'),
    import('../frame/tabs.routes'),
    import('../domain/league-sync/league-data-sync.service'),
    import('../league/home/home.page'),
  ]);
}
