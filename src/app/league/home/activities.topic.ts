import { computed, effect, inject, untracked, type Signal } from '@angular/core';

import { allOf, failureOf, isKnown, known, liveAnswer, LoadFailure } from '../../core/data/live-records';
import { distinctIds } from '../../core/data/record-reader';
import { awaitsAnswers } from '../../core/data/until-answered';
import { clock } from '../../core/tools/clock';
import { leagueIdsOf } from '../../domain/chat/channels/channel.rules';
import { userCache } from '../../core/tools/user-cache';
import { sameContent, uniqueById } from '../../core/tools/lists';
import { ChatService } from '../../domain/chat/chat.service';
import { ClubMediaService } from '../../domain/media/club-media.service';
import { FriendlyMatchService } from '../../domain/friendly-matches/friendly-match.service';
import { TrainingService } from '../../domain/training/training.service';
import type { FriendlyMatchChannelOption } from '../../shared/friendly-match/friendly-match-create-modal.component';
import type { PlayerTopic } from '../../shared/player/player.topic';
import {
  toHomeFriendlyMatchCardItem,
  toHomeTrainingCardItem,
  upcomingPreview,
  type HomeMatchCardItem,
} from './home-cards.rules';
import type { HomeWords } from './home-cards.texts';
import type { LeagueMatchesTopic } from './league-matches.topic';
import { findOpenGames } from './open-games/open-games.rules';

/** Cached from the last visit, and shown until the activities are read. */
interface LastTime {
  readonly hasBroadcasts: boolean;
  readonly cards: readonly HomeMatchCardItem[];
}

export type ActivitiesTopic = ReturnType<typeof activitiesTopic>;

