import { inject, Injectable, untracked } from '@angular/core';

import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { Match, MatchSetScore, MatchStatus } from '../../core/data/matches/match.record';
import { AppLanguageService } from '../../core/language/app-language.service';
import { timeOf } from '../../core/language/text-order';
import { getLeagueIdFromDivisionId } from '../../core/names/competition-id.rules';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { beginMatchChannel } from './match-channel';
import { ChatService } from '../chat/chat.service';
import type { ToldOnce } from '../chat/messages/message-sending.topic';
import type { WorkflowMessage } from './messages/message-parts.rules';
import { scheduleOvertakenMessage } from './messages/schedule-messages.rules';
import { asStep } from './messages/step-identity.rules';
import { submissionAmong } from './requests/result-request.rules';
import { MatchPeopleService } from '../matches/match-people.service';
import { MatchService, type MatchNews } from '../matches/match.service';
import {
  hasEndedRequest,
  isDecidedAs,
  isSameResult,
  playerApprovalsUserId,
  withApproval,
  withClosedResult,
  withFinalResult,
  withRejectedResult,
  type Decider,
} from '../matches/result-changes.rules';

export type ResultDecisionKind = 'validate' | 'reject' | 'resolve' | 'close';

/** The states of a match in which each decision can be taken. */
const decidable: Record<ResultDecisionKind, readonly MatchStatus[]> = {
  validate: ['submitted'],
  reject: ['submitted', 'confirmed', 'conflict'],
  resolve: ['conflict'],
  close: ['confirmed'],
};

/** As long as the one who decided may still be telling it. */
const closingTakesAtMost = 60_000;
/** The latest messages, among which a channel that was closed once says so. */
const closingIsAmong = 40;

export interface MatchStep {
  /** As the person sees it: a step on a result that others have moved on since is refused, and says who did. */
  readonly match: Match;
  /** From `ChatService.ensureMatchChannel`, to be made when it is missing. Without it only one that is there is told. */
  readonly channel?: ChatChannel;
  /** Begins a channel in which nobody has written yet. */
  readonly about?: WorkflowMessage;
}

interface ResultStep extends MatchStep {
  /** The signed-in user when left out. */
  readonly by?: Decider;
}

interface ResultEntry extends ResultStep {
  readonly score: readonly MatchSetScore[];
  readonly tells: (changed: Match) => WorkflowMessage;
}

export interface ResultDecision extends ResultStep {
  readonly decision: ResultDecisionKind;
  /** Typed by who decides; the stored one counts when left out. */
  readonly score?: readonly MatchSetScore[];
  /** Why a result is rejected. */
  readonly note?: string;
  /** In the caller's own words; with the last of them, the channel of a final match is closed. */
  readonly tells: (changed: Match) => readonly WorkflowMessage[];
}

interface ResultApproval extends ResultStep {
  readonly approved: WorkflowMessage;
  /** Tells the result where its submission never reached the channel. */
  readonly submitted: (match: Match) => WorkflowMessage;
  /** Who has agreed in messages from before matches kept it. */
  readonly earlierApprovals?: readonly string[];
  /** Told where the match had this very approval already, from another device or an earlier try. */
  readonly whenKnown?: () => void;
  readonly whenAll?: { readonly count: number; readonly tells: WorkflowMessage };
  /** So many approvals make the result final. */
  readonly whenEnough?: {
    readonly count: number;
    readonly name: string;
    readonly tells: (changed: Match) => WorkflowMessage;
  };
}

/**
 * Moves a match on and tells its channel, both in one moment. Players submit a result and agree with it, admins decide
 * on it. The match page, the chats, the dashboard's overview and its matches section differ in their words alone, which
 * they hand over as messages of `match-workflow`:
 *
 *     await steps.decideResult({
 *       match,
 *       decision: 'validate',
 *       tells: (changed) => [resultConfirmedMessage(language, 'matches', changed), matchFinalizedMessage(language, changed)],
 *     });
 *
 * Dates, substitutes and whatever else `MatchService` changes go through `changeAndTell`.
 *
 * A step ends when the backend has it, and answers the match as stored. It fails with a sentence that can be shown as it
 * is; nothing has changed then, and the same step can be sent again: if only its answer was lost, it is stored once.
 */
@Injectable({ providedIn: 'root' })
export class MatchStepsService {
  private readonly matches = inject(MatchService);
  private readonly people = inject(MatchPeopleService);
  private readonly chat = inject(ChatService);
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly reader = inject(FirebaseReadService);
  private readonly language = inject(AppLanguageService).language;
  private readonly mayWriteInChats = inject(GlobalAdminAccessService).mayWriteInChats;

