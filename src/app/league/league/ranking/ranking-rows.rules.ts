import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { foldText } from '../../../core/names/text-keys';
import type { StandingViewRow } from '../division-table.rules';

const cardRows = 20;
const rowsAboveUser = 10;

export function getLeagueRankingMemberDisplayName(
  { displayName, nickname = '' }: Pick<DivisionMember, 'displayName' | 'nickname'>,
  fallback: string,
): string {
  const name = displayName.trim() || fallback;
  const isOwnName = !nickname.trim() || foldText(nickname) === foldText(name);
  return isOwnName ? name : `${name} (${nickname.trim()})`;
}

/** The rows that fit on the card. They include the user and some players above. */
export function rankingWindow(rows: readonly StandingViewRow[]): readonly StandingViewRow[] {
  const own = rows.findIndex(({ isCurrentUser }) => isCurrentUser);
  const start = own < cardRows ? 0 : Math.min(own - rowsAboveUser, rows.length - cardRows);
  return rows.slice(start, start + cardRows);
}
