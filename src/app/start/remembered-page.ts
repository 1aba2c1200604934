import { ignoreFailures } from '../core/tools/fetch-later';
import { hasLastAnswers } from '../core/data/last-answers';
import { remembersLeague } from '../core/selection/open-context.service';
import { isPlatformAdminHost } from '../core/start/platform-context';

/** Whether the app has a cached league to open when it starts without a URL, as on a phone. */
export const beginsAtHome = (): boolean => !isPlatformAdminHost() && hasLastAnswers() && remembersLeague();

/** Loads the scripts of the home page while the user types on the sign-in page. */
export function fetchHome(): void {
  ignoreFailures([
    import('../core/data/document-gateway'),
    import('firebase/functions'),
    import('../frame/tabs.routes'),
    import('../domain/league-sync/league-data-sync.service'),
    import('../league/home/home.page'),
  ]);
}
