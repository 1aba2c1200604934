import type { AppLanguage } from '../../../core/language/app-language';
import { playerApprovalsUserId, type MatchSetScore } from '../../../core/data/matches/match.record';
import { onCourtLabel } from '../../../core/names/match-player-name.rules';
import {
  chatScoreLabel,
  firstName,
  paragraphs,
  scoreLabel,
  type PlayedMatch,
  type WorkflowMessage,
} from './message-parts.rules';
import { workflowTexts } from './workflow.texts';

function matchAndResult(language: AppLanguage, match: PlayedMatch): string {
  const texts = workflowTexts[language];
  return `${texts.match(onCourtLabel(match))}\n${texts.result(scoreLabel(match.score))}`;
}

/** For a result that became final in the chat: by the decision of an admin, or by the approvals of the players. */
export function resultValidatedMessage(language: AppLanguage, score: readonly MatchSetScore[]): WorkflowMessage {
  const texts = workflowTexts[language];
  const title = `🏁 ${texts.resultValidatedTitle}`;
  const result = texts.officialResult(chatScoreLabel(score));
  return { kind: 'match_finalized', text: paragraphs(title, result, texts.resultValidatedEffect) };
}

export function resultConfirmedMessage(
  language: AppLanguage,
  writer: 'matches' | 'dashboard',
  match: PlayedMatch,
): WorkflowMessage {
  const texts = workflowTexts[language];
  const effect = writer === 'matches' ? texts.resultConfirmedClosed : texts.resultConfirmedReady;
  const text = paragraphs(`✅ ${texts.resultConfirmedTitle}`, matchAndResult(language, match), effect);
  return { kind: 'match_result_confirmed', text };
}

export function resultRejectedMessage(
  language: AppLanguage,
  writer: 'match' | 'matches',
  match: PlayedMatch,
  typed: { readonly name?: string; readonly note?: string } = {},
): WorkflowMessage {
  const texts = workflowTexts[language];
  const name = firstName(match.workflowMeta?.conflictMarkedByName, typed.name, 'Admin');
  const note = firstName(match.workflowMeta?.conflictReason, typed.note, texts.sentBackForCorrection);
  return {
    kind: writer === 'match' ? 'match_result_confirmed' : 'announcement',
    text: paragraphs(
      `❌ ${texts.resultRejectedTitle}`,
      texts.rejectedBy(name),
      `${matchAndResult(language, match)}\n${texts.note(note)}`,
      texts.submitAgain,
    ),
  };
}

export function conflictResolvedMessage(language: AppLanguage, match: PlayedMatch): WorkflowMessage {
  const texts = workflowTexts[language];
  const result = `${texts.match(onCourtLabel(match))}\n${texts.acceptedResult(scoreLabel(match.score))}`;
  const text = paragraphs(`✅ ${texts.conflictResolvedTitle}`, result, texts.conflictResolvedEffect);
  return { kind: 'match_result_confirmed', text };
}

export function matchFinalizedMessage(language: AppLanguage, match: PlayedMatch): WorkflowMessage {
  const texts = workflowTexts[language];
  const title = `🏁 ${texts.matchFinalizedTitle}`;
  return { kind: 'match_finalized', text: paragraphs(title, matchAndResult(language, match), texts.chatIsArchived) };
}

/** Recorded as the decider when the approvals of the players make a result final. */
export const playerApprovals = {
  userId: playerApprovalsUserId,
  count: 3,
  name: (language: AppLanguage): string => workflowTexts[language].playerApprovals,
} as const;
