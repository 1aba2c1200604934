import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, effect, inject, input, linkedSignal, output, signal, untracked } from '@angular/core';

import { clock } from '../../core/tools/clock';
import { departure } from '../../core/tools/whereabouts';
import { getEffectiveClubInviteStatus } from '../../core/data/clubs/club-invite.record';
import type { PlayerInvite } from '../../core/data/clubs/player-invite.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { InLanguages } from '../../core/language/app-language';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { PhrasePipe } from '../../i18n/static-ui/phrase.pipe';
import { AdminSectionTabsComponent } from '../../shared/admin-section-tabs.component';
import { DialogsService } from '../../shared/dialogs.service';
import { LoadFailedComponent } from '../../shared/load-failed.component';
import { ValueDirective } from '../../shared/value.directive';
import type { AdminDashboardContext, WaitingWanted } from '../shared/admin-dashboard-context';
import { ReadAgainComponent } from '../shared/read-again.component';
import { LeagueRankingDialogComponent } from '../shared/ranking/league-ranking-dialog.component';
import { AccountsTabComponent } from './accounts/accounts-tab.component';
import { clubInvitesTopic } from './accounts/club-invites.topic';
import { clubDataTopic } from './club/club-data.topic';
import { BulkImportDialogComponent } from './creation/bulk-import-dialog.component';
import { bulkImportTopic } from './creation/bulk-import.topic';
import { PlayerCreateDialogComponent } from './creation/player-create-dialog.component';
import { playerCreationTopic } from './creation/player-creation.topic';
import { accountAccessTopic } from './detail/account-access.topic';
import { PlayerDetailDialogComponent } from './detail/player-detail-dialog.component';
import { playerDetailTopic } from './detail/player-detail.topic';
import type { PlayerDirectoryItem } from './people/directory.rules';
import { directoryTopic } from './people/directory.topic';
import { peopleTexts } from './people/people.texts';
import { playersHost } from './players-host';
import { rankingDialogTopic } from './ranking/ranking-dialog.topic';
import { JoinResolutionDialogComponent } from './requests/join-resolution-dialog.component';
import { joinRequestsTopic } from './requests/join-requests.topic';
import { RequestsTabComponent } from './requests/requests-tab.component';
import { DirectoryPaneComponent } from './roster/directory-pane.component';
import { DivisionsPaneComponent } from './roster/divisions-pane.component';
import { rosterListsTopic } from './roster/roster-lists.topic';
import { rosterLockTopic } from './roster/roster-lock.topic';
import { rosterMovesTopic } from './roster/roster-moves.topic';
import { rosterTexts } from './roster/roster.texts';
import { SeasonExitDialogComponent } from './roster/season-exit-dialog.component';
import { seasonExitTopic } from './roster/season-exit.topic';

const tabs = ['roster', 'accounts', 'requests'] as const;
type WorkspaceTab = (typeof tabs)[number];

const tabLabels: InLanguages<Readonly<Record<WorkspaceTab, string>>> = {
  'pt-PT': { roster: 'Roster', accounts: 'Contas & Convites', requests: 'Pedidos de Entrada' },
  'en-GB': { roster: 'Roster', accounts: 'Accounts & Invites', requests: 'Join requests' },
  'es-ES': { roster: 'Roster', accounts: 'Cuentas e invitaciones', requests: 'Solicitudes de entrada' },
};

/** The players of the club: rosters, accounts and invites, and join requests. */
@Component({
  selector: 'app-admin-players-section',
  imports: [
    PhrasePipe,
    AccountsTabComponent,
    AdminSectionTabsComponent,
    BulkImportDialogComponent,
    DirectoryPaneComponent,
    DivisionsPaneComponent,
    JoinResolutionDialogComponent,
    LeagueRankingDialogComponent,
    LoadFailedComponent,
    NgTemplateOutlet,
    PlayerCreateDialogComponent,
    PlayerDetailDialogComponent,
    ReadAgainComponent,
    RequestsTabComponent,
    SeasonExitDialogComponent,
    ValueDirective,
  ],
  templateUrl: './admin-players-section.component.html',
  styleUrl: './admin-players-section.component.css',
})
export class AdminPlayersSectionComponent {
  readonly context = input.required<AdminDashboardContext>();
  readonly waitingWanted = input<WaitingWanted>();
  /** Emits when the rosters are locked and the admin wants to set up the calendar. */
  readonly calendarSetupRequested = output();

