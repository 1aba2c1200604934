import { computed, inject } from '@angular/core';

import type { DivisionMember, RosterExitDestination } from '../../../core/data/competition/division-member.record';
import { takenPlaces, takesPlace } from '../../../core/data/competition/taken-places.rules';
import { translateDivisionLabel } from '../../../core/language/competition-label.rules';
import {
  buildPlayerPoolId,
  getLeagueIdFromDivisionId,
  isPlayerPoolDivisionId,
} from '../../../core/names/competition-id.rules';
import { surplusPlayers } from '../../../domain/season-changes/league-size.rules';
import type { Placement } from '../../../domain/season-changes/roster-steps';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import { DialogsService } from '../../../shared/dialogs.service';
import type { MenuItem } from '../../../shared/layers/menu.component';
import { leagueSizeTexts, namesOf } from '../../shared/league-size.texts';
import type { ClubDataTopic } from '../club/club-data.topic';
import { creationTexts } from '../creation/creation.texts';
import type { LeagueParticipation } from '../detail/league-drafts.rules';
import { formOf, playerSaveTopic } from '../detail/player-save.topic';
import { isPlayerGloballyDisabled, noDivisionOrder, type PlayerDirectoryItem } from '../people/directory.rules';
import type { DirectoryTopic } from '../people/directory.topic';
import { playerNameKey } from '../people/person.rules';
import { failureWords, type PlayersHost } from '../players-host';
import type { DivisionRosterCard } from './roster-cards.rules';
import type { RosterListsTopic } from './roster-lists.topic';
import type { RosterLockTopic } from './roster-lock.topic';
import { rosterTexts } from './roster.texts';

export type RosterMovesTopic = ReturnType<typeof rosterMovesTopic>;

interface Around {
  readonly host: PlayersHost;
  readonly club: ClubDataTopic;
  readonly directory: DirectoryTopic;
  readonly lists: RosterListsTopic;
  readonly lock: RosterLockTopic;
  /** Opens the dialog for an exit, because players in a locked roster can't move to another division. */
  readonly leaveLockedRoster: (member: DivisionMember, destination: RosterExitDestination) => void;
}

