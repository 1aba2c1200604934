import type { Season } from '../../../core/data/competition/season.record';
import type { League } from '../../../core/data/leagues/league.record';
import { slugOf } from '../../../core/names/text-keys';
import { getLeagueClubId } from '../../../core/selection/league-club.rules';

/** Converts a text to a slug for the ids of a club and its records. */
export const slugifyClubIdentifier = (text: string | undefined): string => slugOf(text ?? '') || 'default-club';

/** The club id of a league, or "" without a league. For old leagues, it is derived from the club's name. */
export const clubIdOfLeague = (league: League | null): string =>
  league ? getLeagueClubId(league) || slugifyClubIdentifier(league.clubName) : '';

/** The season in which admins place players: the active one, or else the next, or else the latest. */
export const editorSeasonOf = (latestFirst: readonly Season[]): Season | undefined =>
  latestFirst.find(({ status }) => status === 'active') ??
  latestFirst.find(({ status }) => status === 'draft') ??
  latestFirst[0];

/** A league in the details of a player. */
export interface ClubLeagueEditorOption {
  readonly leagueId: string;
  readonly leagueName: string;
  /** "" if the league has no season. */
  readonly seasonId: string;
  readonly rosterLocked: boolean;
  readonly divisions: readonly { readonly id: string; readonly name: string; readonly order: number }[];
  /** False if the season isn't loaded. The player's place can't be edited then. */
  readonly isKnown: boolean;
}
