/*
 * Carries out decisions on match results and reports how they ended. Each decision goes through
 * decide, which marks the match as busy, checks its league, hands the work to the shared result
 * decisions and shows the outcome. A rejection asks for a note first, while the primary action is
 * picked from the status of the item. The queue topic is used to close the details of a match once
 * it has been dealt with.
 */
import { inject } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { Match } from '../../../core/data/matches/match.record';
import { ChatService } from '../../../domain/chat/chat.service';
import {
  conflictResolvedMessage,
  matchFinalizedMessage,
  resultConfirmedMessage,
  resultRejectedMessage,
} from '../../../domain/match-workflow/messages/match-workflow';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { matchParticipants } from '../../../domain/match-workflow/match-channel';
import type { ResultDecision } from '../../../domain/match-workflow/match-steps.service';
import { MatchPeopleService } from '../../../domain/matches/match-people.service';
import { RoundService } from '../../../domain/matches/round.service';
import { DialogsService } from '../../../shared/dialogs.service';
import { ActionMessagesService } from '../../shared/action-messages.service';
import { busyMatches } from '../../shared/matches/busy-matches';
import { buildAdminMatchPlayersLabel } from '../../shared/matches/match-labels.rules';
import {
  injectResultDecisions,
  resultQuestion,
  type AdminDecision,
  type DecisionOutcome,
} from '../../shared/matches/result-decisions';
import type { ResultItem } from '../lists/match-items';
import { queueTexts } from '../queue/validation-queue.texts';
import type { QueueTopic } from '../queue/validation-queue.topic';
import type { MatchesSeasonTopic } from '../matches-season.topic';
import { decisionTexts } from './decision.texts';

/**
 * Given to the prompt as its limit. Trimming the note afterwards can only make it shorter.
 */
const longestNote = 240;

export type DecisionsTopic = ReturnType<typeof decisionsTopic>;

