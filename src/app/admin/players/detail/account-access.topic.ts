import { computed, inject } from '@angular/core';

import { buildClubPlayerLeagueMembershipId } from '../../../core/data/collections';
import { injectDataService } from '../../../core/data/lazy-data-service';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { ClubPlayer, ClubPlayerLeagueMembership } from '../../../core/data/people/club-player.record';
import { isPlayerPoolDivisionId, getLeagueIdFromDivisionId, placeOf } from '../../../core/names/competition-id.rules';
import { nowText } from '../../../core/tools/time';
import { ClubJoinRequestService } from '../../../core/joining/club-join-request.service';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import { DialogsService } from '../../../shared/dialogs.service';
import type { ClubDataTopic } from '../club/club-data.topic';
import type { PlayerDirectoryItem } from '../people/directory.rules';
import type { DirectoryTopic } from '../people/directory.topic';
import { currentPlaces } from '../people/memberships.rules';
import { peopleTexts } from '../people/people.texts';
import { failureWords, type PlayersHost } from '../players-host';

export type AccountAccessTopic = ReturnType<typeof accountAccessTopic>;

interface Around {
  readonly host: PlayersHost;
  readonly club: ClubDataTopic;
  readonly directory: DirectoryTopic;
  readonly closeDetails: () => void;
  /** Reloads the join requests, because a separated account gets its request back. */
  readonly loadRequests?: () => void;
}

