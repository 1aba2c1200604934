import { inject } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import type { Match } from '../../../core/data/matches/match.record';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { asStep, rescheduleRejectedMessage } from '../../../domain/match-workflow/messages/match-workflow';
import { MatchStepsService } from '../../../domain/match-workflow/match-steps.service';
import { MatchRequestsService } from '../../../domain/match-workflow/requests/match-requests.service';
import { pendingScheduleRequest } from '../../../domain/match-workflow/requests/schedule-requests.rules';
import { MatchPeopleService } from '../../../domain/matches/match-people.service';
import { MatchService } from '../../../domain/matches/match.service';
import { DialogsService } from '../../../shared/dialogs.service';
import { ActionMessagesService } from '../../shared/action-messages.service';
import { busyMatches } from '../../shared/matches/busy-matches';
import { isPendingMatchReschedule } from '../../../domain/matches/match-list.rules';
import { buildAdminMatchPlayersLabel } from '../../shared/matches/match-labels.rules';
import { asPlayed } from '../../shared/matches/result-decisions';
import { decisionTexts } from '../decisions/decision.texts';
import type { PendingRescheduleItem } from '../lists/match-items';
import type { MatchesSeasonTopic } from '../matches-season.topic';
import { attentionTexts } from './attention.texts';

export type RescheduleTopic = ReturnType<typeof rescheduleTopic>;

/** Rejects reschedule requests. A new date is set on the match's page. */
export function rescheduleTopic({ language }: MatchesSeasonTopic) {
  const matches = inject(MatchService);
  const steps = inject(MatchStepsService);
  const people = inject(MatchPeopleService);
  const requests = inject(MatchRequestsService);
  const dialogs = inject(DialogsService);
  const { currentUser } = inject(CurrentUserService);
  const { showResult, showError } = inject(ActionMessagesService);
  const rejecting = busyMatches();
  const texts = () => attentionTexts[language()];

  /** Rejects only the request that the admin saw in the dialog. A newer request may ask for another date. */
  function withRejectedRequest(stored: Match, now: string, requestedAt: string | undefined): Partial<Match> {
    const { rescheduleMeta } = stored;
    const user = currentUser();
    // Change nothing if an earlier attempt has already rejected the request, but its answer was lost.
    if (rescheduleMeta?.status === 'rejected' && rescheduleMeta.resolvedByUserId === user?.id) return {};
    if (!isPendingMatchReschedule(stored) || rescheduleMeta?.requestedAt !== requestedAt) {
      throw new Error(texts().pendingRescheduleUnavailableMessage);
    }
    return {
      rescheduleMeta: {
        ...rescheduleMeta,
        status: 'rejected',
        resolvedByName: user?.name.trim() || 'Admin',
        resolvedByUserId: user?.id ?? 'unknown-user',
        resolvedAt: now,
        resolutionNote: 'Rejected by admin.',
      },
    };
  }

  async function reject({ divisionId, matchId, requestedAt }: PendingRescheduleItem): Promise<void> {
    const match = matches.getMatchById(divisionId, matchId);
    if (!match) throw new Error(texts().pendingRescheduleMissingMessage);
    const rejected = await steps.changeAndTell(
      { match },
      (stored, now) => withRejectedRequest(stored, now, requestedAt),
      (changed, channelId) => [
        {
          ...rescheduleRejectedMessage(language(), asPlayed(changed)),
          ...asStep.scheduleRejected(channelId, changed),
        },
      ],
    );
    const players = buildAdminMatchPlayersLabel(people.withNamesOfNow(rejected));
    showResult({ message: texts().pendingRescheduleRejectSuccessMessage(players) });
  }

  return {
    approvalsOf: ({ divisionId, matchId }: PendingRescheduleItem) =>
      pendingScheduleRequest(requests.of({ id: matchId, divisionId })),
    isRejectingPendingReschedule: rejecting.has,
    async rejectPendingMatchReschedule(item: PendingRescheduleItem): Promise<void> {
      if (rejecting.has(item)) return;
      const isSure = await dialogs.confirm({
        heading: texts().rejectPendingRescheduleTitle,
        message: texts().rejectPendingRescheduleMessage(item.requestedByName),
        confirm: texts().pendingRescheduleRejectLabel,
        cancel: decisionTexts[language()].cancelLabel,
        destructive: true,
      });
      if (!isSure) return;
      await rejecting.run(item, () => {
        showResult();
        return reject(item).catch((error: unknown) =>
          showError(failureText(error, texts().pendingRescheduleRejectErrorMessage)),
        );
      });
    },
  };
}