/** An admin's decisions on a result: confirm or reject it, resolve a conflict, or close the match. */
export function decisionsTopic(season: MatchesSeasonTopic, queue: QueueTopic) {
  const decideResult = injectResultDecisions(season.language);
  const chat = inject(ChatService);
  const rounds = inject(RoundService);
  const people = inject(MatchPeopleService);
  const memberships = inject(DivisionMembershipService);
  const dialogs = inject(DialogsService);
  const { showResult, showError } = inject(ActionMessagesService);
  const { language, selectedLeague } = season;
  // One tracker for each kind of decision, so that a button shows progress for its own action and
  // not for another one on the same match.
  const busy = { validate: busyMatches(), reject: busyMatches(), resolve: busyMatches(), close: busyMatches() };
  // A function and not a constant, so each use gets the language selected at that time.
  const texts = () => decisionTexts[language()];

  // The messages that go with each decision, in sending order. Confirming or resolving a result
  // also finalises the match, so these two have a second message for that.
  const tells: Record<AdminDecision, ResultDecision['tells']> = {
    validate: (match) => [
      resultConfirmedMessage(language(), 'matches', match),
      matchFinalizedMessage(language(), match),
    ],
    reject: (match) => [resultRejectedMessage(language(), 'matches', match)],
    resolve: (match) => [conflictResolvedMessage(language(), match), matchFinalizedMessage(language(), match)],
    close: (match) => [matchFinalizedMessage(language(), match)],
  };

  /** The players must see why a result was rejected, so create the match's chat if there is none. */
  function channelFor(match: Match): ChatChannel | undefined {
    const league = selectedLeague();
    // Channel ids are built from the league id, so without a league there is nothing to look up or
    // create.
    if (!league) return undefined;
    const { roundId, divisionId, id: matchId } = match;
    const known = chat.getChannelById(chat.getMatchChannelId(league.id, matchId));
    // An existing channel is used as it is. For a new one, a round named "Ronda 2" gives the
    // Portuguese title "Jogo · Ronda 2"; if the round is not found, its id takes the place of the
    // name.
    return (
      known ??
      chat.ensureMatchChannel({
        leagueId: league.id,
        matchId,
        divisionId,
        title: `${texts().matchChatTitlePrefix} · ${rounds.getRoundById(roundId)?.name ?? roundId}`,
        subtitle: buildAdminMatchPlayersLabel(people.withNamesOfNow(match)),
        ...matchParticipants(match, memberships.getMembersForDivision(divisionId)),
      })
    );
  }

  /** Returns true if the decision was stored, and undefined if the admin cancelled it. */
  async function decide(decision: AdminDecision, item: ResultItem, note?: string): Promise<boolean | undefined> {
    const outcome = await busy[decision].run(item, async (): Promise<DecisionOutcome | undefined> => {
      // Called without a result, so that the message of an earlier decision does not stay while
      // this one runs.
      showResult();
      // Returning here, before decideResult, means that nothing is decided for a match of another
      // league.
      if (!season.isMatchDivisionInActiveLeague(item.divisionId)) return { error: texts().otherLeague };
      return decideResult(item, decision, {
        seen: item.match,
        note,
        tells: tells[decision],
        channelFor: decision === 'reject' ? channelFor : undefined,
      });
    });
    if (outcome) showResult(outcome);
    // An outcome with an error gives false, so callers can tell a failure from a cancelled
    // decision, which gives undefined.
    return outcome && outcome.message !== undefined;
  }

  async function promptRejectSubmittedResultNote(item: ResultItem): Promise<string | undefined> {
    const { rejectTitle, rejectMessage, notePlaceholder, noteMissing, cancelLabel } = texts();
    const typed = await dialogs.prompt({
      heading: rejectTitle,
      ...resultQuestion(language(), rejectMessage, item.playersLabel, item.match.score),
      placeholder: notePlaceholder,
      longest: longestNote,
      confirm: queueTexts[language()].matchQueueRejectActionLabel,
      cancel: cancelLabel,
      destructive: true,
    });
    // A cancelled prompt leaves this undefined and ends silently. A note of spaces only becomes
    // empty and shows an error. Both return undefined, so the caller needs a single check.
    const note = typed?.trim();
    if (note === '') showError(noteMissing);
    return note || undefined;
  }

  async function rejectSubmittedMatchResult(item: ResultItem): Promise<void> {
    // Avoids asking for a note while a rejection of this match is still running.
    if (busy.reject.has(item)) return;
    const note = await promptRejectSubmittedResultNote(item);
    // After a failure the details stay open, so the admin can still see the match the error is
    // about.
    if (note && (await decide('reject', item, note))) closeDetailsOf(item);
  }

  /** The admin may have decided from the list, and opened the details of another match since. */
  function closeDetailsOf({ matchId }: ResultItem): void {
    // With no details open the left side is undefined and nothing is closed.
    if (queue.selectedMatchValidationDetail()?.matchId === matchId) queue.closeMatchValidationDetails();
  }

  // Each status a ResultItem can have has its own entry, so a lookup by item.status cannot miss.
  // Labels are the idle text first and the running text second; the const assertion keeps them as
  // literal keys of the queue texts.
  const primary = {
    submitted: {
      busy: busy.validate,
      run: (item: ResultItem) => decide('validate', item),
      labels: ['pendingConfirmNowLabel', 'pendingConfirmingNowLabel'],
    },
    confirmed: {
      busy: busy.close,
      run: (item: ResultItem) => decide('close', item),
      labels: ['finalizeNowLabel', 'finalizingNowLabel'],
    },
    conflict: {
      busy: busy.resolve,
      run: (item: ResultItem) => decide('resolve', item),
      labels: ['matchQueueConflictActionLabel', 'matchResolvingConflictLabel'],
    },
  } as const;
  const isMatchQueuePrimaryActionBusy = (item: ResultItem): boolean => primary[item.status].busy.has(item);

  return {
    rejectSubmittedMatchResult,
    isRejectingSubmittedResult: (item: ResultItem): boolean => busy.reject.has(item),
    isMatchQueuePrimaryActionBusy,
    getMatchQueuePrimaryActionLabel(item: ResultItem): string {
      // A submitted item reads pendingConfirmNowLabel when idle and pendingConfirmingNowLabel
      // while its confirmation runs.
      const [idle, running] = primary[item.status].labels;
      return queueTexts[language()][isMatchQueuePrimaryActionBusy(item) ? running : idle];
    },
    async runMatchQueuePrimaryAction(item: ResultItem): Promise<void> {
      const isStored = await primary[item.status].run(item);
      if (isStored !== undefined && item.status !== 'conflict') closeDetailsOf(item);
    },
  };
}
