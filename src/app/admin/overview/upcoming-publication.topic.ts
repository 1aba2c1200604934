import { inject, signal, type Signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import type { League } from '../../core/data/leagues/league.record';
import type { Match } from '../../core/data/matches/match.record';
import {
  MatchChatPublicationService,
  type PublicationChannelOption,
} from '../../domain/match-workflow/match-chat-publication.service';
import type { OverviewMatchesTopic } from './overview-matches.topic';
import type { OverviewTexts } from './overview.texts';

export type UpcomingPublicationTopic = ReturnType<typeof upcomingPublicationTopic>;

/** Tells chosen channels of the league what is played next. */
export function upcomingPublicationTopic(
  league: Signal<League>,
  matches: OverviewMatchesTopic,
  texts: Signal<OverviewTexts>,
) {
  const publications = inject(MatchChatPublicationService);
  const publishMatch = signal<Match | null>(null);
  const publishChannelOptions = signal<readonly PublicationChannelOption[]>([]);
  const selectedPublishChannelIds = signal<ReadonlySet<string>>(new Set());
  const publishingMatch = signal(false);
  const publishError = signal<string | null>(null);

  const buildPublishChannelOptions = () => publications.getEligibleChannels(league().id);

  function show(match: Match | null, options: readonly PublicationChannelOption[]): void {
    const everybodys = options.filter(({ type }) => type !== 'custom');
    const chosen = everybodys.length > 0 ? everybodys : options.slice(0, 1);
    publishMatch.set(match);
    publishChannelOptions.set(options);
    selectedPublishChannelIds.set(new Set(chosen.map(({ id }) => id)));
    publishError.set(null);
  }

  async function publishUpcomingMatch(): Promise<void> {
    const [match, channelIds] = [publishMatch(), [...selectedPublishChannelIds()]];
    if (publishingMatch()) return;
    if (!match || channelIds.length === 0) {
      publishError.set(texts().chooseChannel);
      return;
    }
    publishingMatch.set(true);
    publishError.set(null);
    try {
      const text = matches.buildUpcomingMatchAnnouncement(match);
      await publications.publish({ leagueId: league().id, match, kind: 'upcoming', channelIds, text });
      show(null, []);
    } catch (error) {
      publishError.set(failureText(error, texts().publishError));
    } finally {
      publishingMatch.set(false);
    }
  }

  return {
    publishMatch: publishMatch.asReadonly(),
    publishChannelOptions: publishChannelOptions.asReadonly(),
    selectedPublishChannelIds: selectedPublishChannelIds.asReadonly(),
    publishingMatch: publishingMatch.asReadonly(),
    publishError: publishError.asReadonly(),
    openPublishMatchModal: (match: Match): void => show(match, buildPublishChannelOptions()),
    closePublishMatchModal(): void {
      if (!publishingMatch()) show(null, []);
    },
    togglePublishChannel: (channelId: string): void =>
      selectedPublishChannelIds.update((selected) => {
        const others = [...selected].filter((id) => id !== channelId);
        return new Set(selected.has(channelId) ? others : [...others, channelId]);
      }),
    publishUpcomingMatch,
  };
}
