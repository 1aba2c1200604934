import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import { MatchChatPublicationService } from '../../../domain/match-workflow/match-chat-publication.service';
import { noEligibleChannel, publicationChoiceTopic } from '../../../domain/match-workflow/publication-choice.topic';
import { MatchService } from '../../../domain/matches/match.service';
import { ActionMessagesService } from '../../shared/action-messages.service';
import type { MatchItem } from '../../shared/matches/match-item';
import type { MatchReviewItem, UpcomingMatchItem } from '../lists/match-items';
import type { MatchesSeasonTopic } from '../matches-season.topic';
import { buildFinalizedMatchChatMessage, buildUpcomingMatchChatMessage } from './communication.rules';
import { communicationTexts } from './communication.texts';

export interface MatchPublicationTarget {
  readonly kind: 'upcoming' | 'result';
  readonly playersLabel: string;
  readonly divisionId: string;
  readonly matchId: string;
  readonly text: string;
}

export type ChannelPublicationTopic = ReturnType<typeof channelPublicationTopic>;

/** Announces upcoming matches and results in the channels that accept match news. */
export function channelPublicationTopic({ selectedLeague, language }: MatchesSeasonTopic) {
  const publications = inject(MatchChatPublicationService);
  const matches = inject(MatchService);
  const { showResult, showError } = inject(ActionMessagesService);
  const matchPublicationTarget = signal<MatchPublicationTarget | undefined>(undefined);
  const publishing = oneAtATime(showError);

  const choice = publicationChoiceTopic(computed(() => selectedLeague()?.id ?? ''));
  const leagueName = () => selectedLeague()?.name || 'Liga';
  const marksOf = ({ divisionId, matchId }: MatchItem) => matches.getMatchById(divisionId, matchId)?.workflowMeta;

  function openMatchPublicationModal(target: MatchPublicationTarget): void {
    if (choice.begin(target.divisionId)) matchPublicationTarget.set(target);
    else showError(noEligibleChannel);
  }

  async function confirmMatchPublication(): Promise<void> {
    const [target, league] = [matchPublicationTarget(), selectedLeague()];
    const channelIds = [...choice.chosen()];
    if (!target || !league || channelIds.length === 0 || publishing.busy()) return;
    const texts = communicationTexts[language()];
    const { kind, divisionId, matchId, text } = target;
    const match = matches.getMatchById(divisionId, matchId);
    if (!match) {
      showError(texts.publishError);
      return;
    }
    await publishing.run(async () => {
      await publications.publish({ id: choice.id(), leagueId: league.id, match, kind, channelIds, text });
      showResult({ message: texts.publishSuccess });
      matchPublicationTarget.set(undefined);
    }, texts.publishError);
  }

  return {
    canPublish: publications.canPublish,
    matchPublicationTarget: matchPublicationTarget.asReadonly(),
    matchPublicationSaving: publishing.busy,
    selectedMatchPublicationChannelIds: choice.chosen,
    matchPublicationChannelOptions: choice.options,
    matchPublicationChannelFailure: choice.failure,
    isUpcomingMatchPublished: (item: UpcomingMatchItem): boolean => !!marksOf(item)?.upcomingPublishedAt,
    isFinalizedMatchPublished: (item: MatchReviewItem): boolean => !!marksOf(item)?.resultPublishedAt,

    publishUpcomingMatchToGlobalChat: (item: UpcomingMatchItem) =>
      openMatchPublicationModal({
        kind: 'upcoming',
        divisionId: item.divisionId,
        matchId: item.matchId,
        playersLabel: item.playersLabel,
        text: buildUpcomingMatchChatMessage(item, leagueName(), language()),
      }),
    publishFinalizedMatchToGlobalChat: (item: MatchReviewItem) =>
      openMatchPublicationModal({
        kind: 'result',
        divisionId: item.divisionId,
        matchId: item.matchId,
        playersLabel: item.playersLabel,
        text: buildFinalizedMatchChatMessage(item, leagueName(), language()),
      }),
    toggleMatchPublicationChannel(channelId: string): void {
      if (!publishing.busy()) choice.toggle(channelId);
    },
    closeMatchPublicationModal(): void {
      if (!publishing.busy()) matchPublicationTarget.set(undefined);
    },
    confirmMatchPublication,
  };
}
