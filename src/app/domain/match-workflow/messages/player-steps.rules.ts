import type { ChatSystemMessageKind } from '../../../core/data/chat/chat-message-kind';
import { speakerOf, type ChatMessage } from '../../../core/data/chat/chat-message.record';
import type { ToldStep } from '../../../core/data/chat/told-step.record';
import type { Match } from '../../../core/data/matches/match.record';
import { normalizeAppLanguage, type AppLanguage } from '../../../core/language/app-language';
import { onCourtLabel } from '../../../core/names/match-player-name.rules';
import { isRealUserId } from '../../../core/names/person-id.rules';
import { partnerOf } from '../../matches/match-players.rules';
import { currentNameIn, nameInMatch, type MatchScene } from '../requests/match-scene.rules';
import { isChosenByAdmins } from '../requests/substitute-requests.rules';
import {
  chatScoreLabel,
  dateLabel,
  paragraphs,
  scoreLabel,
  slotLabel,
  type WorkflowMessage,
} from './message-parts.rules';
import { resultValidatedMessage } from './result-messages.rules';
import { workflowTexts, type WorkflowTexts } from './workflow.texts';

export interface StepScene extends Pick<MatchScene, 'match' | 'members' | 'viewer'> {
  readonly sender?: Pick<ChatMessage, 'senderUserId' | 'senderName' | 'toldByName'>;
  /** Adds what the match is now to the text of a new message. A card leaves it out, because it must not change later. */
  readonly isNew?: boolean;
  /** The date of the match, if the page shows it in its own form. */
  readonly slot?: string;
}

interface Told {
  readonly step: ToldStep;
  readonly language: AppLanguage;
  readonly texts: WorkflowTexts;
  readonly scene: MatchScene;
  readonly now?: Match;
  readonly slot?: string;
  /** The player who has taken the step. */
  readonly name: string;
  /** The player whom the step is about. */
  readonly player: string;
  readonly substitute: string;
  /** An admin has taken the step for the player. */
  readonly isForAnother: boolean;
}
type Says = (told: Told) => WorkflowMessage;

const say = (kind: ChatSystemMessageKind, ...written: readonly string[]): WorkflowMessage => ({
  kind,
  text: paragraphs(...written.filter(Boolean)),
});

/** The score as the page of the match writes it, with the players in a new message. */
const matchAndResult = (texts: WorkflowTexts, now: Match | undefined, score: Match['score']): string =>
  [...(now ? [texts.match(onCourtLabel(now))] : []), texts.result(scoreLabel(score))].join('\n');

/** What the app says in a match's channel about the steps that players take. Steps of admins have their own messages. */
const inMatch: Readonly<Record<ToldStep['happened'], Says | undefined>> = {
  /** Players look up the date here, so the card shows the current one, also after a change. */
  chat_begun: ({ texts, scene: { match }, language, slot }) =>
    say(
      'announcement',
      `💬 ${texts.chatCreatedTitle}`,
      match ? `${texts.match(onCourtLabel(match))}\n${texts.currentSlot(slot ?? slotLabel(language, match))}` : '',
      texts.chatPurpose,
    ),

  result_submitted({ texts, now, player, step: { page, score } }) {
    const isOnPage = page === 'match';
    return say(
      'match_result_submitted',
      `✅ ${texts.resultSubmittedTitle}`,
      texts.submittedBy(player),
      isOnPage ? matchAndResult(texts, now, score) : texts.result(chatScoreLabel(score)),
      isOnPage ? texts.resultForAdmin : texts.resultForPlayers,
    );
  },
  result_approved: ({ texts, name }) => say('match_result_confirmed', texts.resultApproved(name)),
  result_approved_by_all: ({ texts }) => say('match_result_confirmed', texts.resultApprovedByAll),
  result_rejected: undefined,
  result_final: ({ texts, language, now, step: { page, score = [] } }) =>
    page === 'match'
      ? say(
          'match_finalized',
          `🏁 ${texts.matchFinalizedTitle}`,
          matchAndResult(texts, now, score),
          texts.chatIsArchived,
        )
      : resultValidatedMessage(language, score),

  schedule_requested: ({ texts, name, language, step: { date = '', startTime = '' } }) =>
    say(
      'reschedule_requested',
      `📅 ${texts.scheduleRequestTitle}`,
      texts.scheduleRequestedBy(name),
      `${texts.proposedSlot(dateLabel(language, date, startTime), startTime)}\n${texts.technicalSlot(date, startTime)}`,
      texts.scheduleForPlayers,
    ),
  schedule_approved: ({ texts, name }) => say('match_rescheduled', texts.scheduleApproved(name)),
  schedule_approved_by_all: ({ texts }) => say('match_rescheduled', texts.scheduleApprovedByAll),
  schedule_set: undefined,
  /** The player withdraws the request, or the match was played before an admin decided. */
  schedule_rejected: ({ texts, name, step: { score = [] } }) =>
    score.length > 0
      ? say('reschedule_rejected', `📅 ${texts.requestClosedTitle}`, texts.hasResult)
      : say('announcement', `📅 ${texts.scheduleWithdrawnTitle}`, texts.scheduleWithdrawnBy(name)),

  substitute_requested: ({ texts, player, isForAnother }) =>
    say(
      'substitute_requested',
      `🙋 ${texts.substituteRequestTitle}`,
      (isForAnother ? texts.substituteNeededFor : texts.substituteRequestedBy)(player),
      texts.partnerChooses,
      texts.substituteScoring,
    ),
  substitute_assigned: ({ texts, name, player, substitute, step }) =>
    say(
      'substitute_assigned',
      `✅ ${texts.substituteAssignedTitle}`,
      texts.assignedBy(name, substitute, player),
      (isRealUserId(step.substituteUserId) ? texts.addedToChannel : texts.mustBeTold)(substitute),
      texts.assignedScoring(player, substitute),
    ),
  substitute_withdrawn: ({ texts, player }) =>
    say('announcement', `🙋 ${texts.substituteWithdrawnTitle}`, texts.playsAfterAll(player)),
  substitute_released: ({ texts, name, player, substitute }) =>
    say(
      'announcement',
      `🙋 ${texts.substituteReleasedTitle}`,
      texts.releasedBy(name, substitute, player),
      texts.partnerChooses,
    ),
  absence_reported: ({ texts, name, step: { about } }) =>
    say(
      'absence_reported',
      `🚫 ${texts.absenceTitle}`,
      texts.absentPlayer(name),
      about ? texts.absenceWithRequest : texts.absenceWithoutRequest,
    ),
};

