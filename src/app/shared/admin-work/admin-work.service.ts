import { computed, effect, inject, Injectable, signal, untracked, type Signal } from '@angular/core';

import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { ClubJoinRequestService } from '../../core/joining/club-join-request.service';
import { mayOpenSection } from '../../core/rights/admin-permissions.rules';
import { adminRights } from '../../core/rights/admin-rights';
import { ClubContextService } from '../../core/selection/club-context.service';
import { injectClubLeagues } from '../../core/selection/club-leagues';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { TrainingService } from '../../domain/training/training.service';
import { OpenReportsService } from './open-reports.service';
import { waitingMatches } from './waiting-matches';

/** The sections of the dashboard with tasks for an admin. */
export const workSections = ['matches', 'players', 'training', 'chat'] as const;
export type WorkSection = (typeof workSections)[number];

/**
 * Counts the open tasks of an admin in the selected league and its club: matches that need a decision, requests to join
 * the club or a class, and reported messages. Used by the tab, the dashboard's menu and its overview.
 */
@Injectable({ providedIn: 'root' })
export class AdminWorkService {
  private readonly leagues = inject(LeagueContextService);
  private readonly selectedClub = inject(ClubContextService).selectedClub;
  private readonly leagueData = inject(LeagueDataSyncService);
  private readonly joining = inject(ClubJoinRequestService);
  private readonly training = inject(TrainingService);
  private readonly reports = inject(OpenReportsService);
  private readonly reader = inject(FirebaseReadService);

  private readonly clubId = computed(() => this.selectedClub()?.id ?? '');
  private readonly leagueId = computed(() => this.leagues.selectedLeague()?.id ?? '');
  private readonly clubLeagues = injectClubLeagues();
  private readonly rights = adminRights();
  /** The sections that the user may open. Tasks of other sections are not counted. */
  readonly sections = computed(
    () => {
      const hasLeague = this.leagueId() !== '' || this.clubLeagues().length > 0;
      const club = { hasLeague, visualSettingsEnabled: false };
      return workSections.filter((section) => mayOpenSection(section, this.rights(), club));
    },
    { equal: (a, b) => a.join() === b.join() },
  );

  private readonly matches = waitingMatches(
    this.leagueId,
    computed(() => this.sections().includes('matches')),
  );

  /** The number of tasks in each section. Undefined until they are counted. */
  readonly counts = computed((): Readonly<Record<WorkSection, number | undefined>> => {
    const clubId = this.clubId();
    const classRequests = this.training.getPendingRequestsForClub(clubId).length;
    return {
      matches: this.matches(),
      players: this.joining.waitingByClub().get(clubId),
      training: this.training.knowsPendingRequests(clubId) ? classRequests : undefined,
      chat: this.reports.countByLeague().get(this.leagueId()),
    };
  });
  readonly total = computed(() => this.sections().reduce((sum, section) => sum + (this.counts()[section] ?? 0), 0));

  private readonly recounts = signal(0);

  constructor() {
    const notLoaded = new Set<string>();
    // Errors are ignored here and below: each section shows its own when it opens.
    const readJoinRequests = (id: string) =>
      this.joining.listClubJoinRequests(id).then(
        () => notLoaded.delete(id),
        () => notLoaded.add(id),
      );
    const openClubId = computed(() => (this.canRead('players', this.clubId()) ? this.clubId() : ''));
    effect((onCleanup) => {
      const clubId = openClubId();
      const changed = () => void readJoinRequests(clubId);
      if (clubId) onCleanup(untracked(() => this.reader.followClubJoinRequests({ clubId }, changed)));
    });
    this.follow('players', openClubId, (id) => notLoaded.has(id) && readJoinRequests(id));
    this.follow('training', this.clubId, (id) => this.training.ensurePendingRequestSubscription(id));
    this.follow('chat', this.leagueId, (id) => this.reports.count(id).catch(() => undefined));
  }

  /** Counts the tasks again that have no listener. */
  recount(): void {
    this.recounts.update((times) => times + 1);
  }

  /** Whether the league's own data has loaded. The tasks are counted after that. */
  private isLeagueRead(): boolean {
    return this.leagueId() === '' || this.leagueData.hasLeagueLoaded(this.leagueId());
  }

  private canRead(section: WorkSection, id: string): boolean {
    return id !== '' && this.isLeagueRead() && this.sections().includes(section);
  }

  private follow(section: WorkSection, id: Signal<string>, ask: (id: string) => unknown): void {
    effect(() => {
      this.recounts();
      const asked = id();
      if (this.canRead(section, asked)) untracked(() => ask(asked));
    });
  }
}
