import { inject, Injectable } from '@angular/core';

import { chatChannelWrites } from './chat/chat-channel.writes';
import { chatMessageWrites } from './chat/chat-message.writes';
import * as chatPayloads from './chat/chat-payloads';
import { chatReportWrites } from './chat/chat-report.writes';
import { calendarWrites } from './competition/calendar.writes';
import { competitionWrites } from './competition/competition.writes';
import { divisionMemberWrites } from './competition/division-member.writes';
import { leagueStructureWrites } from './competition/league-structure.writes';
import { seasonTransitionWrites } from './competition/season-transition.writes';
import { leagueMemberWrites } from './competition/league-member.writes';
import { DocumentStore } from './document-store';
import { leagueFunctions } from './leagues/league-functions';
import { buildLeagueStructureSettingsPayload, leagueWrites } from './leagues/league.writes';
import { matchChangeWrites } from './matches/match-change.writes';
import { matchWrites } from './matches/match.writes';
import { clubAccountWrites } from './clubs/club-account.writes';
import { clubPlayerWrites } from './people/club-player.writes';
import { inviteWrites } from './clubs/invite.writes';
import { placeWrites, recordChangeWrites } from './record-changes';
import { userWrites } from './people/user.writes';

/**
 * All writes of the app. An operation resolves when the server has stored the change, and rejects with the server's
 * error.
 *
 * `upsert…` stores the caller's copy of a record: use it for new records, or for those that only one user changes.
 * Records that several users change go through `changeRecords`, `changeMatch`, `changeLeague` and `changeChatChannel`.
 */
@Injectable({ providedIn: 'root' })
export class FirebaseDataService {
  private readonly store = inject(DocumentStore);

  private readonly invites = inviteWrites(this.store);
  readonly acceptPlayerInvite = this.invites.acceptPlayerInvite;
  readonly acceptClubInvite = this.invites.acceptClubInvite;
  readonly upsertClubInvite = this.invites.upsertClubInvite; // no page calls this
  readonly deleteClubInvite = this.invites.deleteClubInvite; // no page calls this

  private readonly clubPlayers = clubPlayerWrites(this.store);
  readonly upsertClubPlayer = this.clubPlayers.upsertClubPlayer; // no page calls this
  readonly saveClubPlayerLeagueMembership = this.clubPlayers.saveClubPlayerLeagueMembership;
  readonly removeClubPlayerLeagueMembership = this.clubPlayers.removeClubPlayerLeagueMembership;
  readonly setClubPlayerAccountEnabled = this.clubPlayers.setClubPlayerAccountEnabled;

  readonly changeRecords = recordChangeWrites(this.store).changeRecords;

  private readonly clubs = clubAccountWrites(this.store);
  readonly updateClubIdentity = this.clubs.updateClubIdentity;
  readonly updateClubAdminDashboardSettings = this.clubs.updateClubAdminDashboardSettings;
  readonly upsertClubAccountMember = this.clubs.upsertClubAccountMember;
  readonly deleteClubAccountMember = this.clubs.deleteClubAccountMember;

  private readonly users = userWrites(this.store);
  readonly upsertUserProfile = this.users.upsertUserProfile;
  readonly upsertPushToken = this.users.upsertPushToken;
  readonly deletePushToken = this.users.deletePushToken;
  readonly upsertAppNotificationState = this.users.upsertAppNotificationState;
  readonly createAdminAuditLog = this.users.createAdminAuditLog; // no page calls this
  readonly syncPlayerGender = this.users.syncPlayerGender;

  private readonly leagues = leagueWrites(this.store);
  readonly upsertLeague = this.leagues.upsertLeague; // no page calls this
  readonly createLeague = leagueFunctions.createLeague;
  readonly importPlayers = leagueFunctions.importPlayers;
  readonly changeLeague = this.leagues.changeLeague;
  readonly deleteLeagueCascade = leagueFunctions.deleteLeagueCascade;
  readonly resetSeasonCompetitionData = leagueFunctions.resetSeasonCompetitionData;

  private readonly leagueMembers = leagueMemberWrites(this.store);
  readonly upsertLeagueMember = this.leagueMembers.upsertLeagueMember;

