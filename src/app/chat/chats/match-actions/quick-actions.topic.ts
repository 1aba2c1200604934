import { computed } from '@angular/core';

import { clock } from '../../../core/tools/clock';
import { isMatchReadyForResult } from '../../../domain/matches/match-time.rules';
import { isResultComing } from '../../../domain/match-workflow/requests/result-request.rules';
import type { ChatSceneTopic } from '../chat-scene.topic';
import type { ChatViewTopic } from '../chat-view.topic';
import type { ArchivingTopic } from './archiving.topic';
import type { AskedFirstTopic } from './asked-first.topic';
import type { ChannelMatchTopic } from './channel-match.topic';
import type { ResultAgreementTopic } from './result-agreement.topic';
import type { DateProposalTopic } from './date-proposal.topic';
import type { SubstitutesTopic } from './substitutes.topic';

export function quickActionsTopic(
  scene: ChatSceneTopic,
  view: ChatViewTopic,
  match: ChannelMatchTopic,
  result: ResultAgreementTopic,
  schedule: DateProposalTopic,
  substitutes: SubstitutesTopic,
  archiving: ArchivingTopic,
  askFirst: AskedFirstTopic,
) {
  const isPlayed = computed(() => {
    const played = match.activeMatch();
    return !!played && isMatchReadyForResult(played, clock.now());
  });
  /**
   * Whether the match still needs a result. False while the match may be stale, because the button could otherwise
   * disappear while the user is tapping it.
   */
  const isWithoutResult = computed(() => {
    const known = match.requests()?.scene;
    return match.isLatest() && !!known && !known.sentScore && !isResultComing(known);
  });

  return computed(() => {
    const texts = scene.texts();
    const isAsking = substitutes.requestingSubstitute() || substitutes.reportingAbsence();
    const canAsk = substitutes.canShowAvailabilityActions();
    return [
      {
        id: 'result',
        icon: '✓',
        isOffered: result.canShowMatchQuickSubmitResultAction(),
        label: result.isAdminTurn() ? texts.validateResult : texts.submitResult,
        disabled: result.isSettling(),
        // After the match, the user's next step is to submit the result, so this action also gets its own button.
        accent: isPlayed() && isWithoutResult() && !result.isAdminTurn(),
        run: () =>
          result.isAdminTurn()
            ? askFirst('result', texts.validateResult, result.handleMatchQuickSubmitResult)
            : result.handleMatchQuickSubmitResult(),
      },
      {
        id: 'schedule',
        icon: '↻',
        isOffered: schedule.canShowMatchQuickEditScheduleAction(),
        label: schedule.isAdminTurn() ? texts.validateSchedule : texts.changeDate,
        disabled: schedule.isSettling(),
        run: () =>
          schedule.isAdminTurn() && schedule.isScheduleRequestReadyForAdminValidation()
            ? askFirst('schedule', texts.validateSchedule, schedule.handleMatchQuickEditSchedule)
            : schedule.handleMatchQuickEditSchedule(),
      },
      {
        id: 'substitute',
        icon: '⇄',
        isOffered: substitutes.canRequestSubstitute(),
        label: texts.requestSubstitute,
        hint: texts.hints.substitute,
        disabled: isAsking,
        run: () => askFirst('substitute', texts.requestSubstitute, substitutes.handleMatchQuickRequestSubstitute),
      },
      ...substitutes.replaceablePlayers().map((player) => {
        const label = `${texts.requestSubstitute}: ${player.called}`;
        return {
          id: `substitute-${player.id}`,
          icon: '⇄',
          isOffered: true,
          label,
          disabled: isAsking,
          run: () => askFirst('substitute', label, () => substitutes.requestSubstituteFor(player), player.name),
        };
      }),
      {
        id: 'absence',
        icon: '!',
        isOffered: canAsk,
        label: texts.reportAbsence,
        hint: texts.hints.absence,
        disabled: isAsking,
        run: () => askFirst('absence', texts.reportAbsence, substitutes.handleMatchQuickReportAbsence),
      },
      {
        id: 'archive',
        icon: '◇',
        isOffered: archiving.canArchive(),
        label: texts.archiveChannel,
        disabled: false,
        run: () => askFirst('archive', texts.archiveChannel, archiving.toggleActiveChannelArchiveState),
      },
    ].filter(({ isOffered }) => isOffered);
  });
}
