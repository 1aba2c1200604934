export const collectionNames = {
  users: 'users',
  appSettings: 'appSettings',
  clubAccounts: 'clubAccounts',
  clubPeople: 'clubPeople',
  platformAdmins: 'platformAdmins',
  userClubAccess: 'userClubAccess',
  leagues: 'leagues',
  leagueMembers: 'leagueMembers',
  leagueMemberAccess: 'leagueMemberAccess',
  seasons: 'seasons',
  divisions: 'divisions',
  divisionMembers: 'divisionMembers',
  rounds: 'rounds',
  matches: 'matches',
  penalties: 'penalties',
  chats: 'chats',
  chatChannelMemberships: 'chatChannelMemberships',
  messages: 'messages',
  chatReadStates: 'chatReadStates',
  chatModerationLogs: 'chatModerationLogs',
  chatMessageReports: 'chatMessageReports',
  playerAvailabilities: 'playerAvailabilities',
  seasonTransitions: 'seasonTransitions',
  adminAuditLogs: 'adminAuditLogs',
  playerInvites: 'playerInvites',
  clubPlayers: 'clubPlayers',
  clubPlayerLeagueMemberships: 'clubPlayerLeagueMemberships',
  clubPlayerEmailIndex: 'clubPlayerEmailIndex',
  clubInvites: 'clubInvites',
  clubInviteCodes: 'clubInviteCodes',
  clubJoinRequests: 'clubJoinRequests',
  appNotificationStates: 'appNotificationStates',
  userNotifications: 'userNotifications',
  notificationItems: 'items',
  chatChannelPreferences: 'chatChannelPreferences',
  friendlyMatches: 'friendlyMatches',
  trainingCoaches: 'trainingCoaches',
  trainingGroups: 'trainingGroups',
  trainingJoinRequests: 'trainingJoinRequests',
  trainingEnrollments: 'trainingEnrollments',
  mails: 'mails',
} as const;

const itself = (id: string): string => id;

/** The id of a document that links two other documents. */
export const pairId = (first: string, second: string): string => `${first}__${second}`;

/** Splits an id from `pairId` at the last "__", because the first part can be a channel id, which contains "__". */
export function splitPairId(id: string): [first: string, second: string] {
  const end = id.lastIndexOf('__');
  return end < 0 ? [id, ''] : [id.slice(0, end), id.slice(end + 2)];
}

/** Functions that build document ids. They don't trim, and only `appNotificationState` replaces characters. */
export const documentIds = {
  user: itself,
  globalAdminSettings: () => 'adminDashboard',
  clubAccount: itself,
  platformAdmin: itself,
  userClubAccessClub: itself,
  league: itself,
  leagueMember: itself,
  leagueMemberAccessMember: itself,
  season: itself,
  division: itself,
  divisionMember: itself,
  playerInvite: itself,
  clubPlayer: itself,
  clubPlayerLeagueMembership: (clubPlayerId: string, leagueId: string) => pairId(clubPlayerId, leagueId),
  clubPlayerEmailIndex: itself,
  clubInvite: itself,
  clubInviteCode: itself,
  round: itself,
  match: itself,
  penalty: (divisionId: string, playerId: string) => pairId(divisionId, playerId),
  chat: itself,
  chatChannelMembership: (channelId: string, userId: string) => pairId(channelId, userId),
  message: itself,
  chatReadState: (channelId: string, userId: string) => pairId(channelId, userId),
  chatMessageReport: (messageId: string, reportedByUserId: string) => pairId(messageId, reportedByUserId),
  playerAvailability: (seasonId: string, userId: string) => pairId(seasonId, userId),
  seasonTransitionSummary: itself,
  appNotificationState: (userId: string, notificationId: string) =>
    pairId(userId, notificationId.replace(/[^A-Za-z0-9_-]/g, '_')),
  chatChannelPreference: itself,
  chatModerationLog: itself,
  trainingCoach: itself,
  trainingGroup: itself,
  trainingJoinRequest: pairId,
  trainingEnrollment: pairId,
} as const;

/** Default for the stored `id` field of a membership. Unlike the document id, it is trimmed. */
export const buildClubPlayerLeagueMembershipId = (clubPlayerId: string, leagueId: string): string =>
  pairId(clubPlayerId.trim(), leagueId.trim());

export const userPath = (userId: string): string => `${collectionNames.users}/${documentIds.user(userId)}`;