/** The club's activities besides the league: friendly matches, lessons and broadcasts. */
export function activitiesTopic(player: PlayerTopic, league: LeagueMatchesTopic, words: Signal<HomeWords>) {
  const chat = inject(ChatService);
  const friendlyMatches = inject(FriendlyMatchService);
  const training = inject(TrainingService);
  const media = inject(ClubMediaService);
  const { userId, leagueId, clubId, accessibleChannels: homeVisibleChatChannels } = player;

  /** The leagues whose friendly matches the user's channels can announce. */
  const leagueIds = computed(() => distinctIds([leagueId(), ...homeVisibleChatChannels().flatMap(leagueIdsOf)]), {
    equal: (a, b) => a.join() === b.join(),
  });

  const matchesWithFriends = computed(() => allOf(leagueIds().map(friendlyMatches.answerForLeague)));
  const accessibleOpenGames = computed(() => {
    const channelIds = homeVisibleChatChannels().map(({ id }) => id);
    const matches = leagueIds().flatMap((id) => friendlyMatches.getMatchesForLeague(id));
    return findOpenGames(matches, channelIds, clock.now().getTime());
  });
  const closedFriendlyMatches = computed(() => {
    if (!userId()) return [];
    return uniqueById(leagueIds().flatMap((id) => friendlyMatches.getClosedUpcomingMatchesForUser(id, userId())));
  });
  /** The user's open matches that no visible channel announces, for example because it was archived. */
  const hiddenFriendlyMatches = computed(() => {
    if (!userId() || !player.areChannelsKnown()) return [];
    const listed = new Set(accessibleOpenGames().map(({ match }) => match.id));
    const own = leagueIds().flatMap((id) => friendlyMatches.getUpcomingMatchesForUser(id, userId(), 'open'));
    return own.filter(({ id }) => !listed.has(id));
  });
  const upcomingTrainingSessions = computed(() =>
    clubId() && userId() ? training.answerUpcomingSessions(clubId(), userId(), { limit: 6 }) : [],
  );
  const activityCards = computed((): readonly HomeMatchCardItem[] => [
    ...[...closedFriendlyMatches(), ...hiddenFriendlyMatches()].map((match) =>
      toHomeFriendlyMatchCardItem(match, words()),
    ),
    ...(known(upcomingTrainingSessions()) ?? []).map((session) =>
      toHomeTrainingCardItem(session, training.getCoach(session.coachId)?.photoUrl, words()),
    ),
  ]);
  const activities = computed(() => allOf<unknown>([matchesWithFriends(), upcomingTrainingSessions()]));

  // Friendly matches and lessons can come before the next league match. The cached cards avoid a layout shift.
  const place = computed(() => `home of ${leagueId() || clubId()}`);
  const lastTime = computed(() => userCache.read<LastTime>(place()));
  const areActivitiesRead = computed(() => isKnown(activities()));
  const expectedCards = computed(() =>
    areActivitiesRead()
      ? activityCards()
      : (lastTime()?.cards ?? activityCards()).filter((card) => card.startsAtSortValue > clock.now().getTime()),
  );
  const upcomingPreviewItems = computed(() => upcomingPreview(league.upcomingMatches(), expectedCards()));

  const friendlyChannels = computed(() =>
    homeVisibleChatChannels().filter((channel) => channel.friendlyMatchesEnabled && chat.canUserSendToChannel(channel)),
  );
  const friendlyMatchChannels = computed(
    (): FriendlyMatchChannelOption[] => friendlyChannels().map(({ id, title, subtitle }) => ({ id, title, subtitle })),
    // Every new message updates its channel record. Compare by content, so that the form keeps its selection.
    { equal: sameContent },
  );

  const broadcasts = liveAnswer(() =>
    clubId() && !player.isLeagueOnItsWay() ? media.followBroadcasts(clubId(), leagueId()) : undefined,
  );
  const homeBroadcastVideos = computed(() => (clubId() ? known(broadcasts()) : []));
  effect(() => {
    const videos = homeBroadcastVideos();
    if (!areActivitiesRead() || !videos) return;
    const look: LastTime = { hasBroadcasts: videos.length > 0, cards: upcomingPreview(activityCards()) };
    userCache.write(place(), look);
  });

  function follow(leagues: readonly string[], user: string, club: string): void {
    for (const id of leagues) friendlyMatches.ensureLeagueSubscription(id);
    if (user) training.ensureUserSubscription(user, club);
  }
  effect(() => {
    if (player.isLeagueOnItsWay()) return;
    const wanted = [leagueIds(), userId(), clubId()] as const;
    untracked(() => follow(...wanted));
  });

  /**
   * The league and channels of each refresh so far. The same combination is refreshed only once, even if that fails.
   */
  const homeChatRefreshKeys = new Set<string>();
  async function ensureHomeUnreadMessagesFresh(ofLeague: string, channels: string): Promise<void> {
    const key = `${ofLeague} ${channels}`;
    if (!ofLeague || !channels || homeChatRefreshKeys.has(key)) return;
    homeChatRefreshKeys.add(key);
    try {
      await chat.ensureLeagueMessagesFresh(ofLeague);
    } catch (error) {
      console.warn('Failed to refresh Home unread messages.', error);
    }
  }
  effect(() => {
    const channels = homeVisibleChatChannels()
      .map(({ id }) => id)
      .sort()
      .join('|');
    const ofLeague = leagueIds()[0] ?? '';
    queueMicrotask(() => void ensureHomeUnreadMessagesFresh(ofLeague, channels));
  });

  return {
    upcomingPreviewItems,
    friendlyMatchChannels,
    /** True if the channels are loaded, and none of them allows friendly matches. */
    cannotCreateMatch: computed(() => player.areChannelsKnown() && friendlyMatchChannels().length === 0),
    friendlyMatchLeagueId: computed(() => leagueId() || (friendlyChannels()[0]?.leagueId ?? '')),
    accessibleOpenGames,
    /** False while the open games are loading: until then, an empty list doesn't mean that there are none. */
    areOpenGamesRead: computed(() => player.areChannelsKnown() && isKnown(matchesWithFriends())),
    whyOpenGamesNotLoaded: computed(() => failureOf(matchesWithFriends())),
    /** True while the cards are loading and this device has no cached cards. */
    areCardsComing: computed(() => activities() === undefined && lastTime() === undefined),
    /** False while the list is loading, or comes from an earlier visit: an empty list then means nothing. */
    isListCurrent: computed(() => areActivitiesRead() && !awaitsAnswers()),
    failure: computed(() => failureOf(activities())),
    retry: (): void => follow(leagueIds(), userId(), clubId()),
    /** Whether to show the tile for broadcasts. Undefined while that is unknown. */
    showBroadcastsFeature: computed(() => {
      const videos = homeBroadcastVideos();
      if (videos) return videos.length > 0;
      return lastTime()?.hasBroadcasts ?? (broadcasts() instanceof LoadFailure ? false : undefined);
    }),
    hasLiveBroadcast: computed(() => !!homeBroadcastVideos()?.some(({ broadcastState }) => broadcastState === 'live')),
  };
}