  private readonly read = inject(FirebaseReadService);
  private readonly leagues = inject(LeagueContextService);
  private readonly dialogs = inject(DialogsService);

  protected readonly club = clubDataTopic();
  protected readonly host = playersHost(this.club);
  protected readonly directory = directoryTopic(this.host, this.club);
  protected readonly lock = rosterLockTopic(this.host, () => this.calendarSetupRequested.emit());
  protected readonly lists = rosterListsTopic(this.host, this.directory, this.waitingWanted, () => {
    const { action, isReady } = this.lock.card();
    return action !== '' && isReady;
  });
  protected readonly exit = seasonExitTopic(this.host);
  protected readonly moves = rosterMovesTopic({
    host: this.host,
    club: this.club,
    directory: this.directory,
    lists: this.lists,
    lock: this.lock,
    leaveLockedRoster: this.exit.openSeasonExitModal,
  });
  private readonly around = {
    host: this.host,
    club: this.club,
    directory: this.directory,
    lists: this.lists,
    lock: this.lock,
    moves: this.moves,
  };
  protected readonly detail = playerDetailTopic(this.around);
  protected readonly access = accountAccessTopic({
    ...this.around,
    closeDetails: this.detail.closePlayerDetails,
    loadRequests: () => void this.requests.loadClubJoinRequests(),
  });
  protected readonly creation = playerCreationTopic(this.around);
  protected readonly bulkImport = bulkImportTopic(this.around);
  protected readonly invites = clubInvitesTopic(this.host, this.club, this.directory);
  protected readonly requests = joinRequestsTopic(this.host, this.club, this.directory);
  protected readonly ranking = rankingDialogTopic(this.host);

  private readonly chosenTab = linkedSignal<WaitingWanted | undefined, WorkspaceTab>({
    source: this.waitingWanted,
    computation: (wanted, previous) =>
      wanted?.rosters ? 'roster' : wanted ? 'requests' : (previous?.value ?? 'roster'),
  });
  /** Before the club has a league, only the join requests are shown. */
  protected readonly selectedTab = computed(() => (this.host.selectedLeague() ? this.chosenTab() : 'requests'));
  private readonly olderInvites = signal<readonly PlayerInvite[]>([]);
  protected readonly texts = computed(() => rosterTexts[this.host.language()]);
  protected readonly peopleTexts = computed(() => peopleTexts[this.host.language()]);
  protected readonly tabItems = computed(() => {
    const labels = tabLabels[this.host.language()];
    const counts: Readonly<Partial<Record<WorkspaceTab, number>>> = {
      accounts: this.olderInvites().filter((invite) => getEffectiveClubInviteStatus(invite, clock.now()) === 'pending')
        .length,
      requests: this.requests.pendingClubJoinRequests().length,
    };
    return tabs.map((id) => ({ id, label: labels[id], count: counts[id], waiting: id === 'requests' }));
  });
  protected readonly currentTitle = computed(() => tabLabels[this.host.language()][this.selectedTab()]);

  /** Where to show a loading error: in place of the list if the list is empty, or else above it. */
  protected readonly failedAt = computed((): 'list' | 'above' | undefined => {
    const [tab, hasFailed] = [this.selectedTab(), this.club.status() === 'failed'];
    if (!hasFailed && !(tab === 'roster' && this.lists.hasFailed())) return undefined;
    const hasList = tab === 'accounts' || (tab === 'roster' && this.lists.isInSight('players'));
    if (hasFailed && hasList && !this.club.hasPeople()) return 'list';
    const isShownBelow =
      (tab === 'requests' && this.requests.whyNotLoaded() !== null) ||
      (tab === 'roster' && this.lists.isInSight('divisions') && this.lists.failure() !== undefined);
    return isShownBelow ? undefined : 'above';
  });

