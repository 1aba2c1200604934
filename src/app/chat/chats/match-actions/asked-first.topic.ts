import { inject } from '@angular/core';

import { translateDivisionLabel } from '../../../core/language/competition-label.rules';
import { isRealUserId } from '../../../core/names/person-id.rules';
import { DivisionService } from '../../../domain/divisions/division.service';
import { matchRefusals } from '../../../domain/matches/match-refusal.texts';
import { partnerOf } from '../../../domain/matches/match-players.rules';
import { chatScoreLabel, proposalLabel } from '../../../domain/match-workflow/messages/message-parts.rules';
import { anAdmin } from '../../../domain/match-workflow/messages/substitute-messages.rules';
import { isChosenByAdmins } from '../../../domain/match-workflow/requests/substitute-requests.rules';
import { DialogsService } from '../../../shared/dialogs.service';
import { injectMatchQuestions } from '../../../shared/match-questions';
import { matchQuestionTexts } from '../../../shared/match-questions.texts';
import { winnersLine } from '../../../shared/winners.texts';
import type { ChatNoticesTopic } from '../chat-notices.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import type { ChannelMatchTopic } from './channel-match.topic';

type Step = 'substitute' | 'release' | 'absence' | 'result' | 'schedule' | 'withdrawal' | 'archive';

export type AskedFirstTopic = ReturnType<typeof askedFirstTopic>;

/**
 * Returns a function that asks for confirmation before a step that notifies others. The question names the match and
 * the people who are notified.
 */
export function askedFirstTopic(scene: ChatSceneTopic, match: ChannelMatchTopic, notices: ChatNoticesTopic) {
  const dialogs = inject(DialogsService);
  const questions = injectMatchQuestions();
  const divisions = inject(DivisionService);

  function slotLine(): string {
    const { scheduledDate: date, scheduledStartTime: startTime } = match.activeMatch() ?? {};
    return date && startTime ? proposalLabel(scene.language(), { date, startTime }) : '';
  }

  function newSlotLine(): string {
    const proposal = match.requests()?.schedule.find(({ isOpen }) => isOpen)?.proposal;
    return proposal ? proposalLabel(scene.language(), proposal) : '';
  }

  function partnerChooses(absent?: string): string {
    const [shown, texts] = [match.activeMatch(), scene.texts()];
    const partner = shown && partnerOf(shown, match.ownPlayer()?.id);
    const division = divisions.getDivisionById(shown?.divisionId ?? '')?.name.trim() || texts.genericDivision;
    const known = match.requests()?.scene;
    const chooser =
      known?.match && isChosenByAdmins(known, partner)
        ? anAdmin(scene.language())
        : match.partnerNameOf(match.ownPlayer()?.id);
    return texts.ask.partnerChooses(chooser ?? '', translateDivisionLabel(division, scene.language()), absent);
  }

  const hasOwnRequest = () => match.requests()?.substitutes.some(({ isOwn, isOver }) => isOwn && !isOver);

  function substituteLearns(): string {
    const { ask } = scene.texts();
    const request = match.requests()?.substitutes.find(({ canRelease }) => canRelease);
    const hasAccount = isRealUserId(request?.substitution?.substitutePlayerUserId);
    return (hasAccount ? ask.substituteIsNotified : ask.tellSubstitute)(request?.substitute ?? '');
  }

  function resultLines(): readonly string[] {
    const score = match.requests()?.result?.score ?? match.activeMatch()?.score;
    return [chatScoreLabel(score), winnersLine(scene.language(), match.playersLabel(), score)].filter(Boolean);
  }

  const isAgreed = () => match.requests()?.result?.approvers.length !== 0;

  /** Returns the lines of the question: first the time or result of the match, then the consequences of the step. */
  function linesOf(step: Step, absent?: string): readonly [string, ...(string | false | undefined)[]] {
    const { ask } = scene.texts();
    const { notAgreed } = matchQuestionTexts[scene.language()];
    switch (step) {
      case 'substitute':
        return [slotLine(), partnerChooses(absent)];
      case 'release':
        return [slotLine(), substituteLearns()];
      case 'absence':
        return [slotLine(), ask.absenceIsReported, !hasOwnRequest() && partnerChooses()];
      case 'result':
        return [[slotLine(), ...resultLines()].filter(Boolean).join('\n'), ask.endsMatch, !isAgreed() && notAgreed];
      case 'schedule':
        return [newSlotLine(), ask.playersAreNotified];
      case 'withdrawal':
        return [newSlotLine(), ask.acceptancesAreLost];
      case 'archive':
        return ['', ask.channelIsReadOnly];
    }
  }

  /**
   * Runs `act` after a confirmation, unless the user has opened another conversation in the meantime. `absent` is the
   * player for whom an admin asks for a substitute.
   */
  return async (step: Step, confirm: string, act: () => unknown, absent?: string): Promise<void> => {
    const { ask, cancel } = scene.texts();
    const channelId = match.matchChannel()?.id;
    const isHere = () => match.matchChannel()?.id === channelId;
    const [about, ...follows] = linesOf(step, absent);
    const message = [[match.playersLabel(), about], follows]
      .map((lines) => lines.filter(Boolean).join('\n'))
      .join('\n\n');
    const question = { heading: ask[step], message, confirm, cancel };
    const ended = step === 'result' ? match.activeMatch() : null;
    try {
      const asking = ended
        ? questions.mayBeFinal(ended, scene.language(), { ...question, boldLines: resultLines() })
        : dialogs.confirm(question);
      if (!(await asking) || !isHere()) return;
    } catch (error) {
      if (isHere()) notices.fail(error, scene.texts().validateFailed);
      return;
    }
    // The result or day has changed while the question was open, so the user has confirmed something else.
    if (linesOf(step)[0] !== about) return notices.say(matchRefusals[scene.language()].movedOn(match.activeMatch()));
    await act();
  };
}