  async submitResult({ score, by, tells, ...step }: ResultEntry): Promise<Match> {
    const { name: submittedByName, userId: submittedByUserId } = by ?? this.person('Jogador');
    const submission = { ...referenceTo(step.match), score, submittedByName, submittedByUserId };
    return this.changeAndTell(
      step,
      (news) => this.matches.submitResultFromChat(submission, news),
      (changed, channelId) => [
        { ...tells(changed), ...asStep.submitted(channelId, changed) },
        ...(hasEndedRequest(changed)
          ? [{ ...scheduleOvertakenMessage(this.language()), ...asStep.scheduleRejected(channelId, changed) }]
          : []),
      ],
    );
  }

  async decideResult({ decision, score, note = '', by, tells, ...step }: ResultDecision): Promise<Match> {
    const { match: seen } = step;
    const decider = by ?? this.person('Admin');
    const typed = score && this.validScore(seen, score);
    const decide = (stored: Match, now: string): Partial<Match> => {
      const wanted = typed ?? stored.score;
      if (isDecidedAs(stored, decision === 'reject' ? { note } : { score: wanted }, decider)) return {};
      if (!decidable[decision].includes(stored.status) || !isSameResult(seen, stored)) this.matches.refuse(stored);
      if (decision === 'reject') return withRejectedResult(stored, note, decider, now);
      if (decision === 'close') return withClosedResult(stored, wanted, decider, now);
      const { name: validatedByName, userId: validatedByUserId } = decider;
      return withFinalResult(stored, wanted, { validatedByName, validatedByUserId }, now);
    };
    return this.changeAndTell(
      step,
      (news) => this.matches.change(referenceTo(seen), decide, news),
      (changed, channelId) => {
        if (changed.status !== 'final') {
          return tells(changed).map((message) => ({ ...message, ...asStep.rejected(channelId, changed) }));
        }
        return tells(changed).map((message, place, { length }) => {
          const left = length - 1 - place;
          const archivedByUserId = left === 0 ? decider.userId : undefined;
          return { ...message, ...asStep.final(channelId, changed, left), archivedByUserId };
        });
      },
    );
  }

  /** Somebody who plays agrees with the submitted result; it counts once. */
  async acceptResult(approval: ResultApproval): Promise<Match> {
    const { by, approved, submitted, earlierApprovals = [], whenKnown, whenAll, whenEnough, ...step } = approval;
    const { match: seen } = step;
    const { userId } = by ?? this.person('Jogador');
    const approversOf = ({ workflowMeta }: Match) =>
      new Set([...earlierApprovals, ...(workflowMeta?.approvedByUserIds ?? [])]);

    const accept = (stored: Match, now: string): Partial<Match> => {
      const { approvedByUserIds, submittedAt } = stored.workflowMeta ?? {};
      if (approvedByUserIds?.includes(userId) && submittedAt === seen.workflowMeta?.submittedAt) {
        whenKnown?.();
        return {};
      }
      if (stored.status !== 'submitted' || !isSameResult(seen, stored)) this.matches.refuse(stored);
      const agreed = withApproval(stored, userId);
      if (!whenEnough || approversOf(agreed).size < whenEnough.count) return agreed;
      const validation = { validatedByName: whenEnough.name, validatedByUserId: playerApprovalsUserId };
      return withFinalResult(agreed, agreed.score, validation, now);
    };
    const tells = (changed: Match, channelId: string): ToldOnce[] => {
      const agreement = { ...approved, ...asStep.approved(channelId, changed, userId) };
      if (changed.status === 'final' && whenEnough) {
        const validation = { ...whenEnough.tells(changed), ...asStep.final(channelId, changed) };
        return [agreement, { ...validation, archivedByUserId: playerApprovalsUserId }];
      }
      const areAllIn = whenAll && approversOf(changed).size >= whenAll.count;
      return areAllIn ? [agreement, { ...whenAll.tells, ...asStep.approvedByAll(channelId, changed) }] : [agreement];
    };

    return this.changeAndTell(
      step,
      async (news, channel) => {
        await this.tellSubmission(channel, seen, submitted);
        return this.matches.change(referenceTo(seen), accept, news);
      },
      tells,
    );
  }

