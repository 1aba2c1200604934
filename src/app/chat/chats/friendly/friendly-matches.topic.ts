import { computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import type { FriendlyMatch } from '../../../core/data/matches/friendly-match.record';
import { FriendlyMatchService } from '../../../domain/friendly-matches/friendly-match.service';
import { DialogsService } from '../../../shared/dialogs.service';
import { friendlyMatchCreationTopic } from '../../../shared/friendly-match/friendly-match-creation.topic';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import type { ComposerTopic } from '../composer/composer.topic';
import type { ConversationTopic } from '../conversation/conversation.topic';
import type { LayersTopic } from '../layers.topic';
import { getFriendlyMatchDateLabel, getFriendlyMatchTypeLabel } from './friendly-match-labels.rules';

/** The open games that a conversation announces: made, joined, left and cancelled here, and live like the messages. */
export function friendlyMatchesTopic(
  scene: ChatSceneTopic,
  selection: ChannelSelectionTopic,
  conversation: ConversationTopic,
  composer: ComposerTopic,
  layers: LayersTopic,
) {
  const service = inject(FriendlyMatchService);
  const dialogs = inject(DialogsService);
  const friendlyMatchActionId = signal('');
  const friendlyMatchActionError = signal<{ readonly match: FriendlyMatch; readonly message: string } | null>(null);
  const friendlyMatchCancelTarget = linkedSignal<string, FriendlyMatch | null>({
    source: selection.activeChannelId,
    computation: () => null,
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
    // Its card comes with the channel's messages.
    created: () => undefined,
  });

  /** One action at a time; the card itself changes only when the match does. */
  async function act(match: FriendlyMatch, action: () => Promise<void>): Promise<boolean> {
    const { id } = match;
    if (friendlyMatchActionId()) return false;
    friendlyMatchActionId.set(id);
    friendlyMatchActionError.set(null);
    try {
      await action();
      return true;
    } catch (error) {
      friendlyMatchActionError.set({ match, message: failureText(error, scene.texts().matchFailed) });
      return false;
    } finally {
      friendlyMatchActionId.set('');
    }
  }

  const isFriendlyMatchCreator = ({ creatorUserId }: FriendlyMatch): boolean =>
    scene.userId() !== '' && creatorUserId === scene.userId();

  const isInside = ({ participantUserIds }: FriendlyMatch): boolean => participantUserIds.includes(scene.userId());

  /** Whoever has made the game is told of everybody who comes and goes. */
  function isSure(match: FriendlyMatch): Promise<boolean> {
    const [texts, language] = [scene.texts(), scene.language()];
    const leaves = isInside(match);
    const game = `${getFriendlyMatchTypeLabel(match, texts)} · ${match.level.toUpperCase()}`;
    const lines = [
      `${game} · ${getFriendlyMatchDateLabel(match, new Date(), language, texts)}`,
      leaves && texts.placeIsFree,
      !isFriendlyMatchCreator(match) && texts.isTold(match.creatorName),
    ];
    return dialogs.confirm({
      heading: leaves ? texts.leaveTitle : texts.joinTitle,
      message: lines.filter(Boolean).join('\n'),
      confirm: leaves ? texts.leave : texts.join,
      cancel: texts.cancel,
    });
  }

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
    isCurrentUserInFriendlyMatch: isInside,
    isFriendlyMatchCreator,
    friendlyMatchActionId: friendlyMatchActionId.asReadonly(),
    getFriendlyMatchActionError(matchId: string): string {
      const error = friendlyMatchActionError();
      if (error?.match.id !== matchId) return '';
      // Only the answer got lost when the match has become what the user wanted.
      const standing = (match: FriendlyMatch) => `${match.status === 'cancelled'} ${isInside(match)}`;
      return standing(service.getMatch(matchId) ?? error.match) === standing(error.match) ? error.message : '';
    },
    async toggleFriendlyMatch(match: FriendlyMatch): Promise<void> {
      if (match.status !== 'open' || friendlyMatchActionId()) return;
      const joins = !isInside(match);
      if (await isSure(match)) await act(match, () => service.toggleParticipation(match.id, joins));
    },
    friendlyMatchCancelTarget: friendlyMatchCancelTarget.asReadonly(),
    cancelFriendlyMatch(match: FriendlyMatch): void {
      if (isFriendlyMatchCreator(match) && !friendlyMatchActionId()) friendlyMatchCancelTarget.set(match);
    },
    closeFriendlyMatchCancelDialog(): void {
      if (!friendlyMatchActionId()) friendlyMatchCancelTarget.set(null);
    },
    async confirmFriendlyMatchCancellation(): Promise<void> {
      const match = friendlyMatchCancelTarget();
      if (!match || !isFriendlyMatchCreator(match)) return;
      if (await act(match, () => service.cancelFriendlyMatch(match.id))) friendlyMatchCancelTarget.set(null);
    },
  };
}
