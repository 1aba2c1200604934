import { isBackendConfigured, remembersSignIn } from '../core/connection/backend-connection';
import { ignoreFailures } from '../core/tools/fetch-later';
import { hasLastAnswers } from '../core/data/last-answers';
import { remembersLeague } from '../core/selection/open-context.service';
import { isPlatformAdminHost } from '../core/start/platform-context';
import { pages } from '../frame/pages';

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

/** Loads the scripts of the first page while the app starts. */
export function fetchFirstPage(): void {
  const [area, page = 'home'] = location.pathname.split('/').slice(1);
  // The sign-in needs this script, and the next release removes it from the server.
  if (isBackendConfigured()) ignoreFailures([import('../core/connection/accounts')]);
  if (area && area !== 'app' && area !== 'auth') return;
  if (area === 'auth' || !remembersSignIn()) return ignoreFailures([import('../auth/login/login.page')]);
  ignoreFailures([
    import('../frame/tabs.routes'),
    import('../domain/league-sync/league-data-sync.service'),
    ...(Object.hasOwn(pages, page) ? [pages[page as keyof typeof pages]()] : []),
  ]);
}