function nameOf(match: Match | undefined, texts: WorkflowTexts): string {
  const sides = [match?.teamA, match?.teamB].map((team) =>
    [team?.player1Name.trim(), team?.player2Name.trim()].filter(Boolean).join(' / '),
  );
  return sides.every(Boolean) ? sides.join(' vs ') : texts.thisMatch;
}

/** What the app says about some of these steps in the channel of the division. */
const inDivision = {
  substitute_requested({ texts, player, now, scene, step, isForAnother }) {
    const partner = now && partnerOf(now, step.playerId);
    return say(
      'substitute_request_broadcast',
      `🙋 ${texts.substituteRequestTitle}`,
      isForAnother
        ? `${texts.substituteNeededFor(player)}\n${texts.match(nameOf(now, texts))}`
        : texts.substituteRequestedIn(player, nameOf(now, texts)),
      texts.namedPartnerAdds(partner && !isChosenByAdmins(scene, partner) ? partner.name : texts.anAdmin),
      texts.substituteRule,
    );
  },
  substitute_assigned: ({ texts, name, player, substitute, now }) =>
    say(
      'substitute_assigned_broadcast',
      `✅ ${texts.substituteAssignedTitle}`,
      texts.assignedIn(name, substitute, player, nameOf(now, texts)),
      texts.assignedScoring(player, substitute),
    ),
  substitute_withdrawn: ({ texts, player, now }) =>
    say(
      'substitute_request_broadcast',
      `🙋 ${texts.substituteWithdrawnTitle}`,
      texts.playsAfterAllIn(player, nameOf(now, texts)),
    ),
  substitute_released: ({ texts, name, player, substitute, now }) =>
    say(
      'substitute_request_broadcast',
      `🙋 ${texts.substituteReleasedTitle}`,
      texts.releasedIn(name, substitute, player, nameOf(now, texts)),
      texts.partnerChooses,
    ),
} satisfies Partial<Record<ToldStep['happened'], Says>>;

const saying =
  (says: Partial<Record<ToldStep['happened'], Says>>) =>
  (step: ToldStep, { sender, isNew, slot, ...known }: StepScene): WorkflowMessage | undefined => {
    const [language, scene] = [normalizeAppLanguage(step.language), { ...known, messages: [] }];
    const { playerId, playerUserId = '', playerName = '', substituteId, substituteName } = step;
    const name = sender ? nameInMatch(scene, sender.senderUserId ?? '', speakerOf(sender)) : '';
    const player = playerId ? currentNameIn(scene, playerId, playerName) : nameInMatch(scene, playerUserId, playerName);
    return says[step.happened]?.({
      ...{ step, language, texts: workflowTexts[language], scene, slot, now: isNew ? scene.match : undefined },
      name,
      player: player || name,
      substitute: currentNameIn(scene, substituteId, substituteName),
      isForAnother: !!sender && sender.senderUserId !== playerUserId,
    });
  };

/** The words of a step in the channel of its match: for the stored text of a new message, and for its card. */
export const messageInMatch = saying(inMatch);
/** The message in the channel of the division, which only gets steps about substitutes. */
export const messageInDivision = saying(inDivision);
