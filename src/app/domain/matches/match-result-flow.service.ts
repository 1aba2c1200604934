import { computed, inject, Injectable, untracked, type Signal } from '@angular/core';

import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { ChatSystemMessageKind } from '../../core/data/chat/chat-message-kind';
import type { ToldStep } from '../../core/data/chat/told-step.record';
import type { Match, MatchSetScore, MatchStatus } from '../../core/data/matches/match.record';
import { getLeagueIdFromDivisionId } from '../../core/names/competition-id.rules';
import { OpenContextService } from '../../core/selection/open-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { keptDrafts } from '../../core/session/kept-input';
import { outbox, type Unsent } from '../../core/session/outbox';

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
  readonly about?: { readonly kind: ChatSystemMessageKind; readonly text: string; readonly step?: ToldStep };
}

type Score = readonly MatchSetScore[] | undefined;

const openScore = (): MatchSetScore[] => Array.from({ length: 3 }, () => ({ teamA: 0, teamB: 0 }));

/** Reads the games that the user has typed; 0 if they are invalid. The upper limit is checked with the whole result. */
const games = (value: number): number => (Number.isFinite(value) ? Math.max(0, Math.floor(value)) : 0);

/**
 * Results that the user has typed, and the server has not stored yet. They survive a restart of the app.
 * `SentResultsService` submits them, and `MatchStepsService` decides on them.
 */
@Injectable({ providedIn: 'root' })
export class MatchResultFlowService {
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly context = inject(OpenContextService);
  private readonly typed = keptDrafts<MatchResultOverride>('result');
  readonly unsent = outbox<SentResult>({
    name: 'tovalo-sent-result',
    user: () => this.currentUser()?.id ?? '',
    isOpen: ({ match }) => !this.context.isLeagueClosed(getLeagueIdFromDivisionId(match.divisionId)),
    withdrawn: ({ id, score }) => this.typed.put(id, { score }),
  });
  readonly overrides: Signal<ReadonlyMap<string, MatchResultOverride>> = computed(
    () => new Map([...this.typed.all(), ...this.unsent.sent().map((sent) => [sent.id, sent] as const)]),
  );

  getOverride(matchId: string): MatchResultOverride | undefined {
    return this.overrides().get(matchId);
  }

  getSent(matchId: string): Unsent<SentResult> | undefined {
    return this.unsent.sent().find(({ id }) => id === matchId);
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
    this.put(matchId, { status: this.getOverride(matchId)?.status, score });
  }

  /** No page calls this. */
  resetScoreToDefault(matchId: string, status: MatchStatus = 'submitted'): void {
    this.put(matchId, { status: this.getOverride(matchId)?.status ?? status, score: openScore() });
  }

  clearOverride(matchId: string): void {
    this.unsent.forget(matchId);
    this.typed.put(matchId, undefined);
  }

  /** The next start of the app doesn't restore the result. If it is being sent, that goes on. */
  forgetOnDevice(matchId: string): void {
    const sent = untracked(() => this.getSent(matchId));
    if (sent?.refusal !== undefined) this.unsent.withdraw(sent);
    this.typed.forgetOnDevice(matchId);
  }

  /** Keeps the result until it is stored. Returns undefined if the device can't: then only the typed one stays. */
  send(result: SentResult): Unsent<SentResult> | undefined {
    const sent = this.unsent.add(result.match.id, result);
    if (sent.isLoose) this.unsent.withdraw(sent);
    else this.typed.put(sent.id, undefined);
    return sent.isLoose ? undefined : sent;
  }

  private getEditableScore(matchId: string, fallback: Score): MatchSetScore[] {
    const score = [this.getOverride(matchId)?.score, fallback].find((sets) => sets && sets.length > 0);
    return score ? [...score] : openScore();
  }

  private put(matchId: string, override: MatchResultOverride): void {
    this.unsent.forget(matchId);
    this.typed.put(matchId, override);
    const isTyped = override.score?.some((set) => set.teamA > 0 || set.teamB > 0);
    if (!isTyped) this.typed.forgetOnDevice(matchId);
  }
}
