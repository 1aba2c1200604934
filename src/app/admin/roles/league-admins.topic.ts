import { computed, effect, inject, linkedSignal, signal, untracked, type Signal } from '@angular/core';

import { longestChange, storedWithin } from '../../core/connection/being-stored';
import { failureText } from '../../core/connection/failure-text';
import { judgeFailure } from '../../core/connection/failure.rules';
import type { ClubAccountMember } from '../../core/data/clubs/club-account.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { injectDataService } from '../../core/data/lazy-data-service';
import type { UserProfile } from '../../core/data/people/user-profile.record';
import type { AdminAuditEntry } from '../../core/data/people/user.writes';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { filterLeaguesByClub } from '../../core/selection/league-club.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { nowText } from '../../core/tools/time';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import { DialogsService } from '../../shared/dialogs.service';
import { AdminAuditService, type AdminAction } from '../shared/admin-audit.service';
import { LastShownService } from '../shared/last-shown.service';
import {
  buildActiveAccountDirectory,
  buildCandidates,
  buildLeagueAdmins,
  disabledPeople,
  isRealUserId,
  type ActiveAccountDirectoryEntry,
  type LeagueAdminDirectoryItem,
} from './league-admins.rules';
import type { RolesTexts } from './roles.texts';

interface ClubDirectory {
  readonly members: readonly ClubAccountMember[];
  readonly profiles: ReadonlyMap<string, UserProfile>;
  readonly accounts: readonly ActiveAccountDirectoryEntry[];
  readonly disabled: ReadonlySet<string>;
}
const nobody: ClubDirectory = { members: [], profiles: new Map(), accounts: [], disabled: new Set() };

export type LeagueAdminsTopic = ReturnType<typeof leagueAdminsTopic>;

