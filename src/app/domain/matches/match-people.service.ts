import { computed, inject, Injectable } from '@angular/core';

import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { derivedByKey } from '../../core/data/kept/derived-by-key';
import type { Match } from '../../core/data/matches/match.record';
import { listedName, nameMarker } from '../../core/names/alike-names.rules';
import { peopleOnCourt, withoutSubstituteMark } from '../../core/names/match-player-name.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import { CurrentUserService } from '../../core/session/current-user.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { withNamesOfNow } from './match-players.rules';

/** Somebody as a table or a match shows them. */
export interface ShownPerson {
  readonly id: string;
  /** With what tells namesakes apart: "João Silva (Joca)". */
  readonly name: string;
  readonly userId?: string;
  /** "" without a picture. */
  readonly avatarUrl: string;
  readonly isCurrentUser: boolean;
}

/** Whose face and name belongs to an id, for every page that shows players. */
@Injectable({ providedIn: 'root' })
export class MatchPeopleService {
  private readonly memberships = inject(DivisionMembershipService);
  private readonly currentUser = inject(CurrentUserService).currentUser;

  private readonly placeOf = computed(
    (): ReadonlyMap<string, DivisionMember> =>
      new Map(this.memberships.members().map((member) => [personIdOf(member), member])),
  );
  /** Writes somebody's name, by their id and the name in one of the division's matches: as they are called by now. */
  readonly callerIn = derivedByKey((divisionId) => {
    const places = this.memberships.getMembersForDivision(divisionId);
    const nameOf = new Map(places.map((place) => [personIdOf(place), place.displayName.trim()]));
    const marked = nameMarker(places.map((place) => listedName(place)));
    return (id: string, name: string): string => {
      const bare = withoutSubstituteMark(name);
      return marked(id, name.slice(0, name.length - bare.length) + (nameOf.get(id) || bare));
    };
  });

  /** As `withNamesOfNow`, with the division's places. */
  withNamesOfNow(match: Match): Match {
    return withNamesOfNow(match, this.memberships.getMembersForDivision(match.divisionId));
  }

  /** Team A, then team B, with the substitutes in their places. */
  of(match: Match): [ShownPerson, ShownPerson, ShownPerson, ShownPerson] {
    const people = peopleOnCourt(match);
    const accountOf = (id: string) =>
      match.substitutions?.find(({ substitutePlayerId }) => substitutePlayerId === id)?.substitutePlayerUserId;
    return people.map(({ id, name }) => ({
      ...this.person(id, accountOf(id)),
      name: this.callerIn(match.divisionId)(id, name),
    })) as [ShownPerson, ShownPerson, ShownPerson, ShownPerson];
  }

  /** What follows from who somebody is, beside the name. Of people in divisions that are not read, the account may be known. */
  person(id: string, account?: string): Omit<ShownPerson, 'name'> {
    const [user, member] = [this.currentUser(), this.placeOf().get(id)];
    const userId = member?.userId ?? account;
    const isCurrentUser = !!user && (userId === user.id || id === user.id);
    const avatarUrl = (isCurrentUser && user.avatarUrl?.trim()) || member?.avatarUrl?.trim() || '';
    return { id, userId: isCurrentUser ? user.id : userId, avatarUrl, isCurrentUser };
  }
}
