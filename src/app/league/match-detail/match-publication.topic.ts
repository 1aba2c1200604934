import { computed, inject, signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import { MatchChatPublicationService } from '../../domain/match-workflow/match-chat-publication.service';
import { matchPublicationText } from '../../domain/match-workflow/messages/match-workflow';
import type { MatchFeedbackTopic } from './match-feedback.topic';
import type { MatchLabelsTopic } from './match-labels.topic';
import type { MatchSceneTopic } from './match-scene.topic';

const noEligibleChannel = 'Ativa “Publicar jogos e resultados” nos Detalhes de pelo menos um canal.';

export type MatchPublicationTopic = ReturnType<typeof matchPublicationTopic>;

/** Tells the channels that take match news of this match, or of its result once that is official. */
export function matchPublicationTopic(scene: MatchSceneTopic, labels: MatchLabelsTopic, feedback: MatchFeedbackTopic) {
  const publications = inject(MatchChatPublicationService);
  const publicationModalOpen = signal(false);
  const publicationSaving = signal(false);
  const selectedPublicationChannelIds = signal<ReadonlySet<string>>(new Set());

  const publicationChannelOptions = computed(() => {
    const league = scene.selectedLeague();
    return league ? publications.getEligibleChannels(league.id) : [];
  });

  function close(): void {
    publicationModalOpen.set(false);
    selectedPublicationChannelIds.set(new Set());
  }

  return {
    publicationModalOpen: publicationModalOpen.asReadonly(),
    publicationSaving: publicationSaving.asReadonly(),
    selectedPublicationChannelIds: selectedPublicationChannelIds.asReadonly(),
    publicationChannelOptions,

    openPublicationModalFromActions(): void {
      const options = publicationChannelOptions();
      const first = options.find(({ type }) => type === 'global') ?? options[0];
      if (!first) {
        feedback.fail(noEligibleChannel);
        return;
      }
      selectedPublicationChannelIds.set(new Set([first.id]));
      publicationModalOpen.set(true);
    },

    togglePublicationChannel(channelId: string): void {
      if (publicationSaving()) return;
      selectedPublicationChannelIds.update((selected) => {
        const others = [...selected].filter((id) => id !== channelId);
        return new Set(selected.has(channelId) ? others : [...others, channelId]);
      });
    },

    closePublicationModal(): void {
      if (!publicationSaving()) close();
    },

    async publishMatchFromDetails(): Promise<void> {
      const [match, league, selected] = [scene.match(), scene.selectedLeague(), selectedPublicationChannelIds()];
      if (!match || !league || selected.size === 0 || publicationSaving()) return;
      const kind = match.status === 'final' ? 'result' : 'upcoming';
      const where = { leagueName: league.name, place: labels.placeLabel() };
      const text = matchPublicationText(scene.language(), kind, match, where);
      publicationSaving.set(true);
      feedback.clearSaveFeedback();
      try {
        await publications.publish({ leagueId: league.id, match, kind, channelIds: [...selected], text });
        close();
        feedback.succeed(scene.uiText().publicationSuccess);
      } catch (error) {
        feedback.fail(failureText(error, scene.uiText().publicationError));
      } finally {
        publicationSaving.set(false);
      }
    },
  };
}
