import type { Division } from '../../../core/data/competition/division.record';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { foldText } from '../../../core/names/text-keys';
import { naturalOrder } from '../../../core/language/text-order';
import type { StandingViewRow } from '../division-table.rules';

const leagueRankingBasePoints = 10_000;
const cardRows = 20;
const rowsAboveUser = 10;

export interface RankedMember {
  readonly member: DivisionMember;
  readonly rank: number;
  readonly points: number;
}

export const getLeagueRankingStep = (count: number): number => (count > 0 ? leagueRankingBasePoints / count : 0);

const roundLeagueRankingPoints = (value: number): number => Math.max(0, Math.round(value));

/** Every active player, the first division on top: points fall in equal steps from place to place. */
export function rankLeague(
  divisions: readonly Division[],
  membersOf: (divisionId: string) => readonly DivisionMember[],
): RankedMember[] {
  const ranked = [...divisions]
    .sort((a, b) => a.order - b.order)
    .flatMap(({ id }) =>
      membersOf(id)
        .filter(({ leagueStatus }) => leagueStatus === 'active')
        .sort((a, b) => naturalOrder(a.displayName, b.displayName)),
    );
  const step = getLeagueRankingStep(ranked.length);
  return ranked.map((member, index) => ({
    member,
    rank: index + 1,
    points: roundLeagueRankingPoints(leagueRankingBasePoints - index * step),
  }));
}

export function getLeagueRankingMemberDisplayName(
  { displayName, nickname = '' }: Pick<DivisionMember, 'displayName' | 'nickname'>,
  fallback: string,
): string {
  const name = displayName.trim() || fallback;
  const isOwnName = !nickname.trim() || foldText(nickname) === foldText(name);
  return isOwnName ? name : `${name} (${nickname.trim()})`;
}

/** As many rows as the card holds, with the user among them and what stands above in view. */
export function rankingWindow(rows: readonly StandingViewRow[]): readonly StandingViewRow[] {
  const own = rows.findIndex(({ isCurrentUser }) => isCurrentUser);
  const start = own < cardRows ? 0 : Math.min(own - rowsAboveUser, rows.length - cardRows);
  return rows.slice(start, start + cardRows);
}