  private readonly competition = competitionWrites(this.store);
  readonly upsertSeason = this.competition.upsertSeason;
  readonly upsertDivision = this.competition.upsertDivision;
  readonly upsertRound = this.competition.upsertRound; // no page calls this
  readonly upsertPenalty = this.competition.upsertPenalty; // no page calls this
  readonly deletePenalty = this.competition.deletePenalty; // no page calls this
  readonly upsertSeasonTransitionSummary = this.competition.upsertSeasonTransitionSummary; // no page calls this
  readonly upsertPlayerAvailability = this.competition.upsertPlayerAvailability;
  readonly startSeason = calendarWrites(this.store).startSeason;

  readonly saveLeagueStructure = leagueStructureWrites(this.store).saveLeagueStructure;
  readonly storeSeasonTransition = seasonTransitionWrites(this.store).storeSeasonTransition;

  private readonly divisionMembers = divisionMemberWrites(this.store);
  readonly syncDivisionMemberProfileForUser = this.divisionMembers.syncDivisionMemberProfileForUser;
  private readonly places = placeWrites(this.changeRecords);
  readonly upsertDivisionMember = this.places.upsertDivisionMember; // no page calls this
  readonly deleteDivisionMember = this.places.deleteDivisionMember;

  private readonly matches = matchWrites(this.store);
  readonly upsertMatch = this.matches.upsertMatch; // no page calls this
  private readonly matchChanges = matchChangeWrites(this.store);
  readonly changeMatch = this.matchChanges.changeMatch;
  readonly tellOnce = this.matchChanges.tellOnce;

  private readonly channels = chatChannelWrites(this.store);
  readonly createChatChannel = this.channels.createChatChannel; // no page calls this
  readonly createMissingChatChannel = this.channels.createMissingChatChannel;
  readonly upsertChatChannel = this.channels.upsertChatChannel;
  readonly changeChatChannel = this.channels.changeChatChannel;
  readonly deleteChatChannelDocument = this.channels.deleteChatChannelDocument;

  private readonly messages = chatMessageWrites(this.store);
  readonly createChatMessageV2 = this.messages.createChatMessageV2;
  readonly markChatChannelReadV2 = this.messages.markChatChannelReadV2;
  readonly updateChatMessageReactionV2 = this.messages.updateChatMessageReactionV2;
  readonly moderateDeleteChatMessage = this.messages.moderateDeleteChatMessage;
  readonly deleteOwnChatMessage = this.messages.deleteOwnChatMessage;

  private readonly reports = chatReportWrites(this.store);
  readonly upsertChatMessageReport = this.reports.upsertChatMessageReport;
  readonly updateChatMessageReportStatus = this.reports.updateChatMessageReportStatus;
  readonly upsertChatModerationLog = this.reports.upsertChatModerationLog;

  readonly buildLeagueStructureSettingsPayload = buildLeagueStructureSettingsPayload;
  readonly buildChatChannelCreatePayload = chatPayloads.buildChatChannelCreatePayload;
  readonly buildChatChannelMetadataPayload = chatPayloads.buildChatChannelMetadataPayload;
  readonly buildChatChannelCounterAndSummaryPayload = chatPayloads.buildChatChannelCounterAndSummaryPayload;
  readonly buildChatChannelSummaryPayload = chatPayloads.buildChatChannelSummaryPayload;
  readonly buildChatMessageV2CreatePayload = chatPayloads.buildChatMessageV2CreatePayload;
  readonly buildChatAttachmentPayload = chatPayloads.buildChatAttachmentPayload;
  readonly buildChatReplyPayload = chatPayloads.buildChatReplyPayload;
  readonly buildChatReadStatePayload = chatPayloads.buildChatReadStatePayload;
  readonly buildChatMessageReactionPayload = chatPayloads.buildChatMessageReactionPayload;
  readonly normalizeChannelLeagueIds = chatPayloads.normalizeChannelLeagueIds;
  readonly normalizeReactionMap = chatPayloads.normalizeReactionMap;
  readonly isChatNotificationEvent = chatPayloads.isChatNotificationEvent;
  readonly getChatMessagePreview = chatPayloads.getChatMessagePreview;
  readonly toNonNegativeInteger = chatPayloads.toNonNegativeInteger;
  readonly createCounterEpoch = chatPayloads.createCounterEpoch;
}
