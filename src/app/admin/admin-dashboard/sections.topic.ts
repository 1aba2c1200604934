import { computed, inject, linkedSignal, signal, type Signal } from '@angular/core';
import { Router } from '@angular/router';

import type { League } from '../../core/data/leagues/league.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { sessionKeep } from '../../core/tools/storage';
import { fallbackSections, type AdminSectionKey } from '../../core/rights/admin-permissions.rules';
import type { WaitingWanted, WaitingWork } from '../shared/admin-dashboard-context';
import { shownSections } from './navigation.rules';

/** The query of the page's address: notifications and mails lead to the requests that they tell of. */
export interface DashboardQuery {
  readonly section: string | undefined;
  readonly requestId: string | undefined;
}

interface Surroundings {
  readonly query: Signal<DashboardQuery>;
  readonly availableLeagues: Signal<readonly League[]>;
  readonly canAccess: (key: string) => boolean;
  readonly tellRefusal: () => void;
  readonly scrollToTop: () => void;
}

/** The sections to which an address may lead. */
const askedSections = ['training', 'players'] as const;

/** Mails about people who would like to join name no request, if they are older. */
const wantedBy = ({ section, requestId }: DashboardQuery): WaitingWanted | undefined =>
  section === 'players' || (section === 'training' && requestId) ? { requestId } : undefined;

const keptSectionKey = 'tovalo-dashboard-section';

/** The next start of the dashboard in this tab begins with this section. */
export const keepSection = (section: string): void => sessionKeep.keep(keptSectionKey, section);

function takeKeptSection(): AdminSectionKey | undefined {
  const kept = sessionKeep.read(keptSectionKey);
  sessionKeep.keep(keptSectionKey, undefined);
  return shownSections.find((shown) => shown === kept);
}

/** Which section is open, and the ways to another one. */
export function sectionsTopic({ query, availableLeagues, canAccess, tellRefusal, scrollToTop }: Surroundings) {
  const leagues = inject(LeagueContextService);
  const router = inject(Router);
  const adminMobileMenuOpenSignal = signal(false);
  const closeAdminMobileMenu = () => adminMobileMenuOpenSignal.set(false);

  const firstSection = takeKeptSection() ?? 'overview';
  const selectedSectionSignal = linkedSignal<DashboardQuery, AdminSectionKey>({
    source: query,
    computation: ({ section }, previous) =>
      askedSections.find((asked) => asked === section) ?? previous?.value ?? firstSection,
  });
  /** The open section begins with those who wait there. */
  const waitingWanted = linkedSignal<DashboardQuery, WaitingWanted | undefined>({
    source: query,
    computation: (asked, previous) => wantedBy(asked) ?? previous?.value,
  });
  const getFirstAccessibleAdminSection = () => fallbackSections.find(canAccess);
  /** Whoever may not see what was chosen gets the first section that is theirs, as long as there is one. */
  const selectedSection = computed(() => {
    const chosen = selectedSectionSignal();
    return canAccess(chosen) ? chosen : (getFirstAccessibleAdminSection() ?? chosen);
  });

  function showFromTop(): void {
    closeAdminMobileMenu();
    setTimeout(scrollToTop);
  }

  function selectSection(key: string): void {
    const section = shownSections.find((shown) => shown === key);
    if (!section || !canAccess(section)) return tellRefusal();
    selectedSectionSignal.set(section);
    waitingWanted.set(undefined);
    // An address that still asked for the old section would not lead there a second time.
    if (query().section) void router.navigate(['/app/admin'], { replaceUrl: true });
    showFromTop();
  }

  function openWaitingWork(section: WaitingWork['section'], wanted: WaitingWanted = {}): void {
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
    openWaitingWork: (section: WaitingWork['section']): void => openWaitingWork(section),
    openRosters: (): void => openWaitingWork('players', { rosters: true }),
    waitingWanted: waitingWanted.asReadonly(),
    selectAdminLeagueFromOverview,
  };
}
