import { inject, Injectable, untracked } from '@angular/core';

import { codeOf } from '../../core/connection/failure.rules';
import { beforeWrite } from '../../core/connection/patience';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import {
  playerApprovalsUserId,
  type Match,
  type MatchSetScore,
  type MatchStatus,
} from '../../core/data/matches/match.record';
import type { ToldStep } from '../../core/data/chat/told-step.record';
import { normalizeAppLanguage } from '../../core/language/app-language';
import { AppLanguageService } from '../../core/language/app-language.service';
import { timeOf } from '../../core/language/text-order';
import { getLeagueIdFromDivisionId } from '../../core/names/competition-id.rules';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { clock } from '../../core/tools/clock';
import { beginMatchChannel } from './match-channel';
import { ChatService } from '../chat/chat.service';
import type { ToldOnce } from '../chat/messages/message-sending.topic';
import type { WorkflowMessage } from './messages/message-parts.rules';
import { messageInMatch } from './messages/player-steps.rules';
import { playerApprovals } from './messages/result-messages.rules';
import { asStep, type StepIdentity } from './messages/step-identity.rules';
import { MatchRequestsService } from './requests/match-requests.service';
import { submissionAmong } from './requests/result-request.rules';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { refuseOvertaken, type MatchRule } from '../matches/match-changes.rules';
import { MatchPeopleService } from '../matches/match-people.service';
import { MatchResultFlowService } from '../matches/match-result-flow.service';
import { validScore } from '../matches/match-score.rules';
import { MatchService } from '../matches/match.service';
import {
  hasEndedRequest,
  isDecidedAs,
  isSameResult,
  withApproval,
  withClosedResult,
  withFinalResult,
  withRejectedResult,
  withSubmittedResult,
  type Decider,
  type ResultSubmission,
} from '../matches/result-changes.rules';

export type ResultDecisionKind = 'validate' | 'reject' | 'resolve' | 'close';

/** The match states in which each decision is possible. */
const decidable: Record<ResultDecisionKind, readonly MatchStatus[]> = {
  validate: ['submitted'],
  reject: ['submitted', 'confirmed', 'conflict'],
  resolve: ['conflict'],
  close: ['confirmed'],
};

/** After a final result, the device that took the last step has this long to close the channel, in milliseconds. */
const closingTakesAtMost = 60_000;
/** How many of the latest messages are searched for an earlier closing of the channel. */
const closingSearchLimit = 40;

export interface MatchStep {
  /**
   * The match as the user sees it. If another user has changed the result since, the step fails with an error that says
   * so.
   */
  readonly match: Match;
  /**
   * The match's channel, from `ChatService.ensureMatchChannel`. It is created if it is missing. Without this field,
   * messages are only posted if the channel exists.
   */
  readonly channel?: ChatChannel;
  /** The first message of a new channel. */
  readonly about?: Pick<ToldOnce, 'kind' | 'text' | 'step'>;
  /** Called once the message about the change is stored. */
  readonly whenTold?: () => void;
  readonly telling?: Telling;
  /** Posts the message about the submitted result first, if it is missing in the channel. */
  readonly needsSubmission?: boolean;
}

/** The language of the messages, by default that of the app, and the page whose words they have. */
export type Telling = Pick<ToldStep, 'language' | 'page'>;

/** A message with its text, or a step of the user, which gets the usual text. */
type News = ToldOnce | (StepIdentity & Pick<ToldOnce, 'archivedByUserId'>);

interface ResultStep extends MatchStep {
  /** Default: the signed-in user. */
  readonly by?: Decider;
}

interface ResultEntry extends ResultStep, Pick<ResultSubmission, 'isWithdrawn'> {
  readonly score: readonly MatchSetScore[];
}

export interface ResultDecision extends ResultStep {
  readonly decision: ResultDecisionKind;
  /** The score that was entered with the decision. Default: the stored score. */
  readonly score?: readonly MatchSetScore[];
  /** Why a result is rejected. */
  readonly note?: string;
  /** The messages for the channel. The last one closes the channel of a final match. */
  readonly tells: (changed: Match) => readonly WorkflowMessage[];
}

