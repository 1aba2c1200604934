import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import { clock } from '../../core/tools/clock';
import { MatchChatPublicationService } from '../../domain/match-workflow/match-chat-publication.service';
import { matchPublicationText } from '../../domain/match-workflow/messages/match-workflow';
import { noEligibleChannel, publicationChoiceTopic } from '../../domain/match-workflow/publication-choice.topic';
import { matchRefusals } from '../../domain/matches/match-refusal.texts';
import { MatchPeopleService } from '../../domain/matches/match-people.service';
import { matchDue } from '../../domain/matches/match-time.rules';
import type { MatchFeedbackTopic } from './match-feedback.topic';
import type { MatchLabelsTopic } from './match-labels.topic';
import type { MatchSceneTopic } from './match-scene.topic';

export type MatchPublicationTopic = ReturnType<typeof matchPublicationTopic>;

/** Publishes the match, or its official result, in the channels for match news. */
export function matchPublicationTopic(scene: MatchSceneTopic, labels: MatchLabelsTopic, feedback: MatchFeedbackTopic) {
  const publications = inject(MatchChatPublicationService);
  const people = inject(MatchPeopleService);
  const publicationModalOpen = signal(false);
  const publishing = oneAtATime(feedback.showError);
  const choice = publicationChoiceTopic(computed(() => scene.selectedLeague()?.id ?? ''));
  /** Undefined between the end of the match and its official result: there is nothing to announce. */
  const kind = computed((): 'upcoming' | 'result' | undefined => {
    const match = scene.match();
    if (match?.status === 'final') return 'result';
    const due = match && matchDue(match);
    const isComing = match?.status === 'scheduled' && scene.isOpen() && !(due && due < clock.now());
    return isComing ? 'upcoming' : undefined;
  });

  return {
    canPublish: computed(() => publications.canPublish() && kind() !== undefined),
    publicationModalOpen: publicationModalOpen.asReadonly(),
    publicationSaving: publishing.busy,
    selectedPublicationChannelIds: choice.chosen,
    publicationChannelOptions: choice.options,
    publicationChannelFailure: choice.failure,

    openPublicationModalFromActions(): void {
      if (choice.begin(scene.divisionId)) publicationModalOpen.set(true);
      else feedback.fail(noEligibleChannel);
    },

    togglePublicationChannel(channelId: string): void {
      if (!publishing.busy()) choice.toggle(channelId);
    },

    closePublicationModal(): void {
      if (!publishing.busy()) publicationModalOpen.set(false);
    },

    async publishMatchFromDetails(): Promise<void> {
      const [match, league, selected, published] = [scene.match(), scene.selectedLeague(), choice.chosen(), kind()];
      if (!match || !league || selected.size === 0) return;
      if (!published) {
        publicationModalOpen.set(false);
        return feedback.fail(matchRefusals[scene.language()].movedOn(match));
      }
      const where = { leagueName: league.name, place: labels.placeLabel() };
      const text = matchPublicationText(scene.language(), published, people.withNamesOfNow(match), where);
      const channelIds = [...selected];
      const publication = { id: choice.id(), leagueId: league.id, match, kind: published, channelIds, text };
      await publishing.run(async () => {
        await publications.publish(publication);
        publicationModalOpen.set(false);
        feedback.succeed(scene.uiText().publicationSuccess);
      }, scene.uiText().publicationError);
    },
  };
}
