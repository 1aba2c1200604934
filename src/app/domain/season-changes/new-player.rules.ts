import type { DivisionMember, DivisionMemberLeagueStatus } from '../../core/data/competition/division-member.record';
import { newClubPlayer, type ClubPlayer } from '../../core/data/people/club-player.record';
import { emailKey, nameTyped, slugOf } from '../../core/names/text-keys';
import { buildLocalMember } from '../divisions/division-member.rules';

export interface NewPlayer {
  readonly displayName: string;
  readonly nickname: string;
  readonly email: string;
  readonly leagueStatus: DivisionMemberLeagueStatus;
  /** A division, or the player pool of the season. */
  readonly divisionId: string;
}

interface Club {
  readonly id: string;
  readonly name: string | undefined;
  readonly leagueId: string;
}

type Source = 'admin_player_create' | 'admin_player_bulk_import';

/** A new player: the card and its first place. */
export interface Newcomer {
  readonly card: ClubPlayer;
  readonly place: DivisionMember;
}

/** Creates a card and its first place. Their ids contain `now`, which must differ for each player. */
export function placeNewPlayer(player: NewPlayer, club: Club, source: Source, now: Date): Newcomer {
  const [displayName, email] = [nameTyped(player.displayName), emailKey(player.email) || undefined];
  const nickname = player.nickname.trim() || undefined;
  const local = buildLocalMember(player.divisionId, { displayName, nickname, email }, now);
  const clubPlayerId = slugOf(`${club.id}__player__${local.id}`);
  const at = now.toISOString();
  const plays = player.leagueStatus === 'active' || player.leagueStatus === 'substitute';
  return {
    card: newClubPlayer({
      id: clubPlayerId,
      clubId: club.id,
      clubName: club.name,
      displayName,
      nickname,
      email,
      activeLeagueIds: plays ? [club.leagueId] : [],
      legacyUserIds: [local.userId],
      source,
      createdAt: at,
    }),
    place: {
      ...local,
      clubPlayerId,
      playerId: clubPlayerId,
      normalizedEmail: email,
      leagueStatus: player.leagueStatus,
      updatedAt: at,
    },
  };
}
