import { codeOf } from '../core/connection/failure.rules';
import { failureText } from '../core/connection/failure-text';
import type { LeagueMember } from '../core/data/competition/league-member.record';
import type { League } from '../core/data/leagues/league.record';
import type { AdminRole } from '../core/data/people/user-profile.record';
import { uniqueById } from '../core/tools/lists';
import { naturalOrder } from '../core/language/text-order';
import type { ProfileTexts } from '../i18n/profile.texts';

export const shortAccountId = (id: string): string => (id.length <= 10 ? id : `${id.slice(0, 6)}…${id.slice(-4)}`);

export interface ProfileLeagueAccount {
  readonly leagueId: string;
  readonly leagueName: string;
  readonly status: 'active';
  readonly role: AdminRole;
  readonly isCurrent: boolean;
  readonly accountId: string;
  readonly canSelect: boolean;
}

/** The user's leagues: the selected one first, the others by name. */
export function leagueAccountsOf(
  userId: string,
  leagues: readonly League[],
  memberships: readonly LeagueMember[],
  currentLeagueId: string | undefined,
): ProfileLeagueAccount[] {
  const roles = new Map(
    memberships
      .filter((member) => member.userId === userId && member.status === 'active')
      .map(({ leagueId, role }) => [leagueId, role]),
  );
  return uniqueById(leagues)
    .map(({ id, name }) => ({
      leagueId: id,
      leagueName: name,
      status: 'active' as const,
      role: roles.get(id) ?? 'player',
      isCurrent: id === currentLeagueId,
      accountId: userId,
      canSelect: id !== currentLeagueId,
    }))
    .sort((a, b) => Number(b.isCurrent) - Number(a.isCurrent) || naturalOrder(a.leagueName, b.leagueName));
}

const securityFailures: readonly (readonly [RegExp, (texts: ProfileTexts) => string])[] = [
  [/wrong-password|invalid-credential/, (texts) => texts.securityWrongPassword],
  [/weak-password/, (texts) => texts.securityWeakPassword],
  [/email-already-in-use/, (texts) => texts.securityEmailInUse],
  [/invalid-email/, (texts) => texts.securityInvalidEmail],
  [/too-many-requests/, (texts) => texts.securityTooManyRequests],
  [/network-request-failed/, (texts) => texts.securityNetworkError],
  [/requires-recent-login/, (texts) => texts.securityRecentLoginRequired],
];

export function getSecurityErrorMessage(failure: unknown, texts: ProfileTexts): string {
  const [, text] = securityFailures.find(([pattern]) => pattern.test(codeOf(failure))) ?? [];
  return text?.(texts) ?? failureText(failure, texts.securitySaveError);
}

export const isEmailAddress = (text: string): boolean => /^\S+@\S+\.\S+$/.test(text);
