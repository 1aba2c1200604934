import { computed, effect, inject, signal, untracked } from '@angular/core';

import type { Match } from '../../../core/data/matches/match.record';
import { ChatService } from '../../../domain/chat/chat.service';
import { MatchRequestsService } from '../../../domain/match-workflow/requests/match-requests.service';
import { nameInMatch, plays, playsAs } from '../../../domain/match-workflow/requests/match-scene.rules';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { LeagueDataSyncService } from '../../../domain/league-sync/league-data-sync.service';
import { MatchService } from '../../../domain/matches/match.service';
import { matchHasStarted } from '../../../domain/matches/match-changes.rules';
import { isOpenToResult } from '../../../domain/matches/match-list.rules';
import { isArchived } from '../channels/channel-labels.rules';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';

export type ChannelMatchTopic = ReturnType<typeof channelMatchTopic>;

/** The match that the open channel belongs to, and how far its players have come with it. */
export function channelMatchTopic(scene: ChatSceneTopic, selection: ChannelSelectionTopic) {
  const chat = inject(ChatService);
  const matches = inject(MatchService);
  const memberships = inject(DivisionMembershipService);
  const leagueData = inject(LeagueDataSyncService);
  const matchRequests = inject(MatchRequestsService);

  const matchChannel = computed(() => {
    const channel = selection.activeChannel();
    return channel?.type === 'match' ? channel : undefined;
  });
  const divisionId = computed(() => matchChannel()?.divisionId ?? '');
  const activeMatch = computed((): Match | undefined => {
    const matchId = matchChannel()?.matchId;
    return divisionId() && matchId ? matches.getMatchById(divisionId(), matchId) : undefined;
  });
  // An admin opens the matches of divisions that nothing else has loaded.
  const triedDivisionId = signal('');
  effect(() => {
    const id = divisionId();
    if (!id) return;
    untracked(() => leagueData.ensureDivisionFresh(id))
      .catch((error: unknown) => console.error('Failed to load the division of a match channel:', error))
      .finally(() => triedDivisionId.set(id));
  });
  const isTried = computed(() => triedDivisionId() === divisionId());
  /** Nobody acts on a match that is still on its way. */
  const isAwaited = computed(() => !activeMatch() && !isTried());

  /** As it is stored by now: a message comes a moment before the match that it tells of. */
  async function readMatch(): Promise<Match | undefined> {
    const { matchId = '' } = matchChannel() ?? {};
    const division = divisionId();
    await matches.refreshMatch(division, matchId).catch(() => undefined);
    return matches.getMatchById(division, matchId);
  }

  const members = computed(() =>
    scene.activeSeasonDivisions().flatMap(({ id }) => memberships.getMembersForDivision(id)),
  );
  const requests = computed(() => {
    const channel = matchChannel();
    return channel && matchRequests.ofChannel(channel);
  });

  const isInUse = computed(() => {
    const channel = matchChannel();
    return !!channel && !isArchived(channel);
  });
  const canShowMatchQuickActions = computed(() => isInUse() && !isAwaited());
  const isParticipant = computed(() => {
    const known = requests();
    return !!known && canShowMatchQuickActions() && plays(known.scene);
  });
  const isFree = computed(() => {
    const match = activeMatch();
    return !match || !matchHasStarted(match);
  });

  function nameOf(userId: string, accountName: string): string {
    const known = requests();
    return known ? nameInMatch(known.scene, userId, accountName) : accountName;
  }

  return {
    matchChannel,
    activeMatch,
    isAwaited,
    /** Until then this device only knows the match of an earlier time. */
    isLatest: computed(() => isTried() && !chat.isConversationUnknown(selection.activeChannelId())),
    readMatch,
    members,
    requests,
    /** In an archived channel nobody answers any more. */
    isInUse,
    canShowMatchQuickActions,
    isParticipant,
    /** As whom the user stands on court. */
    ownPlace: computed(() => {
      const known = requests();
      return known && playsAs(known.scene);
    }),
    /** Players settle who plays and when as long as nobody has told a result. */
    isFree,
    isOpenToResult: computed(() => {
      const match = activeMatch();
      return !match || isOpenToResult(match);
    }),
    getPublishedMatch: (division: string, matchId: string): Match | undefined =>
      matches.getMatchById(division, matchId),
    /** What the app tells of somebody's doings here calls them so. */
    nameOf,
    userName: computed(() => nameOf(scene.userId(), scene.currentUser()?.name ?? '')),
    canWrite: computed(() => {
      const channel = matchChannel();
      return !!channel && chat.canUserSendToChannel(channel);
    }),
  };
}
