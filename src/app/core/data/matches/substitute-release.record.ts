import type { StoredFields } from '../document';
import { optionalInstant, trimmed, trimmedText } from '../stored-values';
import type { Match } from './match.record';

/** A notification to a former substitute, who can no longer read the match's channel. Written by the server. */
export interface SubstituteRelease extends Pick<
  Match,
  'scheduledDate' | 'scheduledStartTime' | 'scheduledEndTime' | 'divisionId'
> {
  readonly id: string;
  readonly leagueId: string;
  readonly matchId: string;
  /** "Ana Reis / Rui Lobo vs Eva Couto / Gil Nunes" */
  readonly players: string;
  readonly replacedPlayerName: string;
  readonly createdAt: string;
}

export const substituteReleaseKind = 'substitute_released';

export function mapSubstituteRelease(id: string, stored: StoredFields): SubstituteRelease | undefined {
  const createdAt = optionalInstant(stored['createdAt']);
  if (stored['kind'] !== substituteReleaseKind || !createdAt) return undefined;
  return {
    id,
    leagueId: trimmed(stored['leagueId']),
    divisionId: trimmed(stored['divisionId']),
    matchId: trimmed(stored['matchId']),
    players: trimmed(stored['players']),
    replacedPlayerName: trimmed(stored['replacedPlayerName']),
    scheduledDate: trimmedText(stored['scheduledDate']),
    scheduledStartTime: trimmedText(stored['scheduledStartTime']),
    scheduledEndTime: trimmedText(stored['scheduledEndTime']),
    createdAt,
  };
}
