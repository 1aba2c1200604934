import { inject, Injectable } from '@angular/core';

import { isBackendConfigured } from '../connection/backend-connection';
import { chatChannelReads } from './chat/chat-channel.reads';
import { chatMessageReads } from './chat/chat-message.reads';
import { competitionReads } from './competition/competition.reads';
import { DocumentStore } from './document-store';
import { leagueReads } from './leagues/league.reads';
import { followDemoAccess, followSupportedClub, followUserAccess } from './leagues/user-access';
import { clubReads } from './clubs/club.reads';
import { firstAnswer } from './live-records';
import { mailReads } from './mails/mail.reads';
import { knownPeople, type ClubPersonKnown } from './people/known-people.rules';
import type { UserProfile } from './people/user-profile.record';
import { playerReads } from './people/player.reads';
import { userReads } from './people/user.reads';
import { forId, recordReader } from './record-reader';

/**
 * All database reads of the app. `listen…` methods take two callbacks: one for the complete list at every change, and
 * one for the error text.
 */
@Injectable({ providedIn: 'root' })
export class FirebaseReadService {
  /** False in demo mode: reads and writes then use a database in memory, without accounts, files and emails. */
  readonly isConfigured = isBackendConfigured;

  private readonly reader = recordReader(inject(DocumentStore));

  private readonly clubs = clubReads(this.reader);
  /** No page calls this. */
  readonly getClubAccountById = this.clubs.getClubAccountById;
  readonly getClubAccountMembers = this.clubs.getClubAccountMembers;
  readonly getClubPeople = this.clubs.getClubPeople;
  readonly followClubPeople = this.clubs.followClubPeople;
  readonly followClubAccountMembers = this.clubs.followClubAccountMembers;
  readonly getClubAdminDashboardSettings = this.clubs.getClubAdminDashboardSettings;

  private readonly players = playerReads(this.reader);
  readonly getPlayerInviteByToken = this.players.getPlayerInviteByToken;
  readonly getPlayerInvitesForLeague = this.players.getPlayerInvitesForLeague;
  readonly getClubInviteById = this.players.getClubInviteById;
  readonly getClubInviteByShortCode = this.players.getClubInviteByShortCode;
  readonly getClubInvitesForClub = this.players.getClubInvitesForClub;
  readonly getClubPlayerById = this.players.getClubPlayerById;
  readonly getClubPlayerByEmail = this.players.getClubPlayerByEmail;
  readonly getClubPlayersForClub = this.players.getClubPlayersForClub;
  readonly followClubPlayers = this.players.followClubPlayers;
  readonly followOwnClubPlayers = this.players.followOwnClubPlayers;
  readonly followClubInvites = this.players.followClubInvites;
  readonly followClubPlayerLeagueMemberships = this.players.followClubPlayerLeagueMemberships;
  readonly followClubJoinRequests = this.players.followClubJoinRequests;
  /** The people of a club, to match names in lists and forms. `own` is the signed-in user's profile. */
  readonly getKnownPeople = async (clubId: string, own?: UserProfile): Promise<ClubPersonKnown[]> => {
    const [cards, accounts] = await Promise.all([this.getClubPlayersForClub(clubId), this.getClubPeople(clubId)]);
    const others = [...accounts].map(([id, account]) => ({ id, ...account }));
    return knownPeople({ cards, accounts: own ? [...others, own] : others });
  };
  readonly getClubPlayerLeagueMembershipsForClub = this.players.getClubPlayerLeagueMembershipsForClub;

  private readonly users = userReads(this.reader);
  readonly getUserProfilesByIds = this.users.getUserProfilesByIds;
  readonly followUserProfiles = this.users.followUserProfiles;
  readonly getAppNotificationStatesForUser = this.users.getAppNotificationStatesForUser;
  readonly getAppNotificationStatesSince = this.users.getAppNotificationStatesSince;
  readonly getPause = this.users.getPause;
  readonly followNotificationItems = this.users.followNotificationItems;
  readonly getAdminAuditLogsForLeague = this.users.getAdminAuditLogsForLeague;

  readonly getUndeliveredMails = mailReads(this.reader).getUndeliveredMails;

  private readonly leagues = leagueReads(this.reader);
  readonly followUserAccess = followUserAccess(this.reader);
  // No page calls the next two: pages follow `followUserAccess`.
  readonly getAccessibleClubAccounts = forId(async (userId) => [...(await this.accessOf(userId)).clubs]);
  readonly getAccessibleLeagues = forId(async (userId) => [...(await this.accessOf(userId)).leagues]);
  private readonly accessOf = (userId: string) => firstAnswer(this.followUserAccess(userId));
  readonly followDemoAccess = followDemoAccess(this.reader);
  readonly followSupportedClub = followSupportedClub(this.reader);
  /** No page calls this. */
  readonly getLeaguesForClub = this.leagues.getLeaguesForClub;
  readonly getLeagueById = this.leagues.getLeagueById;
  readonly getLeagueMembersForLeague = this.leagues.getLeagueMembersForLeague;
  readonly getLeagueMembersForUser = this.leagues.getLeagueMembersForUser;
  readonly getLeagueMemberAccessForLeague = this.leagues.getLeagueMemberAccessForLeague;
  readonly getLeagueMemberAccessForUser = this.leagues.getLeagueMemberAccessForUser;