/** Who runs the club's leagues beside its owner. */
export function leagueAdminsTopic(texts: Signal<RolesTexts>) {
  const read = inject(FirebaseReadService);
  const dataService = injectDataService();
  const access = inject(GlobalAdminAccessService);
  const { selectedClub } = inject(ClubContextService);
  const { selectedLeague, availableLeagues } = inject(LeagueContextService);
  const { currentUser } = inject(CurrentUserService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const divisionMembers = inject(DivisionMembershipService);
  const audit = inject(AdminAuditService);
  const dialogs = inject(DialogsService);
  const lastShown = untracked(inject(LastShownService).ofUser);
  const isConfigured = read.isConfigured();

  const directoryKey = computed(() => {
    const [club, user] = [selectedClub(), currentUser()];
    return club && user && isConfigured ? `club-users:${club.id}:${user.id}` : '';
  });
  const directory = linkedSignal<string, ClubDirectory>({
    source: directoryKey,
    computation: (key) => (lastShown.get(key) as ClubDirectory | undefined) ?? nobody,
  });
  const error = linkedSignal<string, string | null>({ source: directoryKey, computation: () => null });
  const whyUnread = linkedSignal<string, string | null>({ source: directoryKey, computation: () => null });
  /** Shown from the last visit: nobody's role changes before it is known how things stand now. */
  const isOld = linkedSignal({ source: directoryKey, computation: (key) => lastShown.has(key) });

  const isReading = linkedSignal({ source: directoryKey, computation: () => false });

  async function loadClubAccountDirectory(clubId: string): Promise<void> {
    if (!isConfigured) return;
    const key = directoryKey();
    whyUnread.set(null);
    isReading.set(true);
    try {
      // What was changed here just before the section was left may still be on its way.
      if (isOld()) await storedWithin(longestChange);
      const [members, players] = await Promise.all([
        read.getClubAccountMembers(clubId),
        read.getClubPlayersForClub(clubId),
      ]);
      // What the club knows of its players stands on their cards.
      const userIds = [selectedClub()?.ownerUserId, ...members.map(({ userId }) => userId)];
      const known = [...new Set(userIds.filter(isRealUserId).map((id) => id.trim()))];
      const profiles = new Map((await read.getUserProfilesByIds(known)).map((profile) => [profile.id, profile]));
      if (directoryKey() !== key) return;
      directory.set({
        members,
        profiles,
        accounts: buildActiveAccountDirectory(players, profiles),
        disabled: disabledPeople(players),
      });
      lastShown.set(key, directory());
      isOld.set(false);
    } catch (failure) {
      console.error('Failed to load club account directory for roles section', failure);
      if (directoryKey() === key) whyUnread.set(failureText(failure, texts().adminsNotRead));
    } finally {
      if (directoryKey() === key) isReading.set(false);
    }
  }
  effect(() => {
    if (directoryKey()) untracked(() => void loadClubAccountDirectory(selectedClub()?.id ?? ''));
  });

  const playerDirectoryItems = computed(() => {
    const season = seasons.getActiveSeasonForLeague(selectedLeague()?.id ?? '');
    if (!season) return [];
    const pool = divisionMembers.getPlayerPoolDivisionIdForCurrentSeason();
    const places = [...divisions.getDivisionsForSeason(season.id).map(({ id }) => id), ...(pool ? [pool] : [])];
    return places.flatMap((id) =>
      divisionMembers.getMembersForDivision(id).map(({ userId, displayName, email }) => {
        const profile = directory().profiles.get(userId);
        return { userId, name: displayName || profile?.name || 'Player', email: email || profile?.email };
      }),
    );
  });
  /** Only then is it known who is no admin, and nobody comes in between any more. */
  const isDirectoryRead = computed(() => !isConfigured || directory() !== nobody);
  const leagueAdminDirectoryItems = computed(() =>
    buildLeagueAdmins({
      ...directory(),
      ownerUserId: selectedClub()?.ownerUserId,
      roster: playerDirectoryItems(),
      currentUser: currentUser(),
    }),
  );
  const leagueAdminCandidateItems = computed(() =>
    buildCandidates(directory().accounts, leagueAdminDirectoryItems(), currentUser()),
  );

  const saving = signal(false);
  const dialogOpen = signal(false);
  const chosenId = signal('');
  const selectedCandidate = computed(() => leagueAdminCandidateItems().find(({ userId }) => userId === chosenId()));
  const mayManage = computed(() => access.role() === 'super_admin' && isConfigured && !saving() && !isOld());

  /** One at a time; what failed is said where it was asked for. */
  async function manage(
    clubId: string,
    failed: string,
    work: (entry: AdminAuditEntry | undefined) => Promise<void>,
    action: AdminAction,
  ): Promise<boolean> {
    saving.set(true);
    error.set(null);
    try {
      await work(audit.entryOf(action));
      await loadClubAccountDirectory(clubId);
      return true;
    } catch (failure) {
      if (selectedClub()?.id === clubId) {
        error.set(failureText(failure, failed));
        // Another admin may have been quicker.
        if (judgeFailure(failure).kind === 'changed' || judgeFailure(failure).sentence)
          void loadClubAccountDirectory(clubId);
      }
      return false;
    } finally {
      saving.set(false);
    }
  }

  function closeLeagueAdminPromotionModal(): void {
    if (saving()) return;
    dialogOpen.set(false);
    chosenId.set('');
    error.set(null);
  }

  async function promoteSelectedLeagueAdmin(): Promise<void> {
    const [club, candidate] = [selectedClub(), selectedCandidate()];
    if (!selectedLeague() || !club || !candidate || !mayManage()) return;
    const { userId, displayName, email, playerId } = candidate;
    const now = nowText();
    const isDone = await manage(
      club.id,
      texts().notPromoted,
      async (entry) =>
        (await dataService()).upsertClubAccountMember(
          {
            clubId: club.id,
            userId,
            role: 'club_admin',
            status: 'active',
            invitedEmail: email || undefined,
            invitedAt: now,
            joinedAt: now,
          },
          playerId,
          entry,
        ),
      {
        action: 'league_admin.promoted',
        entityType: 'user',
        entityId: userId,
        entityLabel: displayName,
        targetUserId: userId,
        targetUserName: displayName,
        before: null,
        after: { role: 'club_admin' },
        metadata: { playerId, clubId: club.id, scope: 'club' },
      },
    );
    if (isDone) closeLeagueAdminPromotionModal();
  }

  const canDemoteLeagueAdmin = ({ role }: LeagueAdminDirectoryItem): boolean =>
    access.role() === 'super_admin' && role === 'league_admin' && !saving() && !isOld();

  const confirmDemoteLeagueAdmin = ({ displayName }: LeagueAdminDirectoryItem): Promise<boolean> =>
    dialogs.confirm({
      heading: texts().removeTitle,
      message: texts().removeMessage(displayName),
      cancel: texts().cancel,
      confirm: texts().remove,
      destructive: true,
    });

  async function demoteLeagueAdmin(userId: string): Promise<void> {
    const club = selectedClub();
    const row = leagueAdminDirectoryItems().find((item) => item.userId === userId);
    if (!selectedLeague() || !club || !row || !canDemoteLeagueAdmin(row)) return;
    if (!(await confirmDemoteLeagueAdmin(row)) || selectedClub()?.id !== club.id || saving()) return;
    await manage(
      club.id,
      texts().notRemoved,
      async (entry) => {
        const leagues = filterLeaguesByClub(availableLeagues(), club.id).map(({ id }) => id);
        return (await dataService()).deleteClubAccountMember(club.id, userId, entry, leagues);
      },
      {
        action: 'league_admin.demoted',
        entityType: 'user',
        entityId: userId,
        entityLabel: row.displayName,
        targetUserId: userId,
        targetUserName: row.displayName,
        before: { role: 'league_admin' },
        after: { role: 'player' },
        metadata: { clubId: club.id, scope: 'club' },
      },
    );
  }

  return {
    leagueAdminDirectoryItems,
    leagueAdminCandidateItems,
    isDirectoryRead,
    /** The admins are those of the last visit, or from before a change. */
    isRenewing: computed(() => isReading() && isDirectoryRead()),
    readAdmins: (): Promise<void> => loadClubAccountDirectory(selectedClub()?.id ?? ''),
    saving: saving.asReadonly(),
    error: error.asReadonly(),
    whyUnread: whyUnread.asReadonly(),
    dialogOpen: dialogOpen.asReadonly(),
    selectedCandidateUserId: computed(() => selectedCandidate()?.userId ?? ''),
    canOpenLeagueAdminPromotionModal: computed(() => mayManage() && leagueAdminCandidateItems().length > 0),
    canPromoteSelectedLeagueAdmin: computed(() => mayManage() && selectedCandidate() !== undefined),
    canDemoteLeagueAdmin,
    openLeagueAdminPromotionModal(): void {
      if (!mayManage() || leagueAdminCandidateItems().length === 0) return;
      chosenId.set('');
      error.set(null);
      dialogOpen.set(true);
    },
    closeLeagueAdminPromotionModal,
    onLeagueAdminCandidateChange: (userId: string): void => chosenId.set(userId),
    promoteSelectedLeagueAdmin,
    demoteLeagueAdmin,
  };
}
