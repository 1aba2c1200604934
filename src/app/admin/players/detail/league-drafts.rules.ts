import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { ClubPlayerLeagueMembership } from '../../../core/data/people/club-player.record';
import { isPlayerPoolDivisionId, placeOf } from '../../../core/names/competition-id.rules';
import type { ClubLeagueEditorOption } from '../club/club-leagues.rules';
import { comparePlayerMemberships, type Competition } from '../people/memberships.rules';

export type LeagueParticipation = 'removed' | 'substitute' | 'division';

/** Where somebody stands in a league. */
export interface LeaguePlacement {
  readonly status: LeagueParticipation;
  /** "" outside every division. */
  readonly divisionId: string;
}

/** The place in one league as the form has it. */
export interface PlayerLeagueDraft extends ClubLeagueEditorOption, LeaguePlacement {
  /** As it was when the form was filled: only what differs from it is stored. */
  readonly before: LeaguePlacement;
  /** The stored place when another one was chosen: it may have gone since. */
  readonly seen?: DivisionMember;
}

const outside: LeaguePlacement = { status: 'removed', divisionId: '' };

/** A place in the season says it; what is stored of the league counts only where there is none. */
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
  places.filter(({ divisionId }) => seasonId !== '' && placeOf(divisionId)?.seasonId === seasonId);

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

/** Somebody who comes into a division stands in the first one until another is chosen. */
export const withParticipation = (draft: PlayerLeagueDraft, status: LeagueParticipation): PlayerLeagueDraft => ({
  ...draft,
  status,
  divisionId: status === 'division' ? draft.divisionId || (draft.divisions[0]?.id ?? '') : '',
});
