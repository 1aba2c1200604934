import { computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import type { FriendlyMatch } from '../../../core/data/matches/friendly-match.record';
import { clock } from '../../../core/tools/clock';
import { FriendlyMatchService } from '../../../domain/friendly-matches/friendly-match.service';
import { DialogsService } from '../../../shared/dialogs.service';
import { friendlyMatchCreationTopic } from '../../../shared/friendly-match/friendly-match-creation.topic';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';
import type { ComposerTopic } from '../composer/composer.topic';
import type { ConversationTopic } from '../conversation/conversation.topic';
import type { LayersTopic } from '../layers.topic';
import { getFriendlyMatchDateLabel, getFriendlyMatchTypeLabel } from './friendly-match-labels.rules';

/** Follows the friendly matches of a conversation. Users can create, join, leave and cancel them. */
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
    // Nothing to do: the card of the new match arrives as a message of the channel.
    created: () => undefined,
  });

  /** Runs one action at a time, without an optimistic update. */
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

  const isParticipant = ({ participantUserIds }: FriendlyMatch): boolean => participantUserIds.includes(scene.userId());

  /** A full match accepts no more players, but its players can leave it until it starts. */
  const canToggleFriendlyMatch = (match: FriendlyMatch): boolean =>
    match.status === 'open' ||
    (match.status === 'closed' && isParticipant(match) && Date.parse(match.startsAt) > clock.now().getTime());

  /** Asks for confirmation, because the creator of the match is notified. */
  function confirmChange(match: FriendlyMatch): Promise<boolean> {
    const [texts, language] = [scene.texts(), scene.language()];
    const leaves = isParticipant(match);
    const game = `${getFriendlyMatchTypeLabel(match, texts)} · ${match.level.toUpperCase()}`;
    const lines = [
      `${game} · ${getFriendlyMatchDateLabel(match, clock.now(), language, texts)}`,
      leaves && texts.spotIsFree,
      !isFriendlyMatchCreator(match) && texts.isNotified(match.creatorName),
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
    isCurrentUserInFriendlyMatch: isParticipant,
    isFriendlyMatchCreator,
    canToggleFriendlyMatch,
    friendlyMatchActionId: friendlyMatchActionId.asReadonly(),
    getFriendlyMatchActionError(matchId: string): string {
      const error = friendlyMatchActionError();
      if (error?.match.id !== matchId) return '';
      // If the match has changed since the failure, the action has succeeded and only its response was lost.
      const stateOf = (match: FriendlyMatch) => `${match.status === 'cancelled'} ${isParticipant(match)}`;
      return stateOf(service.getMatch(matchId) ?? error.match) === stateOf(error.match) ? error.message : '';
    },
    async toggleFriendlyMatch(match: FriendlyMatch): Promise<void> {
      if (!canToggleFriendlyMatch(match) || friendlyMatchActionId()) return;
      const joins = !isParticipant(match);
      if (await confirmChange(match)) await act(match, () => service.toggleParticipation(match.id, joins));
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