interface ResultApproval extends ResultStep {
  /** Accounts that approved in a message, from before approvals were stored in the match. */
  readonly earlierApprovals?: readonly string[];
  /** Called if the match already has this approval, from another device or an earlier attempt. */
  readonly whenKnown?: () => void;
  /** How many approvals all players give together. */
  readonly all?: number;
  /** How many approvals make the result final. */
  readonly enough?: number;
}

/**
 * Changes a match and posts the change in its channel, in one transaction. Players submit and accept results, admins
 * decide on them. The steps of players have the same texts everywhere. For their decisions, admins pass messages of
 * `match-workflow`:
 *
 *     await steps.decideResult({
 *       match,
 *       decision: 'validate',
 *       tells: (changed) => [resultConfirmedMessage(language, 'matches', changed), matchFinalizedMessage(language, changed)],
 *     });
 *
 * Dates, substitutes and other changes go through `changeAndTell`, with the rules of `match-changes.rules.ts`.
 *
 * A step resolves with the stored match. If it fails, nothing has changed, and its error can be shown as it is. A retry
 * is idempotent: a step whose response was lost is stored once.
 */
@Injectable({ providedIn: 'root' })
export class MatchStepsService {
  private readonly matches = inject(MatchService);
  private readonly results = inject(MatchResultFlowService);
  private readonly people = inject(MatchPeopleService);
  private readonly memberships = inject(DivisionMembershipService);
  private readonly requests = inject(MatchRequestsService);
  private readonly chat = inject(ChatService);
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly reader = inject(FirebaseReadService);
  private readonly language = inject(AppLanguageService).language;
  private readonly mayWriteInChats = inject(GlobalAdminAccessService).mayWriteInChats;

  async submitResult({ score, by, isWithdrawn, ...step }: ResultEntry): Promise<Match> {
    const { name: submittedByName, userId: submittedByUserId } = by ?? this.person('Jogador');
    const submission = { seen: step.match, score, submittedByName, submittedByUserId, isWithdrawn };
    return this.changeAndTell(
      step,
      (stored, now, settings) => withSubmittedResult(stored, submission, now, settings),
      (changed, channelId) => [
        asStep.submitted(channelId, changed),
        ...(hasEndedRequest(changed) ? [asStep.scheduleRejected(channelId, changed)] : []),
      ],
    );
  }

  async decideResult({ decision, score, note = '', by, tells, ...step }: ResultDecision): Promise<Match> {
    const { match: seen } = step;
    const decider = by ?? this.person('Admin');
    const decide: MatchRule = (stored, now, settings) => {
      const wanted = score ? validScore(score, settings) : stored.score;
      if (isDecidedAs(stored, decision === 'reject' ? { note } : { score: wanted }, decider)) return {};
      if (!decidable[decision].includes(stored.status) || !isSameResult(seen, stored)) refuseOvertaken(stored);
      if (decision === 'reject') return withRejectedResult(stored, note, decider, now);
      if (decision === 'close') return withClosedResult(stored, wanted, decider, now);
      const { name: validatedByName, userId: validatedByUserId } = decider;
      return withFinalResult(stored, wanted, { validatedByName, validatedByUserId }, now);
    };
    return this.changeAndTell(step, decide, (changed, channelId) => {
      if (changed.status !== 'final') {
        return tells(changed).map((message) => ({ ...message, ...asStep.rejected(channelId, changed) }));
      }
      return tells(changed).map((message, place, { length }) => {
        const left = length - 1 - place;
        const archivedByUserId = left === 0 ? decider.userId : undefined;
        return { ...message, ...asStep.final(channelId, changed, left), archivedByUserId };
      });
    });
  }

