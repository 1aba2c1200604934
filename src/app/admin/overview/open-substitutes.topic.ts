import { computed, inject, type Signal } from '@angular/core';

import type { League } from '../../core/data/leagues/league.record';
import type { Match } from '../../core/data/matches/match.record';
import { matchRights } from '../../core/rights/own-rights';
import { clock } from '../../core/tools/clock';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { currentNameIn } from '../../domain/match-workflow/requests/match-scene.rules';
import { isChosenByAdmins, playersToReplace } from '../../domain/match-workflow/requests/substitute-requests.rules';
import { partnerOf } from '../../domain/matches/match-players.rules';
import { matchDue, matchStart } from '../../domain/matches/match-time.rules';
import { taskList } from '../shared/tasks/task-list';
import type { SeasonsTopic } from './seasons.topic';

interface AbsentPlayer {
  readonly id: string;
  readonly name: string;
  /** The name of the partner who is asked to choose. Undefined if only admins can. */
  readonly partner?: string;
}

/** A player who left the season needs a substitute in each match. Results to review must stay within reach. */
const shownAtOnce = 3;

export type OpenSubstitutes = ReturnType<typeof openSubstitutes>;

/** Coming matches with players who wait for a substitute, the next one first. */
export function openSubstitutes(league: Signal<League>, seasons: SeasonsTopic) {
  const members = inject(DivisionMembershipService);
  const leagueData = inject(LeagueDataSyncService);
  const rights = matchRights();

  const absentIn = (match: Match): AbsentPlayer[] => {
    const scene = { match, members: members.getMembersForDivision(match.divisionId), messages: [] };
    return playersToReplace(scene).map(({ id, replacedPlayerId, replacedPlayerName }) => {
      const partner = partnerOf(match, replacedPlayerId);
      return {
        id,
        name: currentNameIn(scene, replacedPlayerId, replacedPlayerName),
        partner: isChosenByAdmins(scene, partner) ? undefined : partner?.name,
      };
    });
  };
  const open = computed(() => {
    if (!rights().choosesPlayers) return [];
    const startOf = (match: Match) => matchStart(match)?.getTime() ?? Infinity;
    return seasons
      .activeMatchesOf(league().id)
      .filter((match) => (matchDue(match) ?? Infinity) > clock.now())
      .map((match) => ({ match, players: absentIn(match) }))
      .filter(({ players }) => players.length > 0)
      .sort((a, b) => startOf(a.match) - startOf(b.match));
  });
  return taskList({
    open: () => (leagueData.answerForActiveSeason(league().id) === undefined ? undefined : open()),
    keyOf: ({ match }) => match.id,
    first: shownAtOnce,
  });
}
