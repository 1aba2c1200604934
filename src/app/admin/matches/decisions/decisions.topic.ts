import { inject } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { Match } from '../../../core/data/matches/match.record';
import { getMatchPlayerDisplayName } from '../../../core/names/match-player-name.rules';
import { ChatService } from '../../../domain/chat/chat.service';
import {
  conflictResolvedMessage,
  matchFinalizedMessage,
  resultConfirmedMessage,
  resultRejectedMessage,
} from '../../../domain/chat/workflow/match-workflow';
import { playerNamesOf, withPlayers } from '../../../domain/matches/match-players.rules';
import { MatchStepsService, type ResultDecision } from '../../../domain/matches/match-steps.service';
import { MatchService } from '../../../domain/matches/match.service';
import { RoundService } from '../../../domain/matches/round.service';
import { DialogsService } from '../../../shared/dialogs.service';
import { buildAdminMatchPlayersLabel } from '../../shared/matches/match-labels.rules';
import { busyMatches } from '../busy-matches';
import type { MatchItem, ResultItem } from '../lists/match-items';
import type { MatchFeedbackTopic } from '../match-feedback.topic';
import { queueTexts } from '../queue/queue.texts';
import type { QueueTopic } from '../queue/queue.topic';
import type { MatchesSeasonTopic } from '../season.topic';
import { decisionTexts, type DecisionWords } from './decision.texts';

type MatchReference = Pick<MatchItem, 'divisionId' | 'matchId'>;

const decidedFrom = { validate: 'submitted', reject: 'submitted', resolve: 'conflict', close: 'confirmed' } as const;
type DecisionKind = keyof typeof decidedFrom;

const longestNote = 240;

/** Messages name those who have played. */
const asPlayed = (match: Match): Match =>
  withPlayers(match, ({ name }) => ({ name: getMatchPlayerDisplayName(match, name) }));

export type DecisionsTopic = ReturnType<typeof decisionsTopic>;

