import { computed, inject } from '@angular/core';

import type { Season } from '../../../core/data/competition/season.record';
import { allOf, whenKnown, type Answer } from '../../../core/data/live-records';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { playersOfDivisions } from '../../../domain/standings/league-ranking.rules';

type RankedMembers = ReturnType<typeof playersOfDivisions>;

/** The players of all divisions of a season, once all are loaded: each division changes the points of the others. */
export function rankingPlayers(season: () => Season | undefined) {
  const divisions = inject(DivisionService);
  const members = inject(DivisionMembershipService);

  return {
    answer: computed((): Answer<RankedMembers> => {
      const id = season()?.id;
      if (!id) return [];
      return whenKnown(divisions.answerForSeason(id), (known) =>
        whenKnown(allOf(known.map((division) => members.answerForDivision(division.id))), () =>
          playersOfDivisions(known, members.getMembersForDivision),
        ),
      );
    }),
    async load(): Promise<void> {
      const id = season()?.id;
      if (!id) return;
      await divisions.refreshSeasonDivisions(id);
      await Promise.all(divisions.getDivisionsForSeason(id).map((one) => members.refreshDivisionMembers(one.id)));
    },
  };
}
