/*
 * Gives the tables and matches of the league page the names and faces of players. Table names
 * depend on the whole division, since equal names need an addition, so they are worked out
 * together and kept by division id. Faces and the check for the user's own matches are looked up
 * one at a time.
 */
import { inject } from '@angular/core';

import { derivedByKey } from '../../core/data/loaded/derived-by-key';
import type { Match } from '../../core/data/matches/match.record';
import { listedName, toldApart } from '../../core/names/alike-names.rules';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { MatchRequestsService } from '../../domain/match-workflow/requests/match-requests.service';
import { plays } from '../../domain/match-workflow/requests/match-scene.rules';
import { MatchPeopleService, type ShownPerson } from '../../domain/matches/match-people.service';

/** What an avatar needs besides the name. */
export type PlayerFace = Pick<ShownPerson, 'userId' | 'avatarUrl' | 'isCurrentUser'>;

export type PlayersTopic = ReturnType<typeof playersTopic>;

/** Finds players of tables and matches by their ids. */
export function playersTopic() {
  const memberships = inject(DivisionMembershipService);
  const people = inject(MatchPeopleService);
  const { viewer } = inject(MatchRequestsService);

  /**
   * The names of a division's players in tables: nicknames, with an addition if two players would have the same name.
   */
  const labelsIn = derivedByKey((divisionId): ReadonlyMap<string, string> => {
    // A nickname that is empty or only spaces counts as none, and the display name is used.
    const players = memberships.getMembersForDivision(divisionId).map((member) => ({
      ...listedName(member),
      called: member.nickname?.trim() || member.displayName.trim(),
      name: member.displayName,
    }));
    const names = toldApart(players);
    // The names come back in the order of the players, so the index joins each one to its id.
    return new Map(players.map(({ id }, place) => [id, names[place]!]));
  });

  return {
    isCurrentPlayerIn: (match: Match): boolean => plays({ messages: [], match, viewer: viewer() }),
    // A player who is not among the members of the division, or whose label is empty, keeps the
    // name passed in.
    getStandingDisplayName: (divisionId: string, playerId: string, playerName: string): string =>
      labelsIn(divisionId).get(playerId) || playerName,
    // Copies just the fields an avatar needs, so the person's name does not compete with the label
    // of the table.
    getPlayerFace(playerId: string): PlayerFace {
      const { userId, avatarUrl, isCurrentUser } = people.person(playerId);
      return { userId, avatarUrl, isCurrentUser };
    },
  };
}
