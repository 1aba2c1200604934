import { canOpenAdminFromMembership } from '../../core/rights/admin-role.rules';
import type { AppLanguage } from '../../core/language/app-language';
import type { LeagueMember } from '../../core/data/competition/league-member.record';
import type { Match } from '../../core/data/matches/match.record';
import { clock } from '../../core/tools/clock';
import { matchDue, type MatchSlot } from '../../domain/matches/match-time.rules';
import { matchSentences } from './match-sentences.texts';

/** Whether a match is overdue, and for how long. Only a match without a result can be overdue. */
export function getOverdueMatchStatus(
  match: MatchSlot & Pick<Match, 'status'>,
  language: AppLanguage,
  now = clock.now().getTime(),
): { readonly label: string; readonly tone: 'overdue' } | null {
  const due = match.status === 'scheduled' ? matchDue(match)?.getTime() : undefined;
  if (due === undefined || due >= now) return null;
  return { label: matchSentences[language].overdue(formatOverdueDuration(now - due, language)), tone: 'overdue' };
}

export function formatOverdueDuration(elapsedMs: number, language: AppLanguage): string {
  const minutes = Math.floor(elapsedMs / 60_000);
  const hours = Math.floor(minutes / 60);
  if (minutes < 1) return matchSentences[language].underAMinute;
  if (hours < 1) return `${minutes} min`;
  return hours < 24 ? `${hours} h` : `${Math.floor(hours / 24)} d`;
}

/** Whether the user may settle results in a league. */
export const isMatchResultManager = (canAccessAdmin: boolean, leagueRole?: LeagueMember['role']): boolean =>
  canOpenAdminFromMembership(canAccessAdmin, leagueRole && { role: leagueRole, status: 'active' });
