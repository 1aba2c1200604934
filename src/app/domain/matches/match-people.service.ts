import { computed, inject, Injectable } from '@angular/core';

import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { derivedByKey } from '../../core/data/loaded/derived-by-key';
import type { Match } from '../../core/data/matches/match.record';
import { listedName, nameMarker } from '../../core/names/alike-names.rules';
import { peopleOnCourt, withoutSubstituteMark } from '../../core/names/match-player-name.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import { CurrentUserService } from '../../core/session/current-user.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { withNamesOfNow } from './match-players.rules';

/** A player, as shown in tables and matches. */
export interface ShownPerson {
  readonly id: string;
  /** With a mark if others have the same name: "João Silva (Joca)". */
  readonly name: string;
  readonly userId?: string;
  /** "" without a picture. */
  readonly avatarUrl: string;
  readonly isCurrentUser: boolean;
}

/** Finds the name and picture of a player by id, for all pages that show players. */
@Injectable({ providedIn: 'root' })
export class MatchPeopleService {
  private readonly memberships = inject(DivisionMembershipService);
  private readonly currentUser = inject(CurrentUserService).currentUser;

  private readonly placeOf = computed(
    (): ReadonlyMap<string, DivisionMember> =>
      new Map(this.memberships.members().map((member) => [personIdOf(member), member])),
  );
  /** Returns a function that finds the current name of a player by their id and their name in a match. */
  readonly callerIn = derivedByKey((divisionId) => {
    const places = this.memberships.getMembersForDivision(divisionId);
    const nameOf = new Map(places.map((place) => [personIdOf(place), place.displayName.trim()]));
    const marked = nameMarker(places.map((place) => listedName(place)));
    return (id: string, name: string): string => {
      const bare = withoutSubstituteMark(name);
      return marked(id, name.slice(0, name.length - bare.length) + (nameOf.get(id) || bare));
    };
  });

  /** Replaces the names in the match, which can be outdated, by the current ones. */
  withNamesOfNow(match: Match): Match {
    return withNamesOfNow(match, this.memberships.getMembersForDivision(match.divisionId));
  }

  /** The four people who play the match: team A, then team B, with substitutes instead of replaced players. */
  of(match: Match): [ShownPerson, ShownPerson, ShownPerson, ShownPerson] {
    const people = peopleOnCourt(match);
    const accountOf = (id: string) =>
      match.substitutions?.find(({ substitutePlayerId }) => substitutePlayerId === id)?.substitutePlayerUserId;
    return people.map(({ id, name }) => ({
      ...this.person(id, accountOf(id)),
      name: this.callerIn(match.divisionId)(id, name),
    })) as [ShownPerson, ShownPerson, ShownPerson, ShownPerson];
  }

  /** A player without the name. `account` is their user id, needed if their division is not loaded. */
  person(id: string, account?: string): Omit<ShownPerson, 'name'> {
    const [user, member] = [this.currentUser(), this.placeOf().get(id)];
    const userId = member?.userId ?? account;
    const isCurrentUser = !!user && (userId === user.id || id === user.id);
    const avatarUrl = (isCurrentUser && user.avatarUrl?.trim()) || member?.avatarUrl?.trim() || '';
    return { id, userId: isCurrentUser ? user.id : userId, avatarUrl, isCurrentUser };
  }
}
