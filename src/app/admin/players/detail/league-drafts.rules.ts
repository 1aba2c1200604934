import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { ClubPlayerLeagueMembership } from '../../../core/data/people/club-player.record';
import { isPlayerPoolDivisionId, parentsOf } from '../../../core/names/competition-id.rules';
import type { ClubLeagueEditorOption } from '../club/club-leagues.rules';
import { comparePlayerMemberships, type Competition } from '../people/memberships.rules';

export type LeagueParticipation = 'removed' | 'substitute' | 'division';

export interface LeaguePlacement {
  readonly status: LeagueParticipation;
  /** "" without a division. */
  readonly divisionId: string;
}

/** A league in the form, with the edited placement. */
export interface PlayerLeagueDraft extends ClubLeagueEditorOption, LeaguePlacement {
  /** The stored placement. Only leagues with a different one are saved. */
  readonly before: LeaguePlacement;
  /** The stored place when the admin edited the league, to detect changes by another admin since then. */
  readonly seen?: DivisionMember;
}

const outside: LeaguePlacement = { status: 'removed', divisionId: '' };

/** The player's placement in a league. Uses the place in the season, or else the stored league membership. */
function placementIn(
  { seasonId, divisions }: ClubLeagueEditorOption,
  place: DivisionMember | undefined,
  stored: ClubPlayerLeagueMembership | undefined,
): LeaguePlacement {
  if (place) {
    if (place.leagueStatus === 'substitute') return { status: 'substitute', divisionId: '' };
    const plays = place.leagueStatus === 'active' && !isPlayerPoolDivisionId(place.divisionId);
    return plays ? { status: 'division', divisionId: place.divisionId } : outside;
  }
  if (stored?.status !== 'active' || (stored.seasonId && stored.seasonId !== seasonId)) return outside;
  if (stored.placement === 'substitute') return { status: 'substitute', divisionId: '' };
  const division = divisions.find(({ id }) => id === stored.divisionId);
  return division ? { status: 'division', divisionId: division.id } : outside;
}

export const placesInSeason = (places: readonly DivisionMember[], seasonId: string): DivisionMember[] =>
  places.filter(({ divisionId }) => seasonId !== '' && parentsOf(divisionId)?.seasonId === seasonId);

export function buildPlayerLeagueDrafts(
  options: readonly ClubLeagueEditorOption[],
  places: readonly DivisionMember[],
  memberships: readonly ClubPlayerLeagueMembership[],
  competition: Competition,
): PlayerLeagueDraft[] {
  return options.map((option) => {
    const [place] = placesInSeason(places, option.seasonId).sort(comparePlayerMemberships(competition));
    const stored = memberships.find(({ leagueId }) => leagueId === option.leagueId);
    const before = placementIn(option, place, stored);
    return { ...option, ...before, before };
  });
}

export const isChanged = ({ status, divisionId, before }: PlayerLeagueDraft): boolean =>
  status !== before.status || divisionId !== before.divisionId;

/** Changes the player's participation in a league. For a player in a division, selects the first one by default. */
export const withParticipation = (draft: PlayerLeagueDraft, status: LeagueParticipation): PlayerLeagueDraft => ({
  ...draft,
  status,
  divisionId: status === 'division' ? draft.divisionId || (draft.divisions[0]?.id ?? '') : '',
});
