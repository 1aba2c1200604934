import { computed, inject, signal, type Signal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import type { League } from '../../core/data/leagues/league.record';
import type { Match } from '../../core/data/matches/match.record';
import { MatchChatPublicationService } from '../../domain/match-workflow/match-chat-publication.service';
import { publicationChoiceTopic, wholeLeague } from '../../domain/match-workflow/publication-choice.topic';
import type { OverviewMatchesTopic } from './overview-matches.topic';
import type { OverviewTexts } from './overview.texts';

export type UpcomingPublicationTopic = ReturnType<typeof upcomingPublicationTopic>;

/** Announces upcoming matches in the selected channels. */
export function upcomingPublicationTopic(
  league: Signal<League>,
  matches: OverviewMatchesTopic,
  texts: Signal<OverviewTexts>,
) {
  const publications = inject(MatchChatPublicationService);
  const publishMatch = signal<Match | null>(null);
  const publishError = signal<string | null>(null);
  const publishingMatch = oneAtATime(publishError);

  const choice = publicationChoiceTopic(
    computed(() => league().id),
    wholeLeague,
  );

  function show(match: Match | null): void {
    if (match) choice.begin();
    publishMatch.set(match);
    publishError.set(null);
  }

  async function publishUpcomingMatch(): Promise<void> {
    const [match, channelIds] = [publishMatch(), [...choice.chosen()]];
    if (publishingMatch.busy()) return;
    if (!match || channelIds.length === 0) {
      publishError.set(texts().chooseChannel);
      return;
    }
    await publishingMatch.run(async () => {
      const text = matches.buildUpcomingMatchAnnouncement(match);
      await publications.publish({ id: choice.id(), leagueId: league().id, match, kind: 'upcoming', channelIds, text });
      show(null);
    }, texts().publishError);
  }

  return {
    canPublish: publications.canPublish,
    publishMatch: publishMatch.asReadonly(),
    publishChannelOptions: choice.options,
    publishChannelFailure: choice.failure,
    selectedPublishChannelIds: choice.chosen,
    publishingMatch: publishingMatch.busy,
    publishError: publishError.asReadonly(),
    openPublishMatchModal: (match: Match): void => show(match),
    closePublishMatchModal(): void {
      if (!publishingMatch.busy()) show(null);
    },
    togglePublishChannel: choice.toggle,
    publishUpcomingMatch,
  };
}
