import { computed, inject } from '@angular/core';

import type { Match } from '../../core/data/matches/match.record';
import { allNamesOf } from '../../core/names/player-names.rules';
import { foldText } from '../../core/names/text-keys';
import { isInMatch, matchViewer } from '../../domain/match-workflow/requests/match-scene.rules';
import { derivedByKey } from '../../core/data/kept/derived-by-key';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { divisionPlayers } from '../../domain/matches/match-impact.rules';
import type { LeagueTopic } from './league.topic';

const keysOf = (names: readonly (string | undefined)[]): string[] =>
  names.map((name) => foldText(name ?? '')).filter((key) => key);

/** What a player's round picture follows from, beside the name. */
export interface PlayerFace {
  readonly userId?: string;
  readonly avatarUrl: string;
}

export type PlayersTopic = ReturnType<typeof playersTopic>;

/** Who is who: tables and matches know players by id, display name, nickname or an earlier name. */
export function playersTopic({ currentUser, currentDivisionMembership }: LeagueTopic) {
  const memberships = inject(DivisionMembershipService);
  const playersIn = derivedByKey((divisionId) => divisionPlayers(memberships.getMembersForDivision(divisionId)));

  const currentPlayerAliases = computed(() => {
    const [user, member] = [currentUser(), currentDivisionMembership()];
    return new Set(keysOf([user?.name, user?.email, ...(member ? allNamesOf(member) : [])]));
  });
  const isCurrentPlayerName = (name: string): boolean => currentPlayerAliases().has(foldText(name));

  /** Whose match it is follows from who the user is: anybody can take a name. */
  function isCurrentPlayerIn(match: Match): boolean {
    const [user, member] = [currentUser(), currentDivisionMembership() ?? undefined];
    const members = memberships.getMembersForDivision(match.divisionId);
    return !!user && isInMatch({ messages: [], match, members, viewer: matchViewer(user, member, false) });
  }

  const findMember = (divisionId: string, playerId: string, playerName: string) =>
    (playerId ? playersIn(divisionId).byUserId(playerId) : undefined) ?? playersIn(divisionId).byName(playerName);

  function isStandingRowCurrentUser(divisionId: string, playerId: string, playerName: string): boolean {
    const [user, own] = [currentUser(), currentDivisionMembership()];
    if (!user) return false;
    if (playerId && (playerId === user.id || playerId === own?.userId)) return true;
    // Where the user's own row is known, another one with the same name is somebody else's.
    if (playerId && own?.userId && own.divisionId === divisionId) return false;
    const member = findMember(divisionId, playerId, playerName);
    return [playerName, member?.displayName, member?.nickname, member?.email].some((name) =>
      isCurrentPlayerName(name ?? ''),
    );
  }

  const getStandingDisplayName = (divisionId: string, playerId: string, playerName: string): string => {
    const member = findMember(divisionId, playerId, playerName);
    return member?.nickname?.trim() || member?.displayName.trim() || playerName;
  };

  function getPlayerFace(divisionId: string, playerId: string, playerName: string): PlayerFace {
    const isOwn = playerId
      ? isStandingRowCurrentUser(divisionId, playerId, playerName)
      : isCurrentPlayerName(playerName);
    const [own, member] = [isOwn ? currentUser() : undefined, findMember(divisionId, playerId, playerName)];
    return {
      userId: own?.id ?? member?.userId,
      avatarUrl: own?.avatarUrl?.trim() || member?.avatarUrl?.trim() || '',
    };
  }

  return {
    playersIn,
    isCurrentPlayerName,
    isCurrentPlayerIn,
    isStandingRowCurrentUser,
    getStandingDisplayName,
    getPlayerFace,
  };
}