  /** A player accepts the submitted result. Each account counts once. */
  async acceptResult(approval: ResultApproval): Promise<Match> {
    const { by, earlierApprovals = [], whenKnown, all = Infinity, enough = Infinity, ...step } = approval;
    const { match: seen } = step;
    const { userId } = by ?? this.person('Jogador');
    const approversOf = ({ workflowMeta }: Match) =>
      new Set([...earlierApprovals, ...(workflowMeta?.approvedByUserIds ?? [])]);

    const accept: MatchRule = (stored, now) => {
      const { approvedByUserIds, submittedAt } = stored.workflowMeta ?? {};
      if (approvedByUserIds?.includes(userId) && submittedAt === seen.workflowMeta?.submittedAt) {
        whenKnown?.();
        return {};
      }
      if (stored.status !== 'submitted' || !isSameResult(seen, stored)) refuseOvertaken(stored);
      const agreed = withApproval(stored, userId);
      if (approversOf(agreed).size < enough) return agreed;
      const validatedByName = playerApprovals.name(normalizeAppLanguage(step.telling?.language ?? this.language()));
      const validation = { validatedByName, validatedByUserId: playerApprovalsUserId };
      return withFinalResult(agreed, agreed.score, validation, now);
    };
    const tells = (changed: Match, channelId: string): News[] => {
      const agreement = asStep.approved(channelId, changed, userId);
      if (changed.status === 'final') {
        return [agreement, { ...asStep.final(channelId, changed), archivedByUserId: playerApprovalsUserId }];
      }
      return approversOf(changed).size >= all ? [agreement, asStep.approvedByAll(channelId, changed)] : [agreement];
    };

    const changed = await this.changeAndTell({ ...step, needsSubmission: true }, accept, tells);
    // The user has accepted another result than the one that they typed.
    this.results.clearOverride(seen.id);
    return changed;
  }

  /**
   * Closes the channel of a final match if the device that took the last step could not. A channel that was already
   * closed once stays open: an admin has reopened it.
   */
  async closeLeftOpen(match: Match, channel: ChatChannel, telling: Telling): Promise<void> {
    const { finalizedAt = '', finalizedByUserId } = match.workflowMeta ?? {};
    const isLeft = Date.parse(finalizedAt) < clock.now().getTime() - closingTakesAtMost;
    if (match.status !== 'final' || channel.status !== 'active' || channel.archivedAt || !isLeft) return;
    const archivedByUserId = finalizedByUserId || playerApprovalsUserId;
    const wasClosed = ({ systemKind, kind, step, sequence = 0, createdAt }: ChatMessage) =>
      systemKind === 'match_finalized' ||
      // After the final result, only system messages about closing or reopening the channel have no step.
      (kind === 'system' && !step && sequence > 1 && timeOf(createdAt) > timeOf(finalizedAt));
    try {
      // Read the messages here: the chat service may have loaded only some of the latest ones.
      const messages = await this.reader.getLatestMessagesForChannel(channel.id, closingSearchLimit);
      // If all these messages are newer than the final result, the message that closed the channel may be missing.
      const hasGoneOn =
        messages.length >= closingSearchLimit &&
        messages.every(({ createdAt }) => timeOf(createdAt) > timeOf(finalizedAt));
      if (hasGoneOn || messages.some(wasClosed)) return;
      const closing = this.messageAbout(match, asStep.final(channel.id, match), telling);
      await this.chat.tellOnce(channel, { ...closing, archivedByUserId });
    } catch (error) {
      console.error('Failed to close the channel of a final match:', error);
    }
  }

