import { computed, inject, signal } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import { MatchChatPublicationService } from '../../../domain/match-workflow/match-chat-publication.service';
import { MatchService } from '../../../domain/matches/match.service';
import type { MatchItem, MatchReviewItem, UpcomingMatchItem } from '../lists/match-items';
import type { DashboardFeedbackTopic } from '../dashboard-feedback.topic';
import type { MatchesSeasonTopic } from '../matches-season.topic';
import { buildFinalizedMatchChatMessage, buildUpcomingMatchChatMessage } from './communication.rules';
import { communicationTexts } from './communication.texts';

export interface MatchPublicationTarget {
  readonly kind: 'upcoming' | 'result';
  readonly divisionId: string;
  readonly matchId: string;
  readonly text: string;
}

const noEligibleChannel = 'Ativa “Publicar jogos e resultados” nos Detalhes de pelo menos um canal.';

export type ChannelPublicationTopic = ReturnType<typeof channelPublicationTopic>;

/** Tells the channels that take match news what is to come, and how it ended. */
export function channelPublicationTopic(
  { selectedLeague, language }: MatchesSeasonTopic,
  feedback: DashboardFeedbackTopic,
) {
  const publications = inject(MatchChatPublicationService);
  const matches = inject(MatchService);
  const matchPublicationTarget = signal<MatchPublicationTarget | undefined>(undefined);
  const selectedMatchPublicationChannelIds = signal<ReadonlySet<string>>(new Set());
  const matchPublicationSaving = signal(false);

  const matchPublicationChannelOptions = computed(() => {
    const league = selectedLeague();
    return league ? publications.getEligibleChannels(league.id) : [];
  });
  const leagueName = () => selectedLeague()?.name || 'Liga';
  const marksOf = ({ divisionId, matchId }: MatchItem) => matches.getMatchById(divisionId, matchId)?.workflowMeta;

  function openMatchPublicationModal(target: MatchPublicationTarget): void {
    const options = matchPublicationChannelOptions();
    const first = options.find(({ type }) => type === 'global') ?? options[0];
    if (!first) {
      feedback.setMatchError(noEligibleChannel);
      return;
    }
    selectedMatchPublicationChannelIds.set(new Set([first.id]));
    matchPublicationTarget.set(target);
  }

  function close(): void {
    matchPublicationTarget.set(undefined);
    selectedMatchPublicationChannelIds.set(new Set());
  }

  async function confirmMatchPublication(): Promise<void> {
    const [target, league] = [matchPublicationTarget(), selectedLeague()];
    const channelIds = [...selectedMatchPublicationChannelIds()];
    if (!target || !league || channelIds.length === 0 || matchPublicationSaving()) return;
    const texts = communicationTexts[language()];
    const { kind, divisionId, matchId, text } = target;
    const match = matches.getMatchById(divisionId, matchId);
    if (!match) {
      feedback.setMatchError(texts.publishError);
      return;
    }
    matchPublicationSaving.set(true);
    try {
      await publications.publish({ leagueId: league.id, match, kind, channelIds, text });
      feedback.setMatchMessage(texts.publishSuccess);
      close();
    } catch (error) {
      feedback.setMatchError(failureText(error, texts.publishError));
    } finally {
      matchPublicationSaving.set(false);
    }
  }

  return {
    matchPublicationTarget: matchPublicationTarget.asReadonly(),
    matchPublicationSaving: matchPublicationSaving.asReadonly(),
    selectedMatchPublicationChannelIds: selectedMatchPublicationChannelIds.asReadonly(),
    matchPublicationChannelOptions,
    isUpcomingMatchPublished: (item: UpcomingMatchItem): boolean => !!marksOf(item)?.upcomingPublishedAt,
    isFinalizedMatchPublished: (item: MatchReviewItem): boolean => !!marksOf(item)?.resultPublishedAt,

    publishUpcomingMatchToGlobalChat: (item: UpcomingMatchItem) =>
      openMatchPublicationModal({
        kind: 'upcoming',
        divisionId: item.divisionId,
        matchId: item.matchId,
        text: buildUpcomingMatchChatMessage(item, leagueName(), language()),
      }),
    publishFinalizedMatchToGlobalChat: (item: MatchReviewItem) =>
      openMatchPublicationModal({
        kind: 'result',
        divisionId: item.divisionId,
        matchId: item.matchId,
        text: buildFinalizedMatchChatMessage(item, leagueName(), language()),
      }),
    toggleMatchPublicationChannel(channelId: string): void {
      if (matchPublicationSaving()) return;
      selectedMatchPublicationChannelIds.update((selected) => {
        const others = [...selected].filter((id) => id !== channelId);
        return new Set(selected.has(channelId) ? others : [...others, channelId]);
      });
    },
    closeMatchPublicationModal(): void {
      if (!matchPublicationSaving()) close();
    },
    confirmMatchPublication,
  };
}
