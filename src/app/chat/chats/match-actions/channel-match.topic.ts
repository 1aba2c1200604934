import { computed, effect, inject, signal, untracked } from '@angular/core';

import { caughtUp } from '../../../core/connection/caught-up';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import type { Match } from '../../../core/data/matches/match.record';
import { normalizeAppLanguage } from '../../../core/language/app-language';
import { calledNames } from '../../../core/names/called-names.rules';
import { ChatService } from '../../../domain/chat/chat.service';
import { currentSlotLabel } from '../../../domain/match-workflow/messages/current-slot.rules';
import { messageInMatch } from '../../../domain/match-workflow/messages/player-steps.rules';
import { MatchRequestsService } from '../../../domain/match-workflow/requests/match-requests.service';
import { nameInMatch, plays, playsAs } from '../../../domain/match-workflow/requests/match-scene.rules';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { LeagueDataSyncService } from '../../../domain/league-sync/league-data-sync.service';
import { MatchPeopleService } from '../../../domain/matches/match-people.service';
import { partnerOf } from '../../../domain/matches/match-players.rules';
import { MatchService } from '../../../domain/matches/match.service';
import { matchHasStarted } from '../../../domain/matches/match-changes.rules';
import { isOpenToResult } from '../../../domain/matches/match-list.rules';
import { isArchived } from '../channels/channel-labels.rules';
import type { ChannelSelectionTopic } from '../channels/channel-selection.topic';
import type { ChatSceneTopic } from '../chat-scene.topic';

export type ChannelMatchTopic = ReturnType<typeof channelMatchTopic>;

/** The match of the open channel, and its open requests. */
export function channelMatchTopic(scene: ChatSceneTopic, selection: ChannelSelectionTopic) {
  const chat = inject(ChatService);
  const matches = inject(MatchService);
  const memberships = inject(DivisionMembershipService);
  const leagueData = inject(LeagueDataSyncService);
  const matchRequests = inject(MatchRequestsService);
  const people = inject(MatchPeopleService);

  const matchChannel = computed(() => {
    const channel = selection.activeChannel();
    return channel?.type === 'match' ? channel : undefined;
  });
  const divisionId = computed(() => matchChannel()?.divisionId ?? '');
  const activeMatch = computed((): Match | undefined => {
    const matchId = matchChannel()?.matchId;
    return divisionId() && matchId ? matches.getMatchById(divisionId(), matchId) : undefined;
  });
  // Load the division of the match, because admins can open match chats of divisions that are not loaded yet.
  const triedDivisionId = signal('');
  effect(() => {
    const id = divisionId();
    if (!id) return;
    untracked(() => leagueData.ensureDivisionFresh(id))
      .catch((error: unknown) => console.error('Failed to load the division of a match channel:', error))
      .finally(() => triedDivisionId.set(id));
  });
  const isTried = computed(() => triedDivisionId() === divisionId());
  /** Whether the match is still loading. While it loads, the chat has no actions for it. */
  const isAwaited = computed(() => !activeMatch() && !isTried());

  /** The short names of the players: "Ana / Rui vs Eva / Gil". */
  const playersLabel = computed(() => {
    const match = activeMatch();
    if (!match) return matchChannel()?.title ?? '';
    const [a1, a2, b1, b2] = calledNames(people.of(match).map(({ name }) => name));
    return `${a1} / ${a2} vs ${b1} / ${b2}`;
  });

  /** The current match: a message can arrive before the change that it reports. */
  async function readMatch(of: Pick<ChatChannel, 'divisionId' | 'matchId'> | undefined = matchChannel()) {
    await caughtUp();
    return matches.getMatchById(of?.divisionId ?? '', of?.matchId ?? '');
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
  const isPlayer = computed(() => {
    const known = requests();
    return !!known && plays(known.scene);
  });
  const isParticipant = computed(() => canShowMatchQuickActions() && isPlayer());
  const isSeasonOver = computed(() => requests()?.scene.isSeasonOver === true);
  const isFree = computed(() => {
    const match = activeMatch();
    return !isSeasonOver() && (!match || !matchHasStarted(match));
  });

  function nameOf(userId: string, accountName: string): string {
    const known = requests();
    return known ? nameInMatch(known.scene, userId, accountName) : accountName;
  }

  /** The name of this player's partner, told apart from namesakes. */
  function partnerNameOf(playerId: string | undefined): string | undefined {
    const match = activeMatch();
    const partner = match && partnerOf(match, playerId);
    return partner && people.callerIn(match.divisionId)(partner.id, partner.name);
  }

  /** The message as the chat shows it. A player could store any text past the app, so the words come from the step. */
  function cardOf(message: ChatMessage): ChatMessage {
    const { step } = message;
    if (!step?.language) return message;
    const match = activeMatch();
    const said = messageInMatch(step, {
      ...{ ...requests()?.scene, members: members(), sender: message },
      match: match && people.withNamesOfNow(match),
      slot: match && currentSlotLabel(normalizeAppLanguage(step.language), match),
    });
    return said ? { ...message, text: said.text, systemKind: said.kind } : message;
  }

  return {
    cardOf,
    matchChannel,
    activeMatch,
    isAwaited,
    playersLabel,
    /** False while the match or its messages may be stale. */
    isLatest: computed(() => isTried() && !chat.isConversationUnknown(selection.activeChannelId())),
    readMatch,
    members,
    requests,
    /** False for an archived channel, in which requests can't be answered. */
    isInUse,
    canShowMatchQuickActions,
    isPlayer,
    /** Whether the user plays in the match, and the channel is in use. */
    isParticipant,
    /** The user as a player of this match. A substitute is a player, too. */
    ownPlayer: computed(() => {
      const known = requests();
      return known && playsAs(known.scene);
    }),
    /** Players can change the date and ask for substitutes until there is a result. */
    isFree,
    isOpenToResult: computed(() => {
      const match = activeMatch();
      return !isSeasonOver() && (!match || isOpenToResult(match));
    }),
    getPublishedMatch: (division: string, matchId: string): Match | undefined =>
      matches.getMatchById(division, matchId),
    /** The name of a user in the system messages of this match. */
    nameOf,
    partnerNameOf,
    userName: computed(() => nameOf(scene.userId(), scene.currentUser()?.name ?? '')),
    canWrite: computed(() => {
      const channel = matchChannel();
      return !!channel && chat.canUserSendToChannel(channel);
    }),
  };
}
