import { computed, inject } from '@angular/core';

import type { DivisionMember, RosterExitDestination } from '../../../core/data/competition/division-member.record';
import { injectDataService } from '../../../core/data/lazy-data-service';
import { buildPlayerPoolId, leagueIdOfPlace, seasonIdOfPlace } from '../../../core/names/competition-id.rules';
import { nowText } from '../../../core/tools/time';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';
import { DialogsService } from '../../../shared/dialogs.service';
import type { ClubDataTopic } from '../club/club-data.topic';
import { failureWords, type PlayersHost } from '../players-host';
import type { DivisionRosterCard } from './roster-cards.rules';
import type { RosterListsTopic } from './roster-lists.topic';
import type { RosterLockTopic } from './roster-lock.topic';
import { rosterTexts } from './roster.texts';

export type RosterMovesTopic = ReturnType<typeof rosterMovesTopic>;

interface Around {
  readonly host: PlayersHost;
  readonly club: ClubDataTopic;
  readonly lists: RosterListsTopic;
  readonly lock: RosterLockTopic;
  /** Once the roster is locked, players can only leave it. */
  readonly leaveLockedRoster: (member: DivisionMember, destination: RosterExitDestination) => void;
}

/** Who plays in which division, until the rosters are confirmed. */
export function rosterMovesTopic({ host, club, lists, lock, leaveLockedRoster }: Around) {
  const { context, language, isConfigured, isSaving, setError, allows, save } = host;
  const memberships = inject(DivisionMembershipService);
  const seasons = inject(SeasonContextService);
  const dialogs = inject(DialogsService);
  const dataService = injectDataService();
  const texts = computed(() => rosterTexts[language()]);
  const words = failureWords(() => texts().moveFailed);

  /** Asks first where the division has no place left. */
  async function confirmMoveIntoCapacityIssue(card: DivisionRosterCard): Promise<boolean> {
    if (card.freeSlots > 0) return true;
    const { overCapacityTitle, fullTitle, moveIntoOverCapacity, moveIntoFull, moveAnyway } = texts();
    return dialogs.confirm({
      heading: card.isOverCapacity ? overCapacityTitle : fullTitle,
      message: (card.isOverCapacity ? moveIntoOverCapacity : moveIntoFull)(card.name),
      confirm: moveAnyway,
      cancel: context().labels.getPlayerDirectoryCancelLabel(),
      destructive: true,
    });
  }

  /** Stored first: what the lists show is also what others see. */
  async function store(member: DivisionMember, to: Pick<DivisionMember, 'divisionId' | 'leagueStatus'>): Promise<void> {
    const problem = isConfigured ? await changeStored(member, to) : undefined;
    if (problem) {
      // Somebody else has moved the player, or locked the rosters.
      await Promise.all([
        ...[member.divisionId, to.divisionId].map((id) => memberships.refreshDivisionMembers(id)),
        seasons.refreshLeagueSeasons(leagueIdOfPlace(member.divisionId)),
      ]);
      throw new Error(problem);
    }
    const moved = { ...member, ...to, updatedAt: nowText() };
    memberships.upsertLocalMember(moved);
    club.putPlaces([moved]);
  }

  async function changeStored(
    member: DivisionMember,
    to: Pick<DivisionMember, 'divisionId' | 'leagueStatus'>,
  ): Promise<string | undefined> {
    const data = await dataService();
    return data.changeRecords(async (people) => {
      const [place, season] = await Promise.all([
        people.place(member.id),
        people.season(seasonIdOfPlace(member.divisionId) ?? ''),
      ]);
      if (season?.rosterLockedAt) return texts().lockedMove;
      if (place?.divisionId !== member.divisionId) return texts().movedMeanwhile;
      people.changePlace(place, to);
      return undefined;
    });
  }

  async function movePlayerToDivision(member: DivisionMember, divisionId: string): Promise<void> {
    if (!allows(context().canMovePlayers())) return;
    if (lock.isSeasonRosterLocked()) return setError(texts().lockedMove);
    const from = lists.divisionRosterCards().find(({ id }) => id === member.divisionId);
    const to = await lists.loadedCard(divisionId);
    if (isSaving() || !to || to.id === from?.id || !(await confirmMoveIntoCapacityIssue(to))) return;
    await save(async () => {
      await store(member, { divisionId, leagueStatus: member.leagueStatus });
      return texts().moved(member.displayName, from?.name ?? '', to.name);
    }, words);
  }

  async function moveDivisionPlayerToPlayerPoolStatus(
    member: DivisionMember,
    leagueStatus: RosterExitDestination,
  ): Promise<void> {
    if (isSaving() || !allows(context().canMovePlayers())) return;
    if (lock.isSeasonRosterLocked()) return leaveLockedRoster(member, leagueStatus);
    const season = context().activeSeason();
    if (!season) return setError(texts().moveFailed);
    await save(async () => {
      await store(member, { divisionId: buildPlayerPoolId(season.id), leagueStatus });
      const { movedToSubstitute, movedOutside } = texts();
      return (leagueStatus === 'substitute' ? movedToSubstitute : movedOutside)(member.displayName);
    }, words);
  }

  return {
    /** None once the rosters are locked. */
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
  };
}
