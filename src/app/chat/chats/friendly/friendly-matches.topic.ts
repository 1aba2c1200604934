import { computed, effect, inject, untracked } from '@angular/core';

import type { FriendlyMatch } from '../../../core/data/matches/friendly-match.record';
import { FriendlyMatchService } from '../../../domain/friendly-matches/friendly-match.service';
import { friendlyMatchActionsTopic } from '../../../shared/friendly-match/friendly-match-actions.topic';
import { friendlyMatchCreationTopic } from '../../../shared/friendly-match/friendly-match-creation.topic';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import type { ComposerTopic } from '../composer/composer.topic';
import type { ConversationTopic } from '../conversation/conversation.topic';
import type { LayersTopic } from '../layers.topic';

/** Follows the friendly matches of a conversation. Users can create, join, leave and cancel them. */
export function friendlyMatchesTopic(
  scene: ChatSceneTopic,
  selection: ChannelSelectionTopic,
  conversation: ConversationTopic,
  composer: ComposerTopic,
  layers: LayersTopic,
) {
  const service = inject(FriendlyMatchService);
  const actions = friendlyMatchActionsTopic({
    userId: scene.userId,
    language: scene.language,
    place: selection.activeChannelId,
  });

  effect(() => {
    const leagueId = scene.leagueId();
    untracked(() => service.ensureLeagueSubscription(leagueId));
  });
  const announced = computed(() => {
    const ids = conversation.visibleMessages().map(({ friendlyMatchId }) => friendlyMatchId?.trim() ?? '');
    return [...new Set(ids)].filter(Boolean).join(' ');
  });
  effect(() => {
    const ids = announced();
    if (ids) untracked(() => service.ensureMatchSubscriptions(ids.split(' ')));
  });

  const canCreateFriendlyMatchInActiveChannel = computed(
    () => selection.activeChannel()?.friendlyMatchesEnabled === true && composer.canWriteActiveChannel(),
  );
  const creation = friendlyMatchCreationTopic({
    canCreate: canCreateFriendlyMatchInActiveChannel,
    failureText: () => scene.texts().matchFailed,
    // Nothing to do: the card of the new match arrives as a message of the channel.
    submitted: () => () => undefined,
  });

  return {
    canCreateFriendlyMatchInActiveChannel,
    creation,
    openFriendlyMatchCreateModal(): void {
      layers.close();
      creation.openFriendlyMatchCreateModal();
    },
    getFriendlyMatch: (matchId: string): FriendlyMatch | null => service.getMatch(matchId),
    getFriendlyMatchLoadState: service.getMatchLoadState.bind(service),
    retryFriendlyMatch: (matchId: string): void => service.retryMatchSubscription(matchId),
    ...actions,
  };
}
