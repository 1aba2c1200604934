import { computed, inject, linkedSignal, signal, type Signal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import type { ClubAccountMember } from '../../core/data/clubs/club-account.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { injectDataService } from '../../core/data/lazy-data-service';
import { known, liveAnswer, LoadFailure, type LiveSource } from '../../core/data/live-records';
import type { ClubPlayer } from '../../core/data/people/club-player.record';
import type { UserProfile } from '../../core/data/people/user-profile.record';
import { isRealUserId } from '../../core/names/person-id.rules';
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
import { AdminAuditService } from '../shared/admin-audit.service';
import { disabledPeople } from '../shared/disabled-people.rules';
import {
  buildActiveAccountDirectory,
  buildCandidates,
  buildLeagueAdmins,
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
interface DirectoryReading {
  readonly clubId: string;
  readonly answered: ClubDirectory | undefined;
}
const emptyDirectory: ClubDirectory = { members: [], profiles: new Map(), accounts: [], disabled: new Set() };

export type LeagueAdminsTopic = ReturnType<typeof leagueAdminsTopic>;

/** Lists, promotes and removes the admins of the club's leagues. */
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

  /** The number of retries. Incrementing it repeats the failed queries. */
  const tries = signal(0);
  const clubId = computed(() => (currentUser() ? (selectedClub()?.id ?? '') : ''));
  const ofClub = <T>(follow: (clubId: string) => LiveSource<T, Error>) =>
    liveAnswer(() => {
      tries();
      return clubId() ? follow(clubId()) : undefined;
    });
  const members = ofClub(read.followClubAccountMembers);
  const cards = ofClub<readonly ClubPlayer[]>(
    (id) =>
      (...callbacks) =>
        read.followClubPlayers([id], ...callbacks),
  );
  /** The users whose profiles are loaded. Only admins: the other people's cards have enough data. */
  const adminIds = computed(
    () => {
      const userIds = known(members())?.map(({ userId }) => userId);
      const all = userIds && [selectedClub()?.ownerUserId, ...userIds];
      return all && [...new Set(all.filter(isRealUserId).map((id) => id.trim()))];
    },
    { equal: (a, b) => a?.join() === b?.join() },
  );
  const profiles = liveAnswer(() => {
    const ids = adminIds();
    return ids && read.followUserProfiles(ids);
  });

  const answered = computed((): ClubDirectory | undefined => {
    const [found, players, people] = [known(members()), known(cards()), known(profiles())];
    if (!found || !players || !people) return undefined;
    const byId = new Map(people.map((profile) => [profile.id, profile]));
    return {
      members: found,
      profiles: byId,
      accounts: buildActiveAccountDirectory(players, byId),
      disabled: disabledPeople(players),
    };
  });
  /** Keeps the club's last directory while the profile of a new admin is loading. */
  const directory = linkedSignal<DirectoryReading, ClubDirectory>({
    source: () => ({ clubId: clubId(), answered: answered() }),
    computation: (now, before) =>
      now.answered ?? (before?.source.clubId === now.clubId ? before.value : undefined) ?? emptyDirectory,
  }).asReadonly();
  const error = linkedSignal<string, string | null>({ source: clubId, computation: () => null });
  const whyNotLoaded = computed(() => {
    const failed = [members(), cards(), profiles()].find((answer) => answer instanceof LoadFailure);
    return failed?.reason ?? null;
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
  /** False while the admins are loading: some may be missing, and appear as candidates instead. */
  const isDirectoryRead = computed(() => !clubId() || directory() !== emptyDirectory);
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

  const { busy: saving, run } = oneAtATime(error, clubId);
  const dialogOpen = linkedSignal({ source: clubId, computation: () => false });
  const chosenId = linkedSignal({ source: clubId, computation: () => '' });
  const selectedCandidate = computed(() => leagueAdminCandidateItems().find(({ userId }) => userId === chosenId()));
  const mayManage = computed(() => access.role() === 'super_admin' && clubId() !== '' && !saving());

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
    const isDone = await run(async () => {
      const entry = audit.entryOf({
        action: 'league_admin.promoted',
        entityType: 'user',
        entityId: userId,
        entityLabel: displayName,
        targetUserId: userId,
        targetUserName: displayName,
        before: null,
        after: { role: 'club_admin' },
        metadata: { playerId, clubId: club.id, scope: 'club' },
      });
      const member: ClubAccountMember = {
        clubId: club.id,
        userId,
        role: 'club_admin',
        status: 'active',
        invitedEmail: email || undefined,
        invitedAt: now,
        joinedAt: now,
      };
      await (await dataService()).upsertClubAccountMember(member, playerId, entry);
    }, texts().notPromoted);
    if (isDone) closeLeagueAdminPromotionModal();
  }

  const canDemoteLeagueAdmin = ({ role }: LeagueAdminDirectoryItem): boolean =>
    access.role() === 'super_admin' && role === 'league_admin' && !saving();

  function confirmDemoteLeagueAdmin({ userId, displayName }: LeagueAdminDirectoryItem): Promise<boolean> {
    const isPlayer = known(cards())?.some((card) => card.userId === userId);
    const { removeMessage, removeFromClubMessage } = texts();
    return dialogs.confirm({
      heading: texts().removeTitle,
      message: (isPlayer ? removeMessage : removeFromClubMessage)(displayName),
      cancel: texts().cancel,
      confirm: texts().remove,
      destructive: true,
    });
  }

  async function demoteLeagueAdmin(userId: string): Promise<void> {
    const club = selectedClub();
    const row = leagueAdminDirectoryItems().find((item) => item.userId === userId);
    if (!selectedLeague() || !club || !row || !canDemoteLeagueAdmin(row)) return;
    if (!(await confirmDemoteLeagueAdmin(row)) || selectedClub()?.id !== club.id || saving()) return;
    await run(async () => {
      const entry = audit.entryOf({
        action: 'league_admin.demoted',
        entityType: 'user',
        entityId: userId,
        entityLabel: row.displayName,
        targetUserId: userId,
        targetUserName: row.displayName,
        before: { role: 'league_admin' },
        after: { role: 'player' },
        metadata: { clubId: club.id, scope: 'club' },
      });
      const leagues = filterLeaguesByClub(availableLeagues(), club.id).map(({ id }) => id);
      await (await dataService()).deleteClubAccountMember(club.id, userId, entry, leagues);
    }, texts().notRemoved);
  }

  return {
    leagueAdminDirectoryItems,
    leagueAdminCandidateItems,
    isDirectoryRead,
    readAdmins: (): void => tries.update((count) => count + 1),
    saving,
    error: error.asReadonly(),
    whyNotLoaded,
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
