import type { ContextClub } from '../../core/selection/club-context.service';
import type { League } from '../../core/data/leagues/league.record';
import { clubInitials } from '../../core/names/initials';
import { getLeagueClubId, isSelectableClub, leagueBelongsToClub } from '../../core/selection/league-club.rules';
import { dictionaryOrder } from '../../core/language/text-order';

/** The selected club and league, and those that the user can open. */
export interface OpenContext {
  readonly club: ContextClub | null;
  readonly league: League | null;
  readonly clubs: readonly ContextClub[];
  readonly leagues: readonly League[];
}

interface Option {
  readonly id: string;
  readonly active: boolean;
  readonly club: ContextClub;
}

/** A club without leagues. */
interface ClubOption extends Option {
  readonly kind: 'club';
}

interface LeagueOption extends Option {
  readonly kind: 'league';
  readonly leagueName: string;
  readonly league: League;
}

export type LeaguePickerOption = ClubOption | LeagueOption;

interface LeaguePickerGroup {
  readonly id: string;
  readonly clubName: string;
  readonly logoLabel: string;
  readonly logoUrl: string;
  readonly clubOption?: ClubOption;
  readonly leagueOptions: readonly LeagueOption[];
}

const firstFilled = (...values: readonly (string | undefined)[]): string =>
  values.map((value) => value?.trim()).find((value) => value) ?? '';

export const getClubBrandAssetUrl = (league: League | null | undefined): string => league?.clubLogoUrl ?? '';

/** Empty if the league has no club. */
export const getClubNameForLeague = (league: League): string => league.clubName ?? '';

/** The active leagues, and the selected one even if it is inactive. */
function getAccessibleLeagues({ league: open, leagues }: OpenContext): readonly League[] {
  const active = leagues.filter((league) => league.active);
  const hidden = leagues.find((league) => league.id === open?.id && !league.active);
  return hidden ? [hidden, ...active] : active;
}

/** Groups the leagues by club. A club without leagues is an option of its own. */
export function buildGroups(context: OpenContext): LeaguePickerGroup[] {
  const leagues = getAccessibleLeagues(context);
  const groups: LeaguePickerGroup[] = [];
  const placed = new Set<League>();
  const add = (club: ContextClub, own: readonly League[], clubOption?: ClubOption) =>
    groups.push({
      id: club.id,
      clubName: club.name,
      logoLabel: clubInitials(club.name),
      logoUrl: club.logoUrl || getClubBrandAssetUrl(own[0]),
      clubOption,
      leagueOptions: own.map((league) => ({
        kind: 'league',
        id: league.id,
        leagueName: league.name,
        active: league.id === context.league?.id,
        club,
        league,
      })),
    });

  for (const club of context.clubs.filter(isSelectableClub)) {
    const own = leagues.filter((league) => getLeagueClubId(league) === club.id);
    for (const league of own) placed.add(league);
    const active = !context.league && context.club?.id === club.id;
    add(club, own, own.length === 0 ? { kind: 'club', id: `club:${club.id}`, active, club } : undefined);
  }
  for (const league of leagues.filter((candidate) => !placed.has(candidate))) {
    const id = getLeagueClubId(league) || `league-group:${league.id}`;
    const name = getClubNameForLeague(league);
    add({ id, name, slug: id, active: true, createdAt: league.createdAt }, [league]);
  }
  return groups.sort((a, b) => dictionaryOrder(a.clubName, b.clubName));
}

export const optionsOf = (groups: readonly LeaguePickerGroup[]): LeaguePickerOption[] =>
  groups.flatMap(({ clubOption, leagueOptions }): readonly LeaguePickerOption[] =>
    clubOption ? [clubOption, ...leagueOptions] : leagueOptions,
  );

export interface LogoCandidate {
  readonly url: string;
  /** The path of the file, for a logo without a working URL. */
  readonly storagePath: string;
}

/** The club's logo, which may be stored in one of its leagues, or else the league's own. */
export function getSelectedLogoCandidate({ club, league, clubs, leagues }: OpenContext): LogoCandidate {
  const listed = clubs.find(({ id }) => id === club?.id);
  const sister = club ? leagues.find((candidate) => leagueBelongsToClub(candidate, club.id)) : undefined;
  return {
    url: firstFilled(
      listed?.logoUrl,
      club?.logoUrl,
      getClubBrandAssetUrl(league),
      getClubBrandAssetUrl(sister),
      league?.logoUrl,
      league?.bannerUrl,
    ),
    storagePath: firstFilled(
      listed?.logoStoragePath,
      club?.logoStoragePath,
      league?.clubLogoStoragePath,
      sister?.clubLogoStoragePath,
      league?.logoStoragePath,
    ),
  };
}
