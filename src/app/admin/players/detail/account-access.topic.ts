import { computed, inject } from '@angular/core';

import { buildClubPlayerLeagueMembershipId } from '../../../core/data/collections';
import { rowsHaveCome } from '../../../core/connection/late-rows';
import { injectDataService } from '../../../core/data/lazy-data-service';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { isDisabledPlace, takesPlace } from '../../../core/data/competition/taken-places.rules';
import type { ClubPlayer, ClubPlayerLeagueMembership } from '../../../core/data/people/club-player.record';
import { isPlayerPoolDivisionId, getLeagueIdFromDivisionId, parentsOf } from '../../../core/names/competition-id.rules';
import { holderAmong } from '../../../core/names/one-person.rules';
import { emailKey } from '../../../core/names/text-keys';
import { nowText } from '../../../core/tools/time';
import { ClubJoinRequestService } from '../../../core/joining/club-join-request.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { placeholderIdOf } from '../../../domain/season-changes/season-roster.rules';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';
import { DialogsService } from '../../../shared/dialogs.service';
import type { ClubDataTopic } from '../club/club-data.topic';
import { isPlayerGloballyDisabled, type PlayerDirectoryItem } from '../people/directory.rules';
import type { DirectoryTopic } from '../people/directory.topic';
import { comparePlayerMemberships, currentPlaces } from '../people/memberships.rules';
import { peopleTexts } from '../people/people.texts';
import { failureWords, type PlayersHost } from '../players-host';
import { missingResultsWarning } from '../roster/missing-results';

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
  const { labels, rights, language, isSaving, setError, save } = host;
  const rosters = inject(SeasonRosterService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const dialogs = inject(DialogsService);
  const joining = inject(ClubJoinRequestService);
  const dataService = injectDataService();
  const texts = computed(() => peopleTexts[language()]);

  function mayManage(isAllowed: boolean): boolean {
    if (!isAllowed) setError(texts().disablePermissionDenied);
    return isAllowed;
  }

  const placesNow = (item: PlayerDirectoryItem): DivisionMember[] =>
    currentPlaces(directory.placesOf(item), directory.competition()).sort(
      comparePlayerMemberships(directory.competition()),
    );
  const runningPlaces = (item: PlayerDirectoryItem): DivisionMember[] =>
    placesNow(item).filter(({ leagueStatus }) => leagueStatus === 'active' || leagueStatus === 'substitute');

  const playingPlaces = (item: PlayerDirectoryItem): DivisionMember[] =>
    placesNow(item).filter(
      ({ divisionId, leagueStatus, seasonRosterExit }) =>
        leagueStatus === 'active' && !seasonRosterExit && !isPlayerPoolDivisionId(divisionId),
    );
  /** The places in locked rosters of all leagues. A disabled player leaves a gap there. */
  const fixedPlacesOf = (item: PlayerDirectoryItem): DivisionMember[] =>
    playingPlaces(item).filter((place) => {
      const season = seasons.getActiveSeasonForLeague(getLeagueIdFromDivisionId(place.divisionId));
      return rosters.getRosterLockState(season).locked && !rosters.analyzeMember(place).hasLostPlace;
    });
  /** Whether the division has too many players with this one: others may have joined since the player was disabled. */
  function isCrowded({ id, divisionId }: DivisionMember): boolean {
    const division = divisions.getDivisionById(divisionId);
    const others = directory.places().filter((other) => other.divisionId === divisionId && other.id !== id);
    return !!division && others.filter(takesPlace).length >= division.maxPlayers;
  }
  /** Whether the player has left the selected league. The place then only keeps the results. */
  const hasLeft = ({ currentLeagueMemberId }: PlayerDirectoryItem): boolean =>
    directory.currentItems().some(({ id, seasonRosterExit }) => id === currentLeagueMemberId && seasonRosterExit);

  /** Says where the player plays after the account was enabled again, and in which leagues not. */
  function reactivationMessage(item: PlayerDirectoryItem): string {
    const words = texts();
    const name = item.displayName;
    const listed = (names: readonly string[]) => new Intl.ListFormat(language()).format(names);
    const where = (places: readonly DivisionMember[]) => listed(places.map(directory.whereOf));
    const kept = playingPlaces(item);
    const behindSub = placesNow(item).filter((place) =>
      directory.places().some(({ id }) => place.seasonRosterExit && id === placeholderIdOf(place)),
    );
    const leagueOf = ({ divisionId }: DivisionMember) => getLeagueIdFromDivisionId(divisionId);
    const playsIn = runningPlaces(item).map(leagueOf);
    const outside = placesNow(item).filter((place) => !place.seasonRosterExit && !playsIn.includes(leagueOf(place)));
    const leaguesOutside = [...new Set(outside.map(leagueOf))].map(directory.competition().leagueNameOf);
    const crowded = kept.filter(isCrowded);
    const placement =
      kept.length > 0
        ? words.reactivatedInPlace(name, where(kept))
        : runningPlaces(item).length > 0
          ? words.reactivatedAsSubstitute(name)
          : words.reactivated(name);
    return [
      placement,
      leaguesOutside.length > 0 && words.hasNoPlace(listed(leaguesOutside)),
      crowded.length > 0 && words.tooManyPlayers(where(crowded)),
      behindSub.length > 0 && words.placeHasSub(name, where(behindSub)),
    ]
      .filter(Boolean)
      .join(' ');
  }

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
        seasonId: parentsOf(divisionId)?.seasonId,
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
    const leagues = getClubPlayerLeagueMembershipsForAccountState(item, card);
    const ids = runningPlaces(item).map(({ id }) => id);
    const data = await dataService();
    await data.setClubPlayerAccountEnabled({ clubPlayer: card, memberships: leagues, enabled });
    // The server updates the places a moment after the card. Until then, the player would still count in the division.
    const isOld = (place: DivisionMember) => ids.includes(place.id) && isDisabledPlace(place) === enabled;
    await rowsHaveCome(
      () => !directory.places().some(isOld),
      () => false,
    );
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
      cancel: labels().getPlayerDirectoryCancelLabel,
      destructive: true,
      cssClass: 'player-remove-alert',
    });

  const accountOf = ({ clubPlayerId }: PlayerDirectoryItem): string | undefined =>
    club.cards().find(({ id, accountStatus }) => id === clubPlayerId && accountStatus === 'active')?.userId;

  /** The names of relatives who share the player's account. One disabled card locks the account out of the club. */
  function relativesOf(item: PlayerDirectoryItem): string {
    const account = accountOf(item);
    const isRelative = ({ id, userId, accountStatus }: ClubPlayer): boolean =>
      userId === account && accountStatus === 'active' && id !== item.clubPlayerId;
    const relatives = account ? club.cards().filter(isRelative) : [];
    return namesOf(relatives);
  }
  const namesOf = (cards: readonly ClubPlayer[]): string =>
    new Intl.ListFormat(language()).format(cards.map(({ displayName }) => displayName));

  /**
   * The account whose holder is this player, but which only relatives use: it was separated by mistake. Undefined for
   * all other players.
   */
  function lostAccountOf({ clubPlayerId }: PlayerDirectoryItem) {
    const card = club.cards().find(({ id }) => id === clubPlayerId);
    if (!card || card.userId || card.accountStatus === 'disabled' || !rights.canEditPlayers()) return undefined;
    for (const account of club.profiles()) {
      const usesIt = ({ userId, accountStatus }: ClubPlayer) => userId === account.id && accountStatus === 'active';
      const relatives = club.cards().filter(usesIt);
      const holder: ClubPlayer | undefined = holderAmong([...relatives, card], (one) => one.displayName, account);
      if (relatives.length > 0 && holder === card) return { ...account, card, relatives };
    }
    return undefined;
  }

  return {
    lostAccountOf,

    /** Links a player again to an account that relatives use as well. */
    async linkAccount(item: PlayerDirectoryItem): Promise<void> {
      const account = lostAccountOf(item);
      if (isSaving() || !account) return;
      const { linkAccount, sharedWith, linked, linkFailed } = texts();
      const { card, relatives } = account;
      const email = relatives.map((relative) => relative.email).find(Boolean);
      const isSure = await dialogs.confirm({
        heading: `${linkAccount(account.name)}?`,
        message: [email, sharedWith(namesOf(relatives))].filter(Boolean).join('\n'),
        confirm: linkAccount(account.name),
        cancel: labels().getPlayerDirectoryCancelLabel,
      });
      if (!isSure) return;
      await save(
        async () => {
          const data = await dataService();
          await data.changeRecords(async (people) => {
            const stored = await people.card(card.id);
            // Another admin may have disabled the player, or linked another account.
            if (!stored || stored.accountStatus === 'disabled' || ![undefined, account.id].includes(stored.userId))
              throw new Error(linkFailed);
            const address = email && !stored.email ? { email, normalizedEmail: emailKey(email) } : {};
            people.changeCard(stored, { userId: account.id, accountStatus: 'active', ...address });
          });
          return linked(item.displayName);
        },
        failureWords(() => linkFailed),
      );
    },

    canSeparateAccount: (item: PlayerDirectoryItem): boolean =>
      rights.canEditPlayers() && accountOf(item) !== undefined,

    /** Separates an account from a card that it was linked to by mistake. */
    async separateAccount(item: PlayerDirectoryItem): Promise<void> {
      const { separateQuestion, separateWarning, separate, separated, separateFailed } = texts();
      const { accountReturns, accountStays, accountWaits } = texts();
      const [playerId, userId, relatives] = [item.clubPlayerId, accountOf(item), relativesOf(item)];
      if (isSaving() || !playerId || !userId) return;
      const warning = `${relatives ? accountStays(relatives) : accountReturns} ${separateWarning(item.displayName)}`;
      if (!(await ask(separateQuestion, item, warning, separate))) return;
      await save(
        async () => {
          await joining.separateAccount(playerId, userId);
          loadRequests?.();
          return `${separated(item.displayName)} ${relatives ? accountStays(relatives) : accountWaits}`;
        },
        failureWords(() => separateFailed),
      );
    },

    fixedPlacesOf,
    /** Whether the player has a place in the selected league to delete. */
    canDelete: (item: PlayerDirectoryItem): boolean => item.currentLeagueMemberId !== undefined && !hasLeft(item),

    /** Disables the player after a confirmation. Returns whether the player was disabled. */
    async removeDirectoryPlayer(item: PlayerDirectoryItem): Promise<boolean> {
      if (isSaving() || !mayManage(rights.canManageDisabledPlayers())) return false;
      const { disableQuestion, disableWarning, sharedAccount, wasDisabled, disableFailed } = texts();
      const relatives = relativesOf(item);
      const warning = relatives ? `${disableWarning}\n${sharedAccount(item.displayName, relatives)}` : disableWarning;
      if (!(await ask(disableQuestion, item, warning, labels().getPlayerDirectoryRemoveLabel))) return false;
      return save(
        async () => {
          await setEnabled(item, false, disableFailed);
          return wasDisabled(item.displayName);
        },
        failureWords(() => disableFailed),
      );
    },

    async reactivateDisabledPlayer(item: PlayerDirectoryItem): Promise<void> {
      if (isSaving() || !mayManage(rights.canManageDisabledPlayers())) return;
      const { reactivateFailed } = texts();
      await save(
        async () => {
          for (const place of playingPlaces(item)) await rosters.leaveLostPlace(place);
          await setEnabled(item, true, reactivateFailed);
          closeDetails();
          return reactivationMessage(item);
        },
        failureWords(() => reactivateFailed),
      );
    },

    /**
     * Deletes a disabled player from the selected league. The player's card remains, and stays disabled. In a locked
     * roster, a "Sub" gets the place.
     */
    async deleteDisabledPlayerPermanently(item: PlayerDirectoryItem): Promise<void> {
      if (isSaving() || !mayManage(rights.canPermanentlyDeletePlayers())) return;
      const { deleteQuestion, deleteWarning, deleteLeavesSub, deleted, deleteFailed, enabledSince } = texts();
      const placeId = item.currentLeagueMemberId;
      const fixedPlace = fixedPlacesOf(item).find(({ id }) => id === placeId);
      const missing = fixedPlace && missingResultsWarning(language(), fixedPlace, rosters.analyzeMember(fixedPlace));
      const warning = [deleteWarning, fixedPlace && deleteLeavesSub, missing].filter(Boolean).join(' ');
      if (!(await ask(deleteQuestion, item, warning, labels().getPlayerDirectoryDeletePermanentLabel))) return;
      await save(
        async () => {
          if (!placeId) throw new Error(deleteFailed);
          const now = directory.items().find(({ identityKey }) => identityKey === item.identityKey);
          if (now && !isPlayerGloballyDisabled(now)) throw new Error(enabledSince(item.displayName));
          if (fixedPlace) await rosters.withdrawPlayer(fixedPlace, 'inactive');
          else if (!hasLeft(item)) await (await dataService()).deleteDivisionMember(placeId);
          closeDetails();
          return deleted(item.displayName);
        },
        failureWords(() => deleteFailed),
      );
    },
  };
}
