import { computed, inject } from '@angular/core';

import type { DivisionMember, RosterExitDestination } from '../../../core/data/competition/division-member.record';
import { takenPlaces } from '../../../core/data/competition/taken-places.rules';
import { translateDivisionLabel } from '../../../core/language/competition-label.rules';
import { buildPlayerPoolId } from '../../../core/names/competition-id.rules';
import { surplusPlayers } from '../../../domain/season-changes/league-size.rules';
import type { Placement } from '../../../domain/season-changes/roster-steps';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import { DialogsService } from '../../../shared/dialogs.service';
import { leagueSizeTexts, namesOf } from '../../shared/league-size.texts';
import { failureWords, type PlayersHost } from '../players-host';
import type { DivisionRosterCard } from './roster-cards.rules';
import type { RosterListsTopic } from './roster-lists.topic';
import type { RosterLockTopic } from './roster-lock.topic';
import { rosterTexts } from './roster.texts';

export type RosterMovesTopic = ReturnType<typeof rosterMovesTopic>;

interface Around {
  readonly host: PlayersHost;
  readonly lists: RosterListsTopic;
  readonly lock: RosterLockTopic;
  /** Opens the dialog for an exit, because players in a locked roster can't move to another division. */
  readonly leaveLockedRoster: (member: DivisionMember, destination: RosterExitDestination) => void;
}

/** Moves players between the divisions and out of them. */
export function rosterMovesTopic({ host, lists, lock, leaveLockedRoster }: Around) {
  const { labels, rights, selectedLeague, activeSeason, language, isSaving, setError, allows, save } = host;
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

  return {
    getReplacedMember: rosters.getReplacedMember.bind(rosters),
    canReturn: rosters.canReturn.bind(rosters),
    returnPlayer,
    /** The divisions to which a player can move. Empty if the rosters are locked. */
    moveTargets: computed(() =>
      lock.isSeasonRosterLocked()
        ? []
        : lists.divisionRosterCards().map((card) => ({
            id: card.id,
            label: `${card.name} · ${lists.getDivisionCapacityStatusLabel(card)}`,
          })),
    ),
    movePlayerToDivision,
    moveDivisionPlayerToPlayerPoolStatus,
    makeSubstitutes,
  };
}