/** What an admin decides on a result: confirm it, reject it, accept it in spite of a conflict, close the match. */
export function decisionsTopic(season: MatchesSeasonTopic, feedback: MatchFeedbackTopic, queue: QueueTopic) {
  const matches = inject(MatchService);
  const steps = inject(MatchStepsService);
  const chat = inject(ChatService);
  const rounds = inject(RoundService);
  const dialogs = inject(DialogsService);
  const { language, selectedLeague } = season;
  const busy = { validate: busyMatches(), reject: busyMatches(), resolve: busyMatches(), close: busyMatches() };
  const texts = () => decisionTexts[language()];

  const tells: Record<DecisionKind, ResultDecision['tells']> = {
    validate: (match) => [
      resultConfirmedMessage(language(), 'matches', asPlayed(match)),
      matchFinalizedMessage(language(), asPlayed(match)),
    ],
    reject: (match) => [resultRejectedMessage(language(), 'matches', asPlayed(match))],
    resolve: (match) => [
      conflictResolvedMessage(language(), asPlayed(match)),
      matchFinalizedMessage(language(), asPlayed(match)),
    ],
    close: (match) => [matchFinalizedMessage(language(), asPlayed(match))],
  };

  /** The players must read why a result comes back, also where nobody has written yet. */
  function channelFor(match: Match): ChatChannel | undefined {
    const league = selectedLeague();
    if (!league) return undefined;
    const { roundId, divisionId, id: matchId } = match;
    const known = chat.getChannelById(chat.getMatchChannelId(league.id, matchId));
    return (
      known ??
      chat.ensureMatchChannel({
        leagueId: league.id,
        matchId,
        divisionId,
        title: `${texts().matchChatTitlePrefix} · ${rounds.getRoundById(roundId)?.name ?? roundId}`,
        subtitle: buildAdminMatchPlayersLabel(match),
        participantNames: playerNamesOf(match).filter((name) => name.trim() !== ''),
      })
    );
  }

  /** True when the match is decided and stored; whatever else happens is told in words. */
  async function decide(decision: DecisionKind, item: MatchReference, note?: string): Promise<boolean> {
    const words: DecisionWords = texts()[decision];
    const refuse = (reason: string): boolean => {
      feedback.setMatchError(reason);
      return false;
    };
    feedback.clearMatchFeedback();
    if (!season.isMatchDivisionInActiveLeague(item.divisionId)) return refuse(texts().otherLeague);
    const match = matches.getMatchById(item.divisionId, item.matchId);
    if (!match) return refuse(texts().notFound);
    if (match.status !== decidedFrom[decision]) {
      return refuse(words[match.status] ?? words.other);
    }
    return busy[decision].while(item, async () => {
      try {
        const channel = decision === 'reject' ? channelFor(match) : undefined;
        const decided = await steps.decideResult({ match, decision, note, channel, tells: tells[decision] });
        feedback.setMatchMessage(words.success(buildAdminMatchPlayersLabel(decided)));
        return true;
      } catch (error) {
        return refuse(failureText(error, words.error));
      }
    });
  }

  async function promptRejectSubmittedResultNote(item: ResultItem): Promise<string | undefined> {
    const { rejectTitle, rejectMessage, resultLine, notePlaceholder, noteMissing, cancelLabel } = texts();
    const typed = await dialogs.prompt({
      heading: rejectTitle,
      message: [rejectMessage, item.playersLabel, resultLine(item.scoreLabel)].join('\n'),
      placeholder: notePlaceholder,
      longest: longestNote,
      confirm: queueTexts[language()].matchQueueRejectActionLabel,
      cancel: cancelLabel,
      destructive: true,
    });
    const note = typed?.trim();
    if (note === '') feedback.setMatchError(noteMissing);
    return note || undefined;
  }

  async function confirmPendingMatch(item: MatchReference): Promise<void> {
    if (!busy.validate.has(item)) await decide('validate', item);
  }

  async function finalizeConfirmedMatch(item: MatchReference): Promise<void> {
    if (!busy.close.has(item)) await decide('close', item);
  }

  async function resolveMatchConflict(item: MatchReference): Promise<boolean> {
    if (busy.resolve.has(item)) return false;
    const { resolveTitle, resolveMessage, cancelLabel } = texts();
    const isSure = await dialogs.confirm({
      heading: resolveTitle,
      message: resolveMessage,
      confirm: queueTexts[language()].matchQueueConflictActionLabel,
      cancel: cancelLabel,
      destructive: true,
    });
    return isSure && !busy.resolve.has(item) && decide('resolve', item);
  }

  async function rejectSubmittedMatchResult(item: ResultItem): Promise<void> {
    if (busy.reject.has(item)) return;
    const note = await promptRejectSubmittedResultNote(item);
    if (note === undefined || busy.reject.has(item)) return;
    if (await decide('reject', item, note)) queue.closeMatchValidationDetails();
  }

  const primary = {
    submitted: {
      busy: busy.validate,
      run: confirmPendingMatch,
      labels: ['pendingConfirmNowLabel', 'pendingConfirmingNowLabel'],
    },
    confirmed: { busy: busy.close, run: finalizeConfirmedMatch, labels: ['finalizeNowLabel', 'finalizingNowLabel'] },
    conflict: {
      busy: busy.resolve,
      run: resolveMatchConflict,
      labels: ['matchQueueConflictActionLabel', 'matchResolvingConflictLabel'],
    },
  } as const;
  const isMatchQueuePrimaryActionBusy = (item: ResultItem): boolean => primary[item.status].busy.has(item);

  return {
    confirmPendingMatch,
    finalizeConfirmedMatch,
    resolveMatchConflict,
    rejectSubmittedMatchResult,
    isConfirmingMatch: busy.validate.has,
    isFinalizingMatch: busy.close.has,
    isResolvingMatchConflict: busy.resolve.has,
    isRejectingSubmittedResult: busy.reject.has,
    isMatchQueuePrimaryActionBusy,
    getMatchQueuePrimaryActionLabel(item: ResultItem): string {
      const [idle, running] = primary[item.status].labels;
      return queueTexts[language()][isMatchQueuePrimaryActionBusy(item) ? running : idle];
    },
    async runMatchQueuePrimaryAction(item: ResultItem): Promise<void> {
      await primary[item.status].run(item);
      if (item.status !== 'conflict') queue.closeMatchValidationDetails();
    },
    openMatchValidationDetails: queue.openMatchValidationDetails,
  };
}
