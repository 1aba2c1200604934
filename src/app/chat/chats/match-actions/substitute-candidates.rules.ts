import type { Division } from '../../../core/data/competition/division.record';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { Match } from '../../../core/data/matches/match.record';
import { dictionaryOrder } from '../../../core/language/text-order';
import { buildPlayerPoolId, isPlayerPoolDivisionId } from '../../../core/names/competition-id.rules';
import { searchKey } from '../../../core/names/text-keys';
import { personIdOf } from '../../../core/names/person-id.rules';
import type { MatchEngagement } from '../../../domain/matches/engagements.rules';
import { playerIdsOf } from '../../../domain/matches/match-players.rules';

export interface SubstituteCandidate {
  readonly member: DivisionMember;
  readonly division: Division;
  readonly searchBlob: string;
  /** Another match of the candidate at the same time. */
  readonly ownMatch?: Match;
}

/**
 * Returns the division of the match and the lower ones, because a substitute must not be stronger. The player pool with
 * the league's general substitutes comes last.
 */
export function eligibleDivisions(
  divisions: readonly Division[],
  division: Division | undefined,
  generalSubstitutes: string,
): Division[] {
  if (!division) return [];
  const { seasonId } = division;
  const pool = { ...division, id: buildPlayerPoolId(seasonId), name: generalSubstitutes, order: Infinity };
  return [...divisions.filter(({ order }) => order >= division.order), pool];
}

const isDivisionMemberEligibleAsSubstitute = (member: DivisionMember): boolean =>
  member.displayName.trim() !== '' &&
  !member.seasonPlaceholder &&
  !member.seasonRosterExit &&
  member.role !== 'league_admin' &&
  member.accountStatus !== 'inactive' &&
  (member.leagueStatus === 'substitute' ||
    (member.leagueStatus === 'active' && !isPlayerPoolDivisionId(member.divisionId)));

/**
 * Returns the players who can be chosen as a substitute. Players with another match at the same time come last. Those
 * with places in several divisions are listed in the lowest one.
 */
export function buildEligibleSubstituteCandidates(
  divisions: readonly Division[],
  membersOf: (divisionId: string) => readonly DivisionMember[],
  match: Match,
  simultaneous: readonly MatchEngagement[] = [],
): SubstituteCandidate[] {
  const chosen = (match.substitutions ?? []).filter(({ status }) => status === 'assigned');
  const taken = new Set([...playerIdsOf(match), ...chosen.map(({ substitutePlayerId }) => substitutePlayerId)]);
  const candidates = divisions.flatMap((division) =>
    membersOf(division.id)
      .filter((member) => isDivisionMemberEligibleAsSubstitute(member) && !taken.has(personIdOf(member)))
      .map((member) => {
        const { displayName, nickname, email } = member;
        const searched = [displayName, nickname, email, division.name].filter(Boolean).join(' ');
        const own = simultaneous.find(({ people }) => people.includes(personIdOf(member)));
        return { member, division, searchBlob: searchKey(searched), ownMatch: own?.match };
      }),
  );
  return [...new Map(candidates.map((candidate) => [personIdOf(candidate.member), candidate])).values()].sort(
    (a, b) =>
      Number(!!a.ownMatch) - Number(!!b.ownMatch) ||
      a.division.order - b.division.order ||
      dictionaryOrder(a.member.displayName, b.member.displayName),
  );
}
