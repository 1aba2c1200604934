import { computed, DestroyRef, effect, inject, linkedSignal, signal, type Signal } from '@angular/core';
import { Router } from '@angular/router';

import type { League } from '../../core/data/leagues/league.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { safeSessionStorage } from '../../core/tools/storage';
import { fallbackSections } from '../../core/rights/admin-permissions.rules';
import type { WorkSection } from '../../shared/admin-work/admin-work.service';
import { FocusService } from '../../shared/focus/focus.service';
import type { WaitingWanted } from '../shared/admin-dashboard-context';
import { shownSections, type ShownSection } from './navigation.rules';

/** The page's query parameters. With them, links in notifications and emails open a section or a request. */
export interface DashboardQuery {
  readonly section: string | undefined;
  readonly requestId: string | undefined;
}

interface Surroundings {
  readonly query: Signal<DashboardQuery>;
  readonly availableLeagues: Signal<readonly League[]>;
  readonly canAccess: (key: string) => boolean;
  readonly showRefusal: () => void;
  readonly scrollToTop: () => void;
}

/** The sections that links can open. */
const linkedSections = ['training', 'players', 'setup'] as const;

/** Returns what a link asks to see first. Links in older emails about requests to join the club have no request id. */
const wantedBy = ({ section, requestId }: DashboardQuery): WaitingWanted | undefined =>
  section === 'players' || (requestId && section !== undefined) ? { requestId } : undefined;

/** Storage key of the open section, which opens again after a reload. */
const storedSectionKey = 'tovalo-dashboard-section';

/** The open section, and navigation to others. */
export function sectionsTopic({ query, availableLeagues, canAccess, showRefusal, scrollToTop }: Surroundings) {
  const leagues = inject(LeagueContextService);
  const router = inject(Router);
  const focus = inject(FocusService);
  const adminMobileMenuOpenSignal = signal(false);
  const closeAdminMobileMenu = () => adminMobileMenuOpenSignal.set(false);

  const storedSection = safeSessionStorage.read(storedSectionKey);
  const firstSection = shownSections.find((shown) => shown === storedSection) ?? 'overview';
  const selectedSectionSignal = linkedSignal<DashboardQuery, ShownSection>({
    source: query,
    computation: ({ section }, previous) =>
      linkedSections.find((asked) => asked === section) ?? previous?.value ?? firstSection,
  });
  /** The open tasks, or the request, that the section should show first. */
  const waitingWanted = linkedSignal<DashboardQuery, WaitingWanted | undefined>({
    source: query,
    computation: (asked, previous) => wantedBy(asked) ?? previous?.value,
  });
  const getFirstAccessibleAdminSection = () => fallbackSections.find(canAccess);
  /** The chosen section, or the first section that the user may open if the chosen one isn't allowed. */
  const selectedSection = computed(() => {
    const chosen = selectedSectionSignal();
    return canAccess(chosen) ? chosen : (getFirstAccessibleAdminSection() ?? chosen);
  });

  effect(() => safeSessionStorage.write(storedSectionKey, selectedSectionSignal()));
  inject(DestroyRef).onDestroy(() => safeSessionStorage.remove(storedSectionKey));

  function showFromTop(): void {
    closeAdminMobileMenu();
    focus.goToHeading();
    setTimeout(scrollToTop);
  }

  function selectSection(key: string): void {
    const section = shownSections.find((shown) => shown === key);
    if (!section || !canAccess(section)) return showRefusal();
    selectedSectionSignal.set(section);
    waitingWanted.set(undefined);
    // Remove the old section from the URL. Otherwise the same link would not work a second time.
    if (query().section) void router.navigate(['/app/admin'], { replaceUrl: true });
    showFromTop();
  }

  function openWaitingWork(section: WorkSection, wanted: WaitingWanted = {}): void {
    selectSection(section);
    if (selectedSection() === section) waitingWanted.set(wanted);
  }

  function selectAdminLeagueFromOverview(leagueId: string): void {
    const league = availableLeagues().find(({ id, active }) => id === leagueId && active !== false);
    if (!league || league.id === leagues.selectedLeague()?.id) return;
    leagues.selectLeague(league);
    showFromTop();
  }

  return {
    adminMobileMenuOpen: adminMobileMenuOpenSignal.asReadonly(),
    toggleAdminMobileMenu: () => adminMobileMenuOpenSignal.update((open) => !open),
    closeAdminMobileMenu,
    selectedSectionSignal,
    selectedSection,
    hasAnyVisibleAdminSection: () => shownSections.some(canAccess),
    selectSection,
    openWaitingWork: (section: WorkSection): void => openWaitingWork(section),
    openRosters: (): void => openWaitingWork('players', { rosters: true }),
    waitingWanted: waitingWanted.asReadonly(),
    selectAdminLeagueFromOverview,
  };
}
