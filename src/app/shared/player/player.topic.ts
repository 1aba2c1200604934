import { computed, effect, inject } from '@angular/core';

import { AppLanguageService } from '../../core/language/app-language.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { allOf, failureOf, isKnown, known, whenKnown, type Answer } from '../../core/data/live-records';
import type { Match } from '../../core/data/matches/match.record';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { uniqueById } from '../../core/tools/lists';
import { userCache } from '../../core/tools/user-cache';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { ChatService } from '../../domain/chat/chat.service';
import { MatchRequestsService } from '../../domain/match-workflow/requests/match-requests.service';
import { plays } from '../../domain/match-workflow/requests/match-scene.rules';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { MatchService } from '../../domain/matches/match.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import { AdminWorkService } from '../admin-work/admin-work.service';

export type PlayerTopic = ReturnType<typeof playerTopic>;

/** The user's profile, matches and chats in the selected league or club, with the counts for the badges. */
export function playerTopic() {
  const { selectedLeague } = inject(LeagueContextService);
  const { selectedClub } = inject(ClubContextService);
  const { currentUser } = inject(CurrentUserService);
  const canAccessAdmin = inject(GlobalAdminAccessService).isLeagueAdmin;
  const divisionMemberships = inject(DivisionMembershipService);
  const divisions = inject(DivisionService);
  const matches = inject(MatchService);
  const { viewer } = inject(MatchRequestsService);
  const seasons = inject(SeasonContextService);
  const chat = inject(ChatService);
  const leagueData = inject(LeagueDataSyncService);

  // Profiles, leagues and clubs are often replaced by newer copies, so compare by id.
  const userId = computed(() => currentUser()?.id ?? '');
  const leagueId = computed(() => selectedLeague()?.id ?? '');
  const clubId = computed(() => selectedClub()?.id ?? '');

  /** True while nothing of the selected league is loaded. */
  const isLeagueOnItsWay = computed(() => leagueId() !== '' && leagueData.answerForLeague(leagueId()) === undefined);

  const currentDivisionMembership = computed(
    () => (leagueId() && userId() && divisionMemberships.getMembershipForUserInLeague(userId(), leagueId())) || null,
  );
  const currentDivisionId = computed(() => currentDivisionMembership()?.divisionId);
  const currentDivision = computed(() => {
    const divisionId = currentDivisionId();
    return (divisionId && divisions.getDivisionById(divisionId)) || null;
  });

  const members = computed(() => divisionMemberships.getMembersForDivision(currentDivisionId() ?? ''));
  const isCurrentUserInMatch = (match: Match): boolean =>
    plays({ messages: [], match, viewer: viewer(), members: members() });

  const currentDivisionMatches = computed(() => {
    const divisionId = currentDivisionId();
    return divisionId ? matches.getMatchesForDivision(divisionId).filter(isCurrentUserInMatch) : [];
  });

  /** The user's matches in the active season, including those as a substitute in another division. */
  const ownMatches = computed(() => {
    const season = seasons.getActiveSeasonForLeague(leagueId());
    const asSubstitute = season ? matches.getMatchesOfSubstitute(season.id, userId()) : [];
    return uniqueById([...currentDivisionMatches(), ...asSubstitute]);
  });

  const accessibleChannels = computed(() => {
    if (leagueId()) return chat.getVisibleChannelsForLeague(leagueId());
    return clubId() ? chat.getVisibleChannelsForClub(clubId()) : [];
  });

  const unreadPlace = computed(() => `unread in ${leagueId() || clubId()}`);
  const channels = computed(() =>
    leagueId() ? chat.answerChannelsForLeague(leagueId()) : chat.answerChannelsForClub(clubId()),
  );
  const countedUnread = computed((): Answer<number> => {
    const counts = whenKnown(channels(), (found) => allOf(found.map(({ id }) => chat.unreadOf(id))));
    return whenKnown(counts, (known) => known.reduce((sum, count) => sum + count, 0));
  });
  effect(() => {
    const count = known(countedUnread());
    if (count !== undefined) userCache.write(unreadPlace(), count);
  });
  /** The number of unread messages. Until they are counted, this is the last number that the device has stored. */
  const unreadMessages = computed(
    (): Answer<number> => known(countedUnread()) ?? userCache.read<number>(unreadPlace()) ?? countedUnread(),
  );

  const homePendingActionCount = computed(() => ownMatches().filter((match) => match.status !== 'final').length);

  const adminPendingActionCount = inject(AdminWorkService).total;

  return {
    language: inject(AppLanguageService).language,
    selectedLeague,
    selectedClub,
    currentUser,
    userId,
    leagueId,
    clubId,
    isLeagueOnItsWay,
    canAccessAdmin,
    currentDivisionMembership,
    currentDivision,
    viewer,
    currentDivisionMatches,
    ownMatches,
    accessibleChannels,
    /** While false, an empty list of channels doesn't mean that there are none. */
    areChannelsKnown: computed(() => isKnown(channels())),
    channelsFailure: computed(() => failureOf(channels())),
    unreadMessages,
    /** The number of unread messages for a badge: 0 while it is unknown. */
    unreadMessagesCount: computed(() => known(unreadMessages()) ?? 0),
    homePendingActionCount,
    adminPendingActionCount,
  };
}