/** Disables, reactivates and deletes players, and separates accounts from cards. */
export function accountAccessTopic({ host, club, directory, closeDetails, loadRequests }: Around) {
  const { context, language, isSaving, setError, save } = host;
  const memberships = inject(DivisionMembershipService);
  const rosters = inject(SeasonRosterService);
  const dialogs = inject(DialogsService);
  const joining = inject(ClubJoinRequestService);
  const dataService = injectDataService();
  const texts = computed(() => peopleTexts[language()]);

  function mayManage(isAllowed: boolean): boolean {
    if (!isAllowed) setError(texts().disablePermissionDenied);
    return isAllowed;
  }

  const runningPlaces = (item: PlayerDirectoryItem) =>
    currentPlaces(directory.placesOf(item), directory.competition()).filter(
      ({ leagueStatus }) => leagueStatus === 'active' || leagueStatus === 'substitute',
    );

  /** The person's memberships in all their leagues, from the card, the places and the stored memberships. */
  function getClubPlayerLeagueMembershipsForAccountState(
    item: PlayerDirectoryItem,
    card: ClubPlayer,
  ): ClubPlayerLeagueMembership[] {
    const now = nowText();
    const inLeague = (leagueId: string): ClubPlayerLeagueMembership => ({
      id: buildClubPlayerLeagueMembershipId(card.id, leagueId),
      clubId: card.clubId,
      clubPlayerId: card.id,
      leagueId,
      userId: card.userId,
      status: 'active',
      joinedAt: now,
      createdAt: now,
      updatedAt: now,
    });
    const found = [
      ...card.activeLeagueIds.map(inLeague),
      ...runningPlaces(item).map(({ divisionId, leagueStatus, createdAt = now }) => ({
        ...inLeague(getLeagueIdFromDivisionId(divisionId)),
        placement: leagueStatus === 'substitute' ? ('substitute' as const) : ('division' as const),
        seasonId: placeOf(divisionId)?.seasonId,
        divisionId: isPlayerPoolDivisionId(divisionId) ? undefined : divisionId,
        joinedAt: createdAt,
        createdAt,
      })),
      ...club.leagueMemberships().filter((one) => one.clubPlayerId === card.id && one.status === 'active'),
    ];
    return [...new Map(found.map((membership) => [membership.leagueId, membership])).values()];
  }

  async function setEnabled(item: PlayerDirectoryItem, enabled: boolean, failed: string): Promise<void> {
    const card = club.cards().find(({ id }) => id === item.clubPlayerId);
    if (!card) throw new Error(failed);
    const placeIds = runningPlaces(item)
      .filter(({ divisionId }) => !isPlayerPoolDivisionId(divisionId))
      .map(({ id }) => id);
    const leagues = getClubPlayerLeagueMembershipsForAccountState(item, card);
    const data = await dataService();
    const changed = await data.setClubPlayerAccountEnabled({ clubPlayer: card, memberships: leagues, enabled });
    const accountStatus = !enabled ? 'inactive' : changed.accountStatus === 'active' ? 'active' : 'local';
    memberships.updateLoadedMembersAccountSettings(placeIds, { accountStatus });
  }

  /** Asks for confirmation. Also shows the email address, because several players can have the same name. */
  const ask = (
    question: (name: string) => string,
    { called, email }: PlayerDirectoryItem,
    warning: string,
    confirm: string,
  ) =>
    dialogs.confirm({
      heading: question(called),
      message: [email, warning].filter(Boolean).join('\n'),
      confirm,
      cancel: context().labels.getPlayerDirectoryCancelLabel(),
      destructive: true,
      cssClass: 'player-remove-alert',
    });

  const accountOf = ({ clubPlayerId }: PlayerDirectoryItem): string | undefined =>
    club.cards().find(({ id, accountStatus }) => id === clubPlayerId && accountStatus === 'active')?.userId;

  return {
    canSeparateAccount: (item: PlayerDirectoryItem): boolean =>
      context().canEditPlayers() && accountOf(item) !== undefined,

    /** Separates an account from a card that it was linked to by mistake. */
    async separateAccount(item: PlayerDirectoryItem): Promise<void> {
      const { separateQuestion, separateWarning, separate, separated, separateFailed } = texts();
      const [playerId, userId] = [item.clubPlayerId, accountOf(item)];
      if (isSaving() || !playerId || !userId) return;
      if (!(await ask(separateQuestion, item, separateWarning(item.displayName), separate))) return;
      await save(
        async () => {
          await joining.separateAccount(playerId, userId);
          loadRequests?.();
          return separated(item.displayName);
        },
        failureWords(() => separateFailed),
      );
    },

    /** The player's place in a locked roster of the selected league. A disabled player leaves a gap there. */
    fixedPlaceOf(item: PlayerDirectoryItem): DivisionMember | undefined {
      const season = context().activeSeason();
      if (!rosters.getRosterLockState(season).locked) return undefined;
      return runningPlaces(item).find(
        ({ divisionId, leagueStatus, seasonRosterExit }) =>
          leagueStatus === 'active' && !seasonRosterExit && placeOf(divisionId)?.seasonId === season?.id,
      );
    },

    /** Disables the player after a confirmation. Returns whether the player was disabled. */
    async removeDirectoryPlayer(item: PlayerDirectoryItem): Promise<boolean> {
      if (isSaving() || !mayManage(context().canManageDisabledPlayers())) return false;
      const { disableQuestion, disableWarning, wasDisabled, disableFailed } = texts();
      if (!(await ask(disableQuestion, item, disableWarning, context().labels.getPlayerDirectoryRemoveLabel())))
        return false;
      return save(
        async () => {
          await setEnabled(item, false, disableFailed);
          return wasDisabled(item.displayName);
        },
        failureWords(() => disableFailed),
      );
    },

    async reactivateDisabledPlayer(item: PlayerDirectoryItem): Promise<void> {
      if (isSaving() || !mayManage(context().canManageDisabledPlayers())) return;
      const { reactivated, reactivatedInPlace, reactivateFailed } = texts();
      await save(
        async () => {
          await setEnabled(item, true, reactivateFailed);
          closeDetails();
          return (runningPlaces(item).length > 0 ? reactivatedInPlace : reactivated)(item.displayName);
        },
        failureWords(() => reactivateFailed),
      );
    },

    /** Deletes a disabled player from the selected league. The player's card remains, and stays disabled. */
    async deleteDisabledPlayerPermanently(item: PlayerDirectoryItem): Promise<void> {
      if (isSaving() || !mayManage(context().canPermanentlyDeletePlayers())) return;
      const { deleteQuestion, deleteWarning, deleted, deleteFailed } = texts();
      if (!(await ask(deleteQuestion, item, deleteWarning, context().labels.getPlayerDirectoryDeletePermanentLabel())))
        return;
      await save(
        async () => {
          const placeId = item.currentLeagueMemberId;
          if (!placeId) throw new Error(deleteFailed);
          const data = await dataService();
          await data.changeRecords(async (records) => {
            const place = await records.place(placeId);
            if (place) records.removePlace(place);
          });
          memberships.removeLocalMember(placeId);
          closeDetails();
          return deleted(item.displayName);
        },
        failureWords(() => deleteFailed),
      );
    },
  };
}
