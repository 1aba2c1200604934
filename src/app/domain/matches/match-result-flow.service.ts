import { inject, Injectable, untracked } from '@angular/core';

import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { ChatSystemMessageKind } from '../../core/data/chat/chat-message-kind';
import { storeUnsentResult, unsentResults } from '../../core/data/matches/unsent-results';
import { cellOfUser } from '../../core/session/cell-of-user';
import { CurrentUserService } from '../../core/session/current-user.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { outbox, type Unsent } from '../../core/session/outbox';
import type { Match, MatchSetScore, MatchStatus } from '../../core/data/matches/match.record';

/** A result that was entered on a page, but is not stored yet. */
export interface MatchResultOverride {
  readonly status?: MatchStatus;
  readonly score?: readonly MatchSetScore[];
}

/** A result that the user has submitted. */
export interface SentResult {
  /** The match as the user saw it. If it has changed since, the result is refused. */
  readonly match: Match;
  readonly score: readonly MatchSetScore[];
  readonly by: { readonly name: string; readonly userId: string };
  /** The page on which the result was submitted. Its message in the match's channel depends on it. */
  readonly writer: 'match' | 'chats';
  /** The match's channel, to create it if it is missing, and its first message. */
  readonly channel?: ChatChannel;
  readonly about?: { readonly kind: ChatSystemMessageKind; readonly text: string };
}

type Score = readonly MatchSetScore[] | undefined;

const openScore = (): MatchSetScore[] => Array.from({ length: 3 }, () => ({ teamA: 0, teamB: 0 }));

/** Reads the games that the user has typed; 0 if they are invalid. The upper limit is checked with the whole result. */
const games = (value: number): number => (Number.isFinite(value) ? Math.max(0, Math.floor(value)) : 0);

/** Earlier releases stored `null` for sets that the user had skipped. */
const withoutGaps = (sets: readonly (MatchSetScore | null)[]): MatchSetScore[] =>
  sets.map((set) => set ?? { teamA: 0, teamB: 0 });

const typedBy = (userId: string | undefined): ReadonlyMap<string, MatchResultOverride> =>
  new Map(Object.entries(unsentResults(userId)).map(([matchId, sets]) => [matchId, { score: withoutGaps(sets) }]));

/**
 * Results that the user has typed, and the server has not stored yet. They survive a restart of the app.
 * `SentResultsService` submits them, and `MatchStepsService` decides on them.
 */
@Injectable({ providedIn: 'root' })
export class MatchResultFlowService {
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly auth = inject(FirebaseAuthService);
  private readonly entered = cellOfUser(typedBy);
  readonly overrides = this.entered.asReadonly();
  /** The submitted ones among them, until they are stored. */
  readonly sent = outbox<SentResult>(
    'tovalo-sent-result',
    () => this.currentUser()?.id ?? '',
    (userId) => !this.auth.isConfigured() || this.auth.getCurrentFirebaseUser()?.uid === userId,
  );

  getOverride(matchId: string): MatchResultOverride | undefined {
    return this.overrides().get(matchId);
  }

  getSent(matchId: string): Unsent<SentResult> | undefined {
    return this.sent.all().find(({ match }) => match.id === matchId);
  }

  /** Returns undefined if the device can't store the result. */
  addSent(result: SentResult): Unsent<SentResult> | undefined {
    this.put(result.match.id, { score: result.score });
    return this.sent.add(result.match.id, result);
  }

  /** Marks the typed result as submitted, on this device only. No page calls this. */
  submitMockResult(matchId: string, fallback?: Score): void {
    this.put(matchId, { status: 'submitted', score: this.getEditableScore(matchId, fallback) });
  }

  /** Makes the result final, on this device only. No page calls this. */
  confirmMockResult(matchId: string, fallback?: Score): void {
    this.setStatus(matchId, 'final', fallback);
  }

  /** No page calls this. */
  finalizeMockResult(matchId: string, fallback?: Score): void {
    this.setStatus(matchId, 'final', fallback);
  }

  /** Sets a status together with the submitted score, not with a score that was only typed on this device. */
  setStatus(matchId: string, status: MatchStatus, fallback?: Score): void {
    const isSent = this.getOverride(matchId)?.status !== undefined;
    const score = !isSent && fallback?.length ? fallback : this.getEditableScore(matchId, fallback);
    this.put(matchId, { status, score });
  }

  updateSetScore(matchId: string, setIndex: number, teamA: number, teamB: number, fallback?: Score): void {
    const score = this.getEditableScore(matchId, fallback);
    while (score.length < setIndex) score.push({ teamA: 0, teamB: 0 });
    score[setIndex] = { teamA: games(teamA), teamB: games(teamB) };
    this.withdraw(matchId);
    this.put(matchId, { ...this.getOverride(matchId), score });
  }

  /** No page calls this. */
  resetScoreToDefault(matchId: string, status: MatchStatus = 'submitted'): void {
    this.put(matchId, { status: this.getOverride(matchId)?.status ?? status, score: openScore() });
  }

  clearOverride(matchId: string): void {
    this.entered.update((kept) => new Map([...kept].filter(([id]) => id !== matchId)));
    this.storeOnDevice(matchId, undefined);
    this.withdraw(matchId);
  }

  /** The next start of the app doesn't restore the result. If it is being sent, that goes on. */
  forgetOnDevice(matchId: string): void {
    this.storeOnDevice(matchId, undefined);
    if (this.getSent(matchId)?.refusal !== undefined) this.withdraw(matchId);
  }

  private withdraw(matchId: string): void {
    const sent = untracked(() => this.getSent(matchId));
    if (sent) this.sent.forget(sent);
  }

  private storeOnDevice(matchId: string, score: Score): void {
    const userId = untracked(this.currentUser)?.id;
    if (userId) storeUnsentResult(userId, matchId, score);
  }

  private getEditableScore(matchId: string, fallback: Score): MatchSetScore[] {
    const entered = [this.getSent(matchId)?.score, this.getOverride(matchId)?.score];
    const score = [...entered, fallback].find((sets) => sets && sets.length > 0);
    return score ? [...score] : openScore();
  }

  private put(matchId: string, override: MatchResultOverride): void {
    this.entered.update((kept) => new Map(kept).set(matchId, override));
    this.storeOnDevice(matchId, override.score);
  }
}
