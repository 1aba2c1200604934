import { computed, inject, type Signal } from '@angular/core';

import type { ClubPersonKnown } from '../../../core/data/people/known-people.rules';
import { toldApart } from '../../../core/names/alike-names.rules';
import { personIdOf } from '../../../core/names/person-id.rules';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';

/** Numbers people with the same name, such as "João Silva (2)", in the same way as the selected league does. */
export function injectCalledPeople(people: Signal<readonly ClubPersonKnown[]>): Signal<readonly ClubPersonKnown[]> {
  const { selectedLeague } = inject(LeagueContextService);
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const memberships = inject(DivisionMembershipService);

  const placeOf = computed(() => {
    const league = selectedLeague();
    const season = league && seasons.getActiveSeasonForLeague(league.id);
    const places = (season ? divisions.getDivisionsForSeason(season.id) : []).flatMap(({ id, name }) =>
      memberships
        .getMembersForDivision(id)
        .map(
          (place) => [personIdOf(place), { division: `${league?.name} · ${name}`, since: place.createdAt }] as const,
        ),
    );
    return new Map(places);
  });
  return computed(() => {
    const names = toldApart(
      people().map(({ id, displayName, nickname }) => ({ id, called: displayName, nickname, ...placeOf().get(id) })),
    );
    return people().map((person, index) => ({ ...person, called: names[index] }));
  });
}