  /**
   * Changes the stored match by `change`, and posts the messages of `tellsOf` in its channel. Their ids derive from the
   * change (see `asStep`), not from their author or text. `tellsOf` is called several times, and must return the same
   * for the same match.
   */
  async changeAndTell(
    step: MatchStep,
    change: MatchRule,
    tellsOf: (changed: Match, channelId: string) => readonly News[],
  ): Promise<Match> {
    const { match, telling, needsSubmission, whenTold } = step;
    const isTold = untracked(() => this.mayTell(match));
    const channel = await this.prepareChannel(isTold ? step : { match });
    if (needsSubmission) await this.tellSubmission(channel, match, telling);
    const tells = (changed: Match) => {
      const named = untracked(() => this.people.withNamesOfNow(changed));
      const news = isTold ? tellsOf(named, channel.id) : [];
      return news.map((one) => ('text' in one ? one : this.messageAbout(named, one, telling)));
    };
    const reference = { divisionId: match.divisionId, matchId: match.id };
    const changed = await this.matches.change(reference, change, {
      channelId: channel.id,
      of: (stored) => {
        const [first] = tells(stored);
        return first && this.chat.newsFor(channel, first);
      },
      whenTold,
    });
    try {
      // The first message was stored with the match. The step has succeeded even if the others fail.
      for (const message of tells(changed).slice(1)) {
        await this.chat.tellOnce(channel, message);
      }
    } catch (error) {
      console.error('Failed to post a step in its match channel:', error);
    }
    return changed;
  }

  /** The message about a step that the user takes. */
  messageAbout(changed: Match, identity: StepIdentity, telling?: Telling, says = messageInMatch): ToldOnce {
    return untracked(() => {
      const match = this.people.withNamesOfNow(changed);
      const members = this.memberships.getMembersForDivision(match.divisionId);
      const { name: senderName, userId: senderUserId } = this.person('Jogador');
      const sender = { senderName, senderUserId };
      const step = { ...identity.step!, language: this.language(), ...telling };
      const said = says(step, { match, members, viewer: this.requests.viewer(), sender, isNew: true })!;
      return { ...identity, step, ...said };
    });
  }

  /** The server would deny messages of support sessions, and of players if only admins may write in the channel. */
  private mayTell(match: Match): boolean {
    const channelId = this.chat.getMatchChannelId(getLeagueIdFromDivisionId(match.divisionId), match.id);
    // Without a row, the channel is new, or not loaded yet.
    const row = this.chat.getChannelMembership(channelId);
    return this.mayWriteInChats() && (!row || row.canWrite || row.canManage);
  }

  private person(nameless: string): Decider {
    const user = untracked(this.currentUser);
    return { name: user?.name.trim() || nameless, userId: user?.id ?? 'unknown-user' };
  }

  /**
   * Returns the match's channel. If the step has a `channel`, creates it if it is missing. If that fails, the step goes
   * on, unless the backend is unreachable.
   */
  private async prepareChannel({ match, channel, about }: MatchStep): Promise<ChatChannel> {
    if (channel) {
      try {
        if (about) await beginMatchChannel(this.chat, channel, about);
        else await this.chat.persistMatchChannel(channel);
      } catch (error) {
        if (['unavailable', 'deadline-exceeded'].includes(codeOf(error))) throw error;
        console.error('Failed to prepare a match channel:', error);
      }
    }
    const { divisionId, id: matchId } = match;
    const leagueId = getLeagueIdFromDivisionId(divisionId);
    const id = this.chat.getMatchChannelId(leagueId, matchId);
    const held = untracked(() => this.chat.getChannelById(id)) ?? channel;
    if (held) return held;
    return { id, leagueId, divisionId, matchId, type: 'match', status: 'active', title: '', createdAt: '' };
  }

  /**
   * Posts the message about the submitted result if it is missing, so that the channel shows what the player accepts.
   */
  private async tellSubmission(channel: ChatChannel, match: Match, telling?: Telling): Promise<void> {
    await beforeWrite(this.chat.ensureLatestMessagesForChannel(channel.id));
    const messages = untracked(() => this.chat.getMessagesForChannelId(channel.id));
    if (submissionAmong(messages, match)) return;
    try {
      const submission = asStep.submitted(channel.id, match);
      await this.chat.tellOnce(channel, this.messageAbout(match, submission, { ...telling, page: 'match' }));
    } catch (error) {
      // The match has changed since. Ignore this error: the change of the match, which runs next, fails with the
      // reason.
      if (codeOf(error) !== 'permission-denied') throw error;
    }
  }
}
