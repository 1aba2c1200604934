import { inject, Injectable, untracked } from '@angular/core';

import { keepUnsentResult, unsentResults } from '../../core/data/matches/unsent-results';
import { cellOfUser } from '../../core/session/cell-of-user';
import { CurrentUserService } from '../../core/session/current-user.service';
import type { MatchSetScore, MatchStatus } from '../../core/data/matches/match.record';

/** A result that was entered on a page, but is not stored yet. */
export interface MatchResultOverride {
  readonly status?: MatchStatus;
  readonly score?: readonly MatchSetScore[];
}

type Score = readonly MatchSetScore[] | undefined;

const openScore = (): MatchSetScore[] => Array.from({ length: 3 }, () => ({ teamA: 0, teamB: 0 }));

const games = (value: number): number => (Number.isFinite(value) ? Math.max(0, Math.floor(value)) : 0);

const typedBy = (userId: string | undefined): ReadonlyMap<string, MatchResultOverride> =>
  new Map(Object.entries(unsentResults(userId)).map(([matchId, score]) => [matchId, { score }]));

/**
 * Results that the user has typed, but not submitted. They survive a restart of the app. `MatchStepsService` submits a
 * result and decides on it.
 */
@Injectable({ providedIn: 'root' })
export class MatchResultFlowService {
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly entered = cellOfUser(typedBy);
  readonly overrides = this.entered.asReadonly();

  getOverride(matchId: string): MatchResultOverride | undefined {
    return this.overrides().get(matchId);
  }

  submitMockResult(matchId: string, fallback?: Score): void {
    this.put(matchId, { status: 'submitted', score: this.getEditableScore(matchId, fallback) });
  }

  /** Makes the result final. No page calls this. */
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
    score[setIndex] = { teamA: games(teamA), teamB: games(teamB) };
    this.put(matchId, { ...this.getOverride(matchId), score });
  }

  /** No page calls this. */
  resetScoreToDefault(matchId: string, status: MatchStatus = 'submitted'): void {
    this.put(matchId, { status: this.getOverride(matchId)?.status ?? status, score: openScore() });
  }

  clearOverride(matchId: string): void {
    this.entered.update((kept) => new Map([...kept].filter(([id]) => id !== matchId)));
    this.keepOnDevice(matchId);
  }

  /** Stores the typed score for the next start of the app. Without a score, deletes the stored one. */
  keepOnDevice(matchId: string, score?: Score): void {
    const userId = untracked(this.currentUser)?.id;
    if (userId) keepUnsentResult(userId, matchId, score);
  }

  private getEditableScore(matchId: string, fallback: Score): MatchSetScore[] {
    const score = [this.getOverride(matchId)?.score, fallback].find((sets) => sets && sets.length > 0);
    return score ? [...score] : openScore();
  }

  private put(matchId: string, override: MatchResultOverride): void {
    this.entered.update((kept) => new Map(kept).set(matchId, override));
    this.keepOnDevice(matchId, override.score);
  }
}
