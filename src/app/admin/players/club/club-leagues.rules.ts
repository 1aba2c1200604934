import type { Season } from '../../../core/data/competition/season.record';
import type { League } from '../../../core/data/leagues/league.record';
import { slugOf } from '../../../core/names/text-keys';
import { getLeagueClubId } from '../../../core/selection/league-club.rules';

/** Ids within a club are made of such slugs. */
export const slugifyClubIdentifier = (text: string | undefined): string => slugOf(text ?? '') || 'default-club';

/** The club whose people belong to the league, "" without a league. Old leagues name no club, but have its name. */
export const clubIdOfLeague = (league: League | null): string =>
  league ? getLeagueClubId(league) || slugifyClubIdentifier(league.clubName) : '';

/** The season in which people are placed: the one that runs, else the next to come, else the latest. */
export const editorSeasonOf = (latestFirst: readonly Season[]): Season | undefined =>
  latestFirst.find(({ status }) => status === 'active') ??
  latestFirst.find(({ status }) => status === 'draft') ??
  latestFirst[0];

/** A league of the club as somebody's details offer it. */
export interface ClubLeagueEditorOption {
  readonly leagueId: string;
  readonly leagueName: string;
  /** "" while it has none. */
  readonly seasonId: string;
  readonly rosterLocked: boolean;
  readonly divisions: readonly { readonly id: string; readonly name: string; readonly order: number }[];
  /** False while its season could not be read: nothing in it may change then. */
  readonly isKnown: boolean;
}
