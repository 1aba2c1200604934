import { inject, linkedSignal, signal, type Signal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import type { AppLanguage } from '../../core/language/app-language';
import type { FriendlyMatch } from '../../core/data/matches/friendly-match.record';
import { SupportSessionService } from '../../core/session/support-session.service';
import { clock } from '../../core/tools/clock';
import { ChatService } from '../../domain/chat/chat.service';
import { FriendlyMatchService } from '../../domain/friendly-matches/friendly-match.service';
import { DialogsService } from '../dialogs.service';
import { getFriendlyMatchDateLabel, getFriendlyMatchTypeLabel } from './friendly-match-labels.rules';
import { friendlyMatchTexts } from './friendly-match.texts';

interface Scene {
  readonly userId: Signal<string>;
  readonly language: Signal<AppLanguage>;
  /** The question about a cancellation closes when this changes. */
  readonly place: Signal<unknown>;
}

export type FriendlyMatchActionsTopic = ReturnType<typeof friendlyMatchActionsTopic>;

/** Users can join, leave and cancel friendly matches. */
export function friendlyMatchActionsTopic({ userId, language, place }: Scene) {
  const service = inject(FriendlyMatchService);
  const dialogs = inject(DialogsService);
  const chat = inject(ChatService);
  const support = inject(SupportSessionService);
  /** The match of the last action. */
  const tried = signal<FriendlyMatch | undefined>(undefined);
  const error = signal<string | null>(null);
  const { busyWith: friendlyMatchActionId, run } = oneAtATime(error, place);
  const friendlyMatchCancelTarget = linkedSignal<unknown, FriendlyMatch | null>({
    source: place,
    computation: () => null,
  });

  /** Runs one action at a time, without an optimistic update. */
  function act(match: FriendlyMatch, action: () => Promise<void>): Promise<boolean> {
    const start = () => {
      tried.set(match);
      return action();
    };
    return run(start, friendlyMatchTexts[language()].matchFailed, match.id);
  }

  const isFriendlyMatchCreator = ({ creatorUserId }: FriendlyMatch): boolean =>
    userId() !== '' && creatorUserId === userId();

  const isParticipant = ({ participantUserIds }: FriendlyMatch): boolean => participantUserIds.includes(userId());

  /** The server accepts only players who can read an announcement of the match. Support staff can't join. */
  const mayJoin = ({ publications }: FriendlyMatch): boolean =>
    !support.active() && publications.some(({ channelId }) => chat.getChannelMembership(channelId)?.canRead);

  const isComing = ({ status, startsAt }: FriendlyMatch): boolean =>
    status !== 'cancelled' && Date.parse(startsAt) > clock.now().getTime();

  /** Players can join and leave until the match starts. A full match accepts no more players. */
  const canToggleFriendlyMatch = (match: FriendlyMatch): boolean =>
    isComing(match) && (isParticipant(match) || (match.status === 'open' && mayJoin(match)));

  const canCancelFriendlyMatch = (match: FriendlyMatch): boolean => isFriendlyMatchCreator(match) && isComing(match);

  /** The server makes the next player the creator of a friendly match if its creator leaves. */
  const nextCreator = ({ type, participants }: FriendlyMatch): string | undefined =>
    type === 'event' ? undefined : participants.find((player) => player.userId !== userId())?.displayName;

  /** Asks for confirmation, because the creator of the match is notified. */
  function confirmChange(match: FriendlyMatch): Promise<boolean> {
    const texts = friendlyMatchTexts[language()];
    const leaves = isParticipant(match);
    const successor = leaves && nextCreator(match);
    // The creator has left, and the server makes the first new player the creator.
    const isWithoutPlayers = match.type !== 'event' && match.participants.length === 0;
    const game = `${getFriendlyMatchTypeLabel(match, texts)} · ${match.level.toUpperCase()}`;
    const lines = [
      `${game} · ${getFriendlyMatchDateLabel(match, clock.now(), language(), texts)}`,
      leaves && texts.spotIsFree,
      isFriendlyMatchCreator(match) || isWithoutPlayers
        ? successor && texts.takesOver(successor)
        : texts.isNotified(match.creatorName),
    ];
    return dialogs.confirm({
      heading: leaves ? texts.leaveTitle : texts.joinTitle,
      message: lines.filter(Boolean).join('\n'),
      confirm: leaves ? texts.leave : texts.join,
      cancel: texts.cancel,
    });
  }

  return {
    isCurrentUserInFriendlyMatch: isParticipant,
    canToggleFriendlyMatch,
    canCancelFriendlyMatch,
    friendlyMatchActionId,
    getFriendlyMatchActionError(matchId: string): string {
      const before = tried();
      if (before?.id !== matchId) return '';
      // If the match has changed since the failure, the action has succeeded and only its response was lost.
      const stateOf = (match: FriendlyMatch) => `${match.status === 'cancelled'} ${isParticipant(match)}`;
      return stateOf(service.getMatch(matchId) ?? before) === stateOf(before) ? (error() ?? '') : '';
    },
    async toggleFriendlyMatch(match: FriendlyMatch): Promise<void> {
      if (!canToggleFriendlyMatch(match) || friendlyMatchActionId()) return;
      const joins = !isParticipant(match);
      if (await confirmChange(match)) await act(match, () => service.toggleParticipation(match.id, joins));
    },
    friendlyMatchCancelTarget: friendlyMatchCancelTarget.asReadonly(),
    cancelFriendlyMatch(match: FriendlyMatch): void {
      if (canCancelFriendlyMatch(match) && !friendlyMatchActionId()) friendlyMatchCancelTarget.set(match);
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
