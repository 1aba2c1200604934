import { computed, effect, inject, signal, untracked, type Signal } from '@angular/core';
import { Router } from '@angular/router';

import type { League } from '../../core/data/leagues/league.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { fallbackSections } from '../../core/rights/admin-permissions.rules';
import type { WorkSection } from '../../shared/admin-work/admin-work.service';
import { FocusService } from '../../shared/focus/focus.service';
import type { WaitingWanted, WantedInRosters } from '../shared/admin-dashboard-context';
import { shownSections, type ShownSection } from './navigation.rules';

/** The page's query parameters: the open section, and in links from notifications and emails a request in it. */
export interface DashboardQuery {
  readonly section: string | undefined;
  readonly requestId: string | undefined;
  /** Only links in emails name the club. */
  readonly clubId: string | undefined;
}

interface Surroundings {
  readonly query: Signal<DashboardQuery>;
  /** The section to show if the URL names none. */
  readonly firstSection: Signal<ShownSection>;
  readonly availableLeagues: Signal<readonly League[]>;
  readonly canAccess: (key: string) => boolean;
  readonly showRefusal: () => void;
  readonly scrollToTop: () => void;
}

/** The open section, and navigation to others. */
export function sectionsTopic({
  query,
  firstSection,
  availableLeagues,
  canAccess,
  showRefusal,
  scrollToTop,
}: Surroundings) {
  const leagues = inject(LeagueContextService);
  const { currentUser } = inject(CurrentUserService);
  const router = inject(Router);
  const focus = inject(FocusService);
  const adminMobileMenuOpenSignal = signal(false);
  const closeAdminMobileMenu = () => adminMobileMenuOpenSignal.set(false);

  const sectionOfUrl = computed(() => shownSections.find((shown) => shown === query().section) ?? firstSection());
  const getFirstAccessibleAdminSection = () => fallbackSections.find(canAccess);
  /** The section of the URL, or the first section that the user may open if that one isn't allowed. */
  const selectedSection = computed(() => {
    const section = sectionOfUrl();
    return canAccess(section) ? section : (getFirstAccessibleAdminSection() ?? section);
  });

  /** The section that the user has opened last from within the dashboard, and what it should show first. */
  const lastOpened = signal<{ readonly section: ShownSection; readonly wanted?: WaitingWanted } | undefined>(undefined);
  /** The open tasks, or the request, that the section should show first. */
  const waitingWanted = computed((): WaitingWanted | undefined => {
    const { section, requestId, clubId } = query();
    // Links in older emails about requests to join the club have no request id.
    if (requestId || (clubId && section === 'players')) return { requestId };
    const last = lastOpened();
    return last?.section === selectedSection() ? last.wanted : undefined;
  });

  function showFromTop(): void {
    closeAdminMobileMenu();
    focus.goToHeading();
    setTimeout(scrollToTop);
  }

  // "Back" opens another section, too.
  let lastSection = untracked(sectionOfUrl);
  effect(() => {
    if (sectionOfUrl() === lastSection) return;
    lastSection = sectionOfUrl();
    // A request scrolls to its own row.
    if (!query().requestId) untracked(showFromTop);
  });

  // If an admin loses the right to the open section, another one appears in its place. Tell them why.
  let lastOpen = '';
  effect(() => {
    const { section } = query();
    const place = `${currentUser()?.id} ${leagues.selectedLeague()?.id} ${section}`;
    const isOpen = section !== undefined && section === sectionOfUrl() && canAccess(section);
    const isLost = !isOpen && place === lastOpen;
    lastOpen = isOpen ? place : '';
    if (isLost && getFirstAccessibleAdminSection()) untracked(showRefusal);
  });

  const openSection = (section: ShownSection, replaceUrl: boolean) =>
    router.navigate(['/app/admin'], { queryParams: { section }, replaceUrl });

  function selectSection(key: string, wanted?: WaitingWanted): void {
    const section = shownSections.find((shown) => shown === key);
    if (!section || !canAccess(section)) return showRefusal();
    const isOpen = section === selectedSection();
    lastOpened.set({ section, wanted });
    void openSection(section, isOpen);
    if (isOpen) showFromTop();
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
    selectedSection,
    hasAnyVisibleAdminSection: () => shownSections.some(canAccess),
    selectSection: (key: string): void => selectSection(key),
    /** Opens the setup for the first league. The page looks the same, so "back" leaves it. */
    openFirstSetup: (): void => void openSection('setup', true),
    openWaitingWork: (section: WorkSection): void => selectSection(section, {}),
    openRosters: (wanted: WantedInRosters = 'divisions'): void => selectSection('players', { rosters: wanted }),
    waitingWanted,
    selectAdminLeagueFromOverview,
  };
}