  /**
   * The device that took the last step may have gone before it could close the channel: whoever opens the final match next
   * does it in its place. A channel that has been closed once is open again because an admin wants it so.
   */
  async closeLeftOpen(match: Match, channel: ChatChannel, tells: WorkflowMessage): Promise<void> {
    const { finalizedAt = '', finalizedByUserId } = match.workflowMeta ?? {};
    const isLeft = Date.parse(finalizedAt) < Date.now() - closingTakesAtMost;
    if (match.status !== 'final' || channel.status !== 'active' || channel.archivedAt || !isLeft) return;
    const archivedByUserId = finalizedByUserId || playerApprovalsUserId;
    const wasClosed = ({ systemKind, kind, step, sequence = 0, createdAt }: ChatMessage) =>
      systemKind === 'match_finalized' ||
      // What opened it again: everything else that is told of a match is a step, or begins its channel.
      (kind === 'system' && !step && sequence > 1 && timeOf(createdAt) > timeOf(finalizedAt));
    try {
      // What the app holds may be the newest messages alone, while the others are on their way.
      const messages = await this.reader.getLatestMessagesForChannel(channel.id, closingIsAmong);
      // Where people have gone on talking for long, what closed it is further back.
      const hasGoneOn =
        messages.length >= closingIsAmong && messages.every(({ createdAt }) => timeOf(createdAt) > timeOf(finalizedAt));
      if (hasGoneOn || messages.some(wasClosed)) return;
      await this.chat.tellOnce(channel, { ...tells, ...asStep.final(channel.id, match), archivedByUserId });
    } catch (error) {
      console.error('Failed to close the channel of a final match:', error);
    }
  }

  /**
   * `change` hands the news on to the operation of `MatchService` that it calls. What is told is known by the change (see
   * `asStep`), not by who tells it or in which words: `tellsOf` is asked several times, and answers the same for the same
   * match.
   */
  async changeAndTell(
    step: MatchStep,
    change: (news: MatchNews, channel: ChatChannel) => Promise<Match>,
    tellsOf: (changed: Match, channelId: string) => readonly ToldOnce[],
  ): Promise<Match> {
    // Whoever tried in vain to tell it would wait for rights that never come.
    const isTold = untracked(this.mayWriteInChats);
    const tells: typeof tellsOf = (changed, channelId) =>
      isTold
        ? tellsOf(
            untracked(() => this.people.withNamesOfNow(changed)),
            channelId,
          )
        : [];
    const channel = await this.prepareChannel(isTold ? step : { match: step.match });
    const news: MatchNews = {
      channelId: channel.id,
      of: (changed) => {
        const [first] = tells(changed, channel.id);
        if (!first) return undefined;
        const { isFirst, archivedByUserId } = first;
        return { channel, message: this.chat.newSystemMessage(channel, first), isFirst, archivedByUserId };
      },
      sent: this.chat.takeStoredMessage,
    };
    const changed = await change(news, channel);
    try {
      // The first message went with the match; the step is done whatever becomes of the others.
      for (const message of tells(changed, channel.id).slice(1)) {
        await this.chat.tellOnce(channel, message);
      }
    } catch (error) {
      console.error('Failed to tell a step in its match channel:', error);
    }
    return changed;
  }

  private person(nameless: string): Decider {
    const user = untracked(this.currentUser);
    return { name: user?.name.trim() || nameless, userId: user?.id ?? 'unknown-user' };
  }

  private validScore(match: Match, typed: readonly MatchSetScore[]): readonly MatchSetScore[] {
    const { score, error } = this.matches.validateResultScoreForMatch(match, typed);
    if (error !== undefined) throw new Error(error);
    return score;
  }

  /** A channel that can't be had does not keep a result from being stored; a backend out of reach does. */
  private async prepareChannel({ match, channel, about }: MatchStep): Promise<ChatChannel> {
    if (channel) {
      try {
        if (about) await beginMatchChannel(this.chat, channel, about);
        else await this.chat.persistMatchChannel(channel);
      } catch (error) {
        const { code } = error as { code?: unknown };
        if (code === 'unavailable' || code === 'deadline-exceeded') throw error;
        console.error('Failed to prepare a match channel:', error);
      }
    }
    const { divisionId, id: matchId } = match;
    const leagueId = getLeagueIdFromDivisionId(divisionId);
    const id = this.chat.getMatchChannelId(leagueId, matchId);
    const known = untracked(() => this.chat.getChannelById(id));
    return known ?? { id, leagueId, divisionId, matchId, type: 'match', status: 'active', title: '', createdAt: '' };
  }

  /** Whoever agrees must find in the channel what they agree with. */
  private async tellSubmission(
    channel: ChatChannel,
    match: Match,
    submitted: (match: Match) => WorkflowMessage,
  ): Promise<void> {
    await this.chat.ensureLatestMessagesForChannel(channel.id);
    const messages = untracked(() => this.chat.getMessagesForChannelId(channel.id));
    if (submissionAmong(messages, match)) return;
    try {
      await this.chat.tellOnce(channel, { ...submitted(match), ...asStep.submitted(channel.id, match) });
    } catch (error) {
      // The match has moved on since: the change that follows says how.
      if ((error as { code?: unknown }).code !== 'permission-denied') throw error;
    }
  }
}

const referenceTo = ({ divisionId, id: matchId }: Match) => ({ divisionId, matchId });
