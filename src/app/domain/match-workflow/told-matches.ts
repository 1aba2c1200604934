import { effect, inject, untracked } from '@angular/core';

import { untilConnected } from '../../core/connection/until-connected';
import { timeOf } from '../../core/language/text-order';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { ChatService } from '../chat/chat.service';
import { MatchService } from '../matches/match.service';

/** What was told earlier is older than the matches that this run has read, also on a clock that is slow. */
const clocksDifferMs = 120_000;

/** Whoever changes a match tells its players in the chat: the match is read again then, not minutes later. */
export function refreshToldMatches(): void {
  const chat = inject(ChatService);
  const matches = inject(MatchService);
  const { selectedLeague } = inject(LeagueContextService);
  /** News can be the last thing to come through before a line breaks. */
  const readAnew = (divisionId: string, matchId: string): void =>
    void untilConnected(() => untracked(() => matches.refreshMatch(divisionId, matchId))).catch((error: unknown) =>
      console.error('Failed to read a match that somebody has changed:', error),
    );
  const begun = Date.now() - clocksDifferMs;
  const heard = new Set<string>();

  effect(() => {
    const changed = new Map<string, string>();
    for (const { id, kind, matchId, divisionId, firestoreCreatedAt, createdAt } of chat.messages()) {
      if (kind !== 'system' || !matchId || !divisionId || heard.has(id)) continue;
      if (timeOf(firestoreCreatedAt ?? createdAt) < begun) continue;
      heard.add(id);
      changed.set(matchId, divisionId);
    }
    for (const [matchId, divisionId] of changed) readAnew(divisionId, matchId);
  });

  const open = new Set<string>();
  // The channel of a settled match closes at once, often before its last message can be heard.
  effect(() => {
    for (const { id, status, matchId, divisionId } of chat.getChannelsForLeague(selectedLeague()?.id ?? '')) {
      if (!matchId || !divisionId) continue;
      if (status !== 'archived') open.add(id);
      else if (open.delete(id)) readAnew(divisionId, matchId);
    }
  });
}
