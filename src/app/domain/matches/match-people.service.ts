import { computed, inject, Injectable } from '@angular/core';

import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { derivedByKey } from '../../core/data/kept/derived-by-key';
import type { Match } from '../../core/data/matches/match.record';
import { marksIn, withMark } from '../../core/names/alike-names.rules';
import { peopleOnCourt } from '../../core/names/match-player-name.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import { foldText } from '../../core/names/text-keys';
import { CurrentUserService } from '../../core/session/current-user.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';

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
  private readonly marksIn = derivedByKey((divisionId) => marksIn(this.memberships.getMembersForDivision(divisionId)));

  /** Team A, then team B, with the substitutes in their places. */
  of(match: Match): [ShownPerson, ShownPerson, ShownPerson, ShownPerson] {
    const people = peopleOnCourt(match);
    const isAlike = (name: string) => people.filter((other) => foldText(other.name) === foldText(name)).length > 1;
    const accountOf = (id: string) =>
      match.substitutions?.find(({ substitutePlayerId }) => substitutePlayerId === id)?.substitutePlayerUserId;
    return people.map(({ id, name }) => ({
      ...this.person(id, accountOf(id)),
      name: isAlike(name) ? withMark(name, this.marksIn(match.divisionId).get(id)) : name,
    })) as [ShownPerson, ShownPerson, ShownPerson, ShownPerson];
  }

  /** With what somebody has signed in the chats of a division, and what tells them from their namesakes there. */
  signature(name: string, userId: string | undefined, divisionId = ''): string {
    const place = userId && this.memberships.getMembersForDivision(divisionId).find((one) => one.userId === userId);
    const isCalledSo = place && foldText(place.displayName) === foldText(name);
    return isCalledSo ? withMark(name, this.marksIn(divisionId).get(personIdOf(place))) : name;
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