/** Moves players between the divisions and out of them. */
export function rosterMovesTopic({ host, club, directory, lists, lock, leaveLockedRoster }: Around) {
  const { labels, rights, selectedLeague, leagueName, activeSeason, language, isSaving, setError, allows, save } = host;
  const saving = playerSaveTopic(club, { locked: lock.getRosterLockedPlayerPlacementErrorMessage });
  const rosters = inject(SeasonRosterService);
  const dialogs = inject(DialogsService);
  const texts = computed(() => rosterTexts[language()]);
  const called = (card: DivisionRosterCard | undefined) => translateDivisionLabel(card?.name ?? '', language());
  const words = failureWords(() => texts().moveFailed);

  /** If the division is full, asks the admin whether to continue. Returns the answer. */
  async function confirmMoveIntoCapacityIssue(card: DivisionRosterCard): Promise<boolean> {
    if (card.freeSlots > 0) return true;
    const { overCapacityTitle, fullTitle, moveIntoOverCapacity, moveIntoFull, moveAnyway } = texts();
    return dialogs.confirm({
      heading: card.isOverCapacity ? overCapacityTitle : fullTitle,
      message: (card.isOverCapacity ? moveIntoOverCapacity : moveIntoFull)(called(card)),
      confirm: moveAnyway,
      cancel: labels().getPlayerDirectoryCancelLabel,
      destructive: true,
    });
  }

  async function store(member: DivisionMember, to: Placement, mayOverflow?: boolean): Promise<void> {
    await rosters.movePlayer(member, to, mayOverflow);
  }

  async function movePlayerToDivision(member: DivisionMember, divisionId: string): Promise<void> {
    if (!allows(rights.canMovePlayers())) return;
    if (lock.isSeasonRosterLocked()) return setError(texts().lockedMove);
    const from = lists.divisionRosterCards().find(({ id }) => id === member.divisionId);
    const to = await lists.loadedCard(divisionId);
    if (isSaving() || !to || to.id === from?.id || !(await confirmMoveIntoCapacityIssue(to))) return;
    await save(async () => {
      await store(member, { divisionId, leagueStatus: member.leagueStatus }, to.freeSlots === 0);
      return texts().moved(member.displayName, called(from), called(to));
    }, words);
  }

  async function moveDivisionPlayerToPlayerPoolStatus(
    member: DivisionMember,
    leagueStatus: RosterExitDestination,
  ): Promise<void> {
    if (isSaving() || !allows(rights.canMovePlayers())) return;
    if (lock.isSeasonRosterLocked()) return leaveLockedRoster(member, leagueStatus);
    const season = activeSeason();
    if (!season) return setError(texts().moveFailed);
    await save(async () => {
      await store(member, { divisionId: buildPlayerPoolId(season.id), leagueStatus });
      const { movedToSubstitute, movedOutside } = texts();
      return (leagueStatus === 'substitute' ? movedToSubstitute : movedOutside)(member.displayName);
    }, words);
  }

  /** Asks the admin before a player of another league also joins this one. */
  async function confirmSecondLeague({ displayName }: PlayerDirectoryItem, places: readonly DivisionMember[]) {
    const played = places.filter((place) => takesPlace(place) && !isPlayerPoolDivisionId(place.divisionId));
    const isHere = played.some(({ divisionId }) => getLeagueIdFromDivisionId(divisionId) === selectedLeague()?.id);
    const [elsewhere] = played;
    if (isHere || !elsewhere) return true;
    return dialogs.confirm({
      heading: texts().alsoHere(displayName, leagueName()),
      message: texts().playsThere(directory.whereOf(elsewhere)),
      confirm: leagueSizeTexts[language()].addPlayers,
      cancel: labels().getPlayerDirectoryCancelLabel,
    });
  }

  /** Moves a player of the directory, who may have no place in the season yet. */
  async function placePlayer(player: PlayerDirectoryItem, status: LeagueParticipation, divisionId = ''): Promise<void> {
    if (isSaving() || !allows(rights.canMovePlayers())) return;
    const league = club.leagueOptions().find(({ leagueId }) => leagueId === selectedLeague()?.id);
    const seen = directory.placesOf(player);
    if (divisionId && !(await confirmSecondLeague(player, seen))) return;
    const division = await lists.loadedCard(divisionId);
    if (!league || (divisionId && !division)) return;
    if (division && !(await confirmMoveIntoCapacityIssue(division))) return;
    lists.keepInList(player);
    const rosterLocked = lock.isSeasonRosterLocked();
    const [form, placement] = [formOf(player), { ...league, status, divisionId, rosterLocked }];
    const name = leagueName();
    await save(async () => {
      await saving.storePlayer(player, seen, form, form, [placement]);
      const { movedToSubstitute, movedOutside } = texts();
      const done = division
        ? creationTexts[language()].added(player.displayName, called(division))
        : (status === 'substitute' ? movedToSubstitute : movedOutside)(player.displayName);
      return [name, done].filter(Boolean).join(' · ');
    }, words);
  }

  /** Makes substitutes of the last players to join, if the divisions have more players than places. */
  async function makeSubstitutes(): Promise<void> {
    const [season, size] = [activeSeason(), selectedLeague()?.structureSettings];
    if (!season || !size || isSaving() || !allows(rights.canMovePlayers())) return;
    const divisions = lists.divisionRosterCards().map(({ members }) => takenPlaces(members));
    const leaving = surplusPlayers(divisions, size);
    const { tooManyBody, movedToSubstitute } = texts();
    const { tooManyTitle, makeSubstitute } = leagueSizeTexts[language()];
    const isSure = await dialogs.confirm({
      heading: tooManyTitle(namesOf(leaving, language())),
      message: tooManyBody,
      confirm: makeSubstitute,
      cancel: labels().getPlayerDirectoryCancelLabel,
    });
    if (!isSure) return;
    await save(async () => {
      const place = { divisionId: buildPlayerPoolId(season.id), leagueStatus: 'substitute' } as const;
      for (const member of leaving) await store(member, place);
      return leaving.map(({ displayName }) => movedToSubstitute(displayName)).join(' ');
    }, words);
  }

  /** Undoes the exit of a player from a locked roster. */
  async function returnPlayer(member: DivisionMember): Promise<void> {
    if (isSaving() || !allows(rights.canMovePlayers())) return;
    const isSure = await dialogs.confirm({
      heading: texts().returnTitle(member.displayName),
      message: texts().returnBody,
      confirm: texts().takesPlaceAgain(member.displayName),
      cancel: labels().getPlayerDirectoryCancelLabel,
    });
    if (!isSure) return;
    await save(async () => {
      await rosters.returnPlayer(member);
      return texts().returned(member.displayName);
    }, words);
  }

  /** The menu of a player. Players in locked rosters can only leave. */
  function placesExcept(
    { divisionId, leagueStatus }: Placement,
    join: (divisionId: string) => unknown,
    leave: (destination: RosterExitDestination) => unknown,
  ): MenuItem[] {
    const cards = lock.isSeasonRosterLocked() ? [] : lists.divisionRosterCards();
    const divisions = cards
      .filter(({ id }) => id !== divisionId)
      .map((card) => ({
        id: card.id,
        label: `${card.name} · ${lists.getDivisionCapacityStatusLabel(card)}`,
        run: () => join(card.id),
      }));
    const exits = [
      { id: 'substitute', label: labels().getDivisionPlayerMoveToSubstituteOptionLabel },
      { id: 'inactive', label: labels().getDivisionPlayerMoveOutsideLeagueOptionLabel },
    ] as const;
    return [
      ...divisions,
      ...exits
        .filter(({ id }) => id !== leagueStatus)
        .map(({ id, label }, index) => ({
          id,
          label,
          startsGroup: index === 0 && divisions.length > 0,
          run: () => leave(id),
        })),
    ];
  }

  const placesForMember = (member: DivisionMember): MenuItem[] | undefined =>
    rights.canMovePlayers()
      ? placesExcept(
          member,
          (divisionId) => movePlayerToDivision(member, divisionId),
          (destination) => moveDivisionPlayerToPlayerPoolStatus(member, destination),
        )
      : undefined;

  /** Whether the season takes players. Until all divisions are loaded, everyone seems to wait. */
  const canPlace = computed(() => {
    const cards = lists.divisionRosterCards();
    const isKnown = club.status() !== 'failed' && cards.length > 0 && cards.every(({ isLoaded }) => isLoaded);
    return isKnown && !lock.isSeasonRosterLocked();
  });

  /** The menu of a player without a division. It stays after a move. */
  function placesForPlayer(player: PlayerDirectoryItem): MenuItem[] | undefined {
    // Two people with the same name may be one, who has a place already.
    const name = playerNameKey(player.displayName);
    const hasNamesake = directory
      .getPlayerDuplicateRisks(player)
      .some(({ player: other }) => playerNameKey(other.displayName) === name);
    const isWaiting = (player.divisionOrder === noDivisionOrder && !hasNamesake) || lists.isJustPlaced(player);
    if (!canPlace() || !rights.canMovePlayers()) return undefined;
    if (!isWaiting || isPlayerGloballyDisabled(player)) return undefined;
    // People without a card get one with their first place.
    if (!player.clubPlayerId && !rights.canCreatePlayers()) return undefined;
    return placesExcept(
      directory.detailOf(player),
      (divisionId) => placePlayer(player, 'division', divisionId),
      (exit) => placePlayer(player, exit === 'substitute' ? exit : 'removed'),
    ).map((place) => ({ ...place, hint: leagueName() || undefined }));
  }

  return {
    getReplacedMember: rosters.getReplacedMember.bind(rosters),
    canReturn: rosters.canReturn.bind(rosters),
    returnPlayer,
    placesForMember,
    placesForPlayer,
    movePlayerToDivision,
    moveDivisionPlayerToPlayerPoolStatus,
    makeSubstitutes,
  };
}
