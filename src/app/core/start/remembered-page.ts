import { hasRememberedAnswers } from '../data/remembered-answers';

/** Who comes back opens a league's page at once: its scripts come while the app itself starts. */
export function fetchRememberedPage(): void {
  const { pathname } = location;
  if (!pathname.startsWith('/app/') || !hasRememberedAnswers()) return;
  const scripts: Promise<unknown>[] = [
    import('../../frame/tabs.routes'),
    import('../../domain/league-sync/league-data-sync.service'),
  ];
  if (pathname === '/app/home') scripts.push(import('../../league/home/home.page'));
  if (pathname === '/app/league') scripts.push(import('../../league/league/league.page'));
  if (pathname === '/app/admin') {
    scripts.push(
      import('../../admin/admin-dashboard/admin-dashboard.page'),
      import('../../admin/overview/admin-overview-section.component'),
    );
  }
  ignoreFailures(scripts);
}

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

/** What fails here is told when the page itself is opened. */
function ignoreFailures(scripts: readonly Promise<unknown>[]): void {
  for (const script of scripts) script.catch(() => undefined);
}
