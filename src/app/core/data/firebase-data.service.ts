import { inject, InjectionToken } from '@angular/core';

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

function firebaseWrites() {
  const store = inject(DocumentStore);
  const { changeRecords } = recordChangeWrites(store);
  return {
    changeRecords,
    ...inviteWrites(store),
    ...clubPlayerWrites(store),
    ...clubAccountWrites(store),
    ...userWrites(store),
    ...leagueWrites(store),
    ...leagueFunctions,
    ...leagueMemberWrites(store),
    ...competitionWrites(store),
    ...calendarWrites(store),
    ...leagueStructureWrites(store),
    ...seasonTransitionWrites(store),
    ...divisionMemberWrites(store),
    ...placeWrites(changeRecords),
    ...matchWrites(store),
    ...matchChangeWrites(store),
    ...chatChannelWrites(store),
    ...chatMessageWrites(store),
    ...chatReportWrites(store),
    buildLeagueStructureSettingsPayload,
    ...chatPayloads,
  };
}

/**
 * All writes of the app. An operation resolves when the server has stored the change, and rejects with the server's
 * error.
 *
 * `upsert…` stores the caller's copy of a record: use it for new records, or for those that only one user changes.
 * Records that several users change go through `changeRecords`, `changeMatch`, `changeLeague` and `changeChatChannel`.
 */
export const FirebaseDataService = new InjectionToken('FirebaseDataService', {
  providedIn: 'root',
  factory: firebaseWrites,
});
export type FirebaseDataService = ReturnType<typeof firebaseWrites>;
