import { mapChatChannelMembership } from './chat/chat-channel-membership.record';
import { mapChatChannelPreference } from './chat/chat-channel-preference.record';
import { mapChatChannel } from './chat/chat-channel.record';
import { mapChatMessageReport } from './chat/chat-message-report.record';
import { mapChatMessage } from './chat/chat-message.record';
import { mapChatModerationLog } from './chat/chat-moderation-log.record';
import { mapChatReadState } from './chat/chat-read-state.record';
import { mapDivisionMember } from './competition/division-member.record';
import { mapDivision } from './competition/division.record';
import { mapLeagueMember } from './competition/league-member.record';
import { mapPenalty } from './competition/penalty.record';
import { mapPlayerAvailability } from './competition/player-availability.record';
import { mapRound } from './competition/round.record';
import { mapSeasonTransitionSummary } from './competition/season-transition.record';
import { mapSeason } from './competition/season.record';
import type { StoredFields } from './document';
import { mapLeague } from './leagues/league.record';
import { mapFriendlyMatch } from './matches/friendly-match.record';
import { mapMatch } from './matches/match.record';
import { mapClubYouTubeChannel } from './media/club-youtube-channel.record';
import { mapClubYouTubeVideo } from './media/club-youtube-video.record';
import { mapAdminAuditLog } from './clubs/admin-audit-log.record';
import { mapAppNotificationState } from './people/app-notification-state.record';
import { mapClubAccount, mapClubAccountMember, mapUserClubAccess } from './clubs/club-account.record';
import { mapClubInvite } from './clubs/club-invite.record';
import { mapClubPlayer, mapClubPlayerLeagueMembership } from './people/club-player.record';
import { mapPlayerInvite } from './clubs/player-invite.record';
import { mapUserProfile } from './people/user-profile.record';
import { mapTrainingCoach } from './training/training-coach.record';
import { mapTrainingGroup } from './training/training-group.record';

const mappers = {
  mapAdminAuditLog,
  mapAppNotificationState,
  // An unknown access mode admits fewer people than a missing one.
  mapChatChannel: (id: string, stored: StoredFields) => ({ ...mapChatChannel(id, stored), accessMode: undefined }),
  mapChatChannelMembership,
  mapChatChannelPreference,
  mapChatMessage,
  mapChatMessageReport,
  mapChatModerationLog,
  mapChatReadState,
  mapClubAccount,
  mapClubAccountMember: (id: string, stored: StoredFields) => mapClubAccountMember('clube', id, stored),
  mapClubInvite,
  mapClubPlayer,
  mapClubPlayerLeagueMembership,
  mapClubYouTubeChannel,
  mapClubYouTubeVideo,
  mapDivision,
  mapDivisionMember,
  mapFriendlyMatch,
  mapLeague,
  mapLeagueMember,
  mapMatch,
  mapPenalty,
  mapPlayerAvailability: (id: string, stored: StoredFields) =>
    mapPlayerAvailability(id, stored, { leagueId: 'liga', seasonId: 'liga-season-1', userId: 'ana' }),
  mapPlayerInvite,
  mapRound,
  mapSeason,
  mapSeasonTransitionSummary: (_: string, stored: StoredFields) => mapSeasonTransitionSummary(stored),
  mapTrainingCoach,
  mapTrainingGroup,
  mapUserClubAccess: (id: string, stored: StoredFields) => mapUserClubAccess(id, 'ana', stored),
  mapUserProfile,
};

/** A document with the same value in every field. */
const filledWith = (value: unknown): StoredFields => new Proxy({}, { get: () => value });

const brokenTime = {
  toDate: () => {
    throw new Error('Not a time.');
  },
};
const nested = { id: 7, status: ['active'], colors: null, userId: {} };

describe('every record', () => {
  beforeEach(() => vi.useFakeTimers({ now: new Date('2026-03-02T08:30:00Z'), toFake: ['Date'] }));
  afterEach(() => vi.useRealTimers());

  it.each(Object.entries(mappers))('%s accepts any stored value, and uses defaults for unusable ones', (_, map) => {
    for (const junk of ['', 'x', 0, -1.5, NaN, Infinity, true, [], [null, 'x', 3, nested], {}, nested, brokenTime]) {
      expect(() => map('an-id', filledWith(junk))).not.toThrow();
    }
    expect(map('an-id', filledWith(null))).toEqual(map('an-id', {}));
    expect(map('an-id', filledWith(Symbol('junk')))).toEqual(map('an-id', {}));
  });
});