  private readonly competition = competitionReads(this.reader);
  readonly getSeasonsForLeague = this.competition.getSeasonsForLeague;
  readonly getDivisionsForSeason = this.competition.getDivisionsForSeason;
  readonly getDivisionMembersForDivision = this.competition.getDivisionMembersForDivision;
  readonly getDivisionMembersForLeagues = this.competition.getDivisionMembersForLeagues;
  readonly getDivisionMembersForUserIdentity = this.competition.getDivisionMembersForUserIdentity;
  readonly getRoundsForDivision = this.competition.getRoundsForDivision;
  readonly getMatchesForDivision = this.competition.getMatchesForDivision;
  readonly getMatchesOn = this.competition.getMatchesOn;
  readonly getMatchesFrom = this.competition.getMatchesFrom;
  readonly followSeasons = this.competition.followSeasons;
  readonly followDivisions = this.competition.followDivisions;
  readonly followDivisionMembers = this.competition.followDivisionMembers;
  readonly followPlacesOfUsers = this.competition.followPlacesOfUsers;
  readonly followRounds = this.competition.followRounds;
  readonly followMatches = this.competition.followMatches;
  readonly followMatchesOfPlayer = this.competition.followMatchesOfPlayer;
  readonly followPenalties = this.competition.followPenalties;
  readonly listenMatchesInQuestion = this.competition.listenMatchesInQuestion;
  readonly countMatchesWithoutTime = this.competition.countMatchesWithoutTime;
  readonly getMatchById = this.competition.getMatchById;
  readonly getPenaltiesForDivision = this.competition.getPenaltiesForDivision;
  readonly getPlayerAvailability = this.competition.getPlayerAvailability;
  readonly getSeasonTransitionSummaryForLeague = this.competition.getSeasonTransitionSummaryForLeague;

  private readonly channels = chatChannelReads(this.reader);
  readonly getChatChannelMembershipsForLeague = this.channels.getChatChannelMembershipsForLeague;
  readonly listenChatChannelMembershipsForLeague = this.channels.listenChatChannelMembershipsForLeague;
  readonly getChatChannelMembershipsForUser = this.channels.getChatChannelMembershipsForUser;
  readonly listenChatChannelMembershipsForUser = this.channels.listenChatChannelMembershipsForUser;
  readonly getChatChannelMembershipsForChannels = this.channels.getChatChannelMembershipsForChannels;
  readonly getChatChannelById = this.channels.getChatChannelById;
  readonly getChatChannelsByIds = this.channels.getChatChannelsByIds;
  readonly listenChatChannelsByIds = this.channels.listenChatChannelsByIds;
  readonly followChatChannel = this.channels.followChatChannel;
  readonly followManagedChatChannels = this.channels.followManagedChatChannels;
  readonly getChatChannelsForLeagueAdmin = this.channels.getChatChannelsForLeagueAdmin;
  readonly listenChatChannelsForLeagueAdmin = this.channels.listenChatChannelsForLeagueAdmin;
  readonly getArchivedChatChannels = this.channels.getArchivedChatChannels;
  readonly getArchivedCustomChannels = this.channels.getArchivedCustomChannels;
  readonly getChatReadStatesForUser = this.channels.getChatReadStatesForUser;
  readonly listenChatReadStatesForUser = this.channels.listenChatReadStatesForUser;

  private readonly messages = chatMessageReads(this.reader);
  readonly getLatestMessagesForChannel = this.messages.getLatestMessagesForChannel;
  readonly listenLatestMessagesForChannel = this.messages.listenLatestMessagesForChannel;
  readonly listenChangedMessagesForChannel = this.messages.listenChangedMessagesForChannel;
  readonly getMessagesForChannelBefore = this.messages.getMessagesForChannelBefore;
  readonly getRecentNotificationMessagesForChannels = this.messages.getRecentNotificationMessagesForChannels;
  readonly getRecentMentionMessagesForUser = this.messages.getRecentMentionMessagesForUser;
  readonly listenNotificationMessagesForChannels = this.messages.listenNotificationMessagesForChannels;
  readonly listenMessageChunks = this.messages.listenMessageChunks;
  readonly listenMentionMessagesForUser = this.messages.listenMentionMessagesForUser;
  readonly listenMentionAllMessagesForChannels = this.messages.listenMentionAllMessagesForChannels;
  readonly getChatModerationLogsForLeague = this.messages.getChatModerationLogsForLeague;
  readonly getChatMessageReportsForLeague = this.messages.getChatMessageReportsForLeague;
  readonly getOpenChatMessageReportsForLeague = this.messages.getOpenChatMessageReportsForLeague;
}