  constructor() {
    const leagueId = computed(() => this.leagues.selectedLeague()?.id);
    effect(() => {
      leagueId();
      untracked(() => {
        void this.loadPlayerInvitesForCurrentLeague();
        this.ranking.openPendingLeagueRankingModalIfRequested();
      });
    });
    effect(() => {
      const wanted = this.waitingWanted()?.rosters;
      if (wanted === 'waiting players') untracked(this.lists.showWaitingPlayers);
      if (wanted === 'new player') untracked(this.creation.openPlayerCreateModal);
    });
    effect(() => {
      this.club.clubId();
      this.waitingWanted();
      untracked(() => void this.requests.loadClubJoinRequests());
    });
  }

  /** A warning if a disabled player still has places in locked rosters, or else "". */
  private stillPlays(item: PlayerDirectoryItem | undefined): string {
    const places = item && this.host.rights.canMovePlayers() ? this.access.fixedPlacesOf(item) : [];
    const where = new Intl.ListFormat(this.host.language()).format(places.map(this.directory.whereOf));
    return item && where ? this.exit.texts().stillPlays(item.displayName, where) : '';
  }
  protected readonly detailStillPlays = computed(() => {
    const item = this.detail.item();
    return item?.isGloballyDisabled ? this.stillPlays(item) : '';
  });

  /** The division of the open exit. Several exits can follow one another, in different leagues. */
  protected readonly exitWhere = computed(() => {
    const place = this.exit.exit()?.member;
    return place ? this.directory.whereOf(place) : '';
  });

  protected leaveRoster(item: PlayerDirectoryItem): void {
    const places = this.access.fixedPlacesOf(item);
    this.detail.closePlayerDetails();
    void this.exit.openSeasonExits(places, 'inactive');
  }

  protected async disable(item: PlayerDirectoryItem): Promise<void> {
    const hasLeft = departure();
    if (!(await this.access.removeDirectoryPlayer(item)) || hasLeft()) return;
    const message = this.stillPlays(item);
    const { leaveQuestion: heading, leave: confirm } = this.exit.texts();
    const cancel = this.host.labels().getPlayerDirectoryCancelLabel;
    if (message && (await this.dialogs.confirm({ heading, message, confirm, cancel }))) this.leaveRoster(item);
  }

  protected selectPlayersWorkspaceTabFromTabs(id: string): void {
    const tab = tabs.find((one) => one === id);
    if (!tab) return;
    this.chosenTab.set(tab);
    if (tab === 'requests') void this.requests.loadClubJoinRequests();
  }

  protected loadAgain(): void {
    if (this.club.status() === 'failed') this.club.retry();
    if (this.lists.hasFailed()) void this.lists.loadDivisions();
  }

  protected selectRosterConfigLeague(leagueId: string): void {
    const league = this.host.availableLeagues().find(({ id }) => id === leagueId);
    if (league) this.leagues.selectLeague(league);
  }

  /** Opens the details of a player whom a form or dialog mentions. */
  protected openConflictingPlayerDetails(player: PlayerDirectoryItem): void {
    this.creation.leaveForm();
    this.detail.openPlayerDetails(player);
  }

  protected openCardOfRequest(player: PlayerDirectoryItem): void {
    this.requests.closeClubJoinResolutionModal();
    this.detail.openPlayerDetails(player);
  }

  private async loadPlayerInvitesForCurrentLeague(): Promise<void> {
    const leagueId = this.leagues.selectedLeague()?.id;
    this.olderInvites.set([]);
    if (!leagueId) return;
    try {
      const found = await this.read.getPlayerInvitesForLeague(leagueId);
      if (this.leagues.selectedLeague()?.id === leagueId) this.olderInvites.set(found);
    } catch (error) {
      console.warn('Failed to load player invites', error);
    }
  }
}
