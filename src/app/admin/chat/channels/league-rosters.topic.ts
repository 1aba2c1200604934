import { inject, untracked } from '@angular/core';

import { allOf, LoadFailure, type Answer } from '../../../core/data/live-records';
import { naturalOrder } from '../../../core/language/text-order';
import { buildPlayerPoolId } from '../../../core/names/competition-id.rules';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { DivisionService } from '../../../domain/divisions/division.service';
import { derivedByKey } from '../../../core/data/loaded/derived-by-key';
import { SeasonContextService } from '../../../domain/seasons/season-context.service';
import type { ChatSectionTopic } from '../chat-section.topic';
import type { AdminChatPlayerDirectoryItem } from './allowed-players.rules';

export type LeagueRostersTopic = ReturnType<typeof leagueRostersTopic>;

/** Divisions and players of each league's active season, whether or not the league is selected. */
export function leagueRostersTopic({ texts }: ChatSectionTopic) {
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const memberships = inject(DivisionMembershipService);

  const divisionsOf = derivedByKey((leagueId) => {
    const season = seasons.getActiveSeasonForLeague(leagueId);
    return season ? divisions.getDivisionsForSeason(season.id) : [];
  });

  /** The divisions of the active season, and the pool of players without a division. */
  function placesOf(leagueId: string): { readonly id: string; readonly name: string }[] {
    const season = seasons.getActiveSeasonForLeague(leagueId);
    if (!season) return [];
    return [...divisionsOf(leagueId), { id: buildPlayerPoolId(season.id), name: texts().form.noDivision }];
  }

  const playersOf = derivedByKey((leagueId): AdminChatPlayerDirectoryItem[] =>
    placesOf(leagueId)
      .flatMap(({ id, name }) =>
        memberships.getMembersForDivision(id).map((member) => ({ ...member, divisionName: name })),
      )
      .sort((a, b) => naturalOrder(a.displayName, b.displayName)),
  );

  /** Undefined until all divisions and the pool are read. Before that, `playersOf` has only some of the players. */
  function answerPlayers(leagueId: string): Answer<readonly AdminChatPlayerDirectoryItem[]> {
    const answers = allOf<unknown>([
      seasons.answerForLeague(leagueId),
      ...placesOf(leagueId).map(({ id }) => memberships.answerForDivision(id)),
    ]);
    return answers === undefined || answers instanceof LoadFailure ? answers : playersOf(leagueId);
  }

  async function loadDivisions(leagueId: string): Promise<void> {
    await seasons.refreshLeagueSeasons(leagueId);
    const season = untracked(() => seasons.getActiveSeasonForLeague(leagueId));
    if (season) await divisions.refreshSeasonDivisions(season.id);
  }

  async function loadPlayers(leagueId: string): Promise<void> {
    await loadDivisions(leagueId);
    await Promise.all(untracked(() => placesOf(leagueId)).map(({ id }) => memberships.refreshDivisionMembers(id)));
  }

  return { divisionsOf, playersOf, answerPlayers, loadDivisions, loadPlayers };
}
