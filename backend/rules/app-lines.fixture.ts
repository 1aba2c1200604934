import { mapChatChannel, type ChatChannel } from '../../src/app/core/data/chat/chat-channel.record';
import { chatChannelWrites } from '../../src/app/core/data/chat/chat-channel.writes';
import type { ChatMessage } from '../../src/app/core/data/chat/chat-message.record';
import { chatMessageWrites } from '../../src/app/core/data/chat/chat-message.writes';
import { chatReportWrites } from '../../src/app/core/data/chat/chat-report.writes';
import { clubAccountWrites } from '../../src/app/core/data/clubs/club-account.writes';
import { mapClubInvite, type ClubInvite } from '../../src/app/core/data/clubs/club-invite.record';
import { inviteWrites } from '../../src/app/core/data/clubs/invite.writes';
import { mapPlayerInvite } from '../../src/app/core/data/clubs/player-invite.record';
import { calendarWrites } from '../../src/app/core/data/competition/calendar.writes';
import { competitionWrites } from '../../src/app/core/data/competition/competition.writes';
import { mapDivisionMember, type DivisionMember } from '../../src/app/core/data/competition/division-member.record';
import { leagueMemberWrites } from '../../src/app/core/data/competition/league-member.writes';
import { leagueStructureWrites } from '../../src/app/core/data/competition/league-structure.writes';
import type { SeasonTransitionSummary } from '../../src/app/core/data/competition/season-transition.record';
import { seasonTransitionWrites } from '../../src/app/core/data/competition/season-transition.writes';
import { mapSeason } from '../../src/app/core/data/competition/season.record';
import { serverTime } from '../../src/app/core/data/document';
import type { DocumentStore } from '../../src/app/core/data/document-store';
import { mapLeague, type League } from '../../src/app/core/data/leagues/league.record';
import { leagueWrites } from '../../src/app/core/data/leagues/league.writes';
import { matchChangeWrites } from '../../src/app/core/data/matches/match-change.writes';
import { mapMatch, type Match } from '../../src/app/core/data/matches/match.record';
import { matchWrites } from '../../src/app/core/data/matches/match.writes';
import { mapClubPlayer, type ClubPlayer } from '../../src/app/core/data/people/club-player.record';
import { clubPlayerWrites } from '../../src/app/core/data/people/club-player.writes';
import { mapUserProfile } from '../../src/app/core/data/people/user-profile.record';
import { userWrites, type AdminAuditEntry } from '../../src/app/core/data/people/user.writes';
import { recordChangeWrites } from '../../src/app/core/data/record-changes';
import { storedFormOf } from '../../src/app/core/session/user-profile.rules';
import {
  withAssignedSubstitute,
  withScheduleChange,
  withScheduleChangeRequest,
  withSubstituteRequest,
  withoutScheduleRequest,
  withoutSubstitute,
  withoutSubstituteRequest,
} from '../../src/app/domain/matches/match-changes.rules';
import { matchSettingsOf } from '../../src/app/domain/matches/match-settings.rules';
import {
  withApproval,
  withFinalResult,
  withRejectedResult,
  withSubmittedResult,
} from '../../src/app/domain/matches/result-changes.rules';
import { messageInMatch } from '../../src/app/domain/match-workflow/messages/player-steps.rules';
import { asStep } from '../../src/app/domain/match-workflow/messages/step-identity.rules';
import type { Fields } from '../documents/values';
import { hostedProject } from '../testing/hosted-documents';
import { ids, type openRules, type Person } from './rules.fixture';

/** A write of the app. The rules must accept it as it is, and refuse it with invalid values. */
export interface Line {
  readonly does: string;
  readonly who: Person;
  readonly after?: () => void;
  readonly act: (store: DocumentStore) => Promise<unknown>;
  /** Repeats the write, which then updates the documents that it has created. */
  readonly again?: true;
  /** Invalid values that are accepted, such as 'id: "sofia"'. */
  readonly may?: RegExp;
  /** Fields that the rules must refuse if they are added to the write, by collection. */
  readonly never?: Readonly<Record<string, readonly Fields[]>>;
}

const { club, league, season, division, channel, card, waiting } = ids;
const now = new Date().toISOString();
const picture = (path: string) =>
  `https://firebasestorage.googleapis.com/v0/b/${hostedProject}.appspot.com/o/${encodeURIComponent(path)}?alt=media&token=t`;
const submission = { submittedByName: 'Ana Reis', submittedByUserId: 'ana', submittedAt: now };
const sets = [
  { teamA: 6, teamB: 3 },
  { teamA: 6, teamB: 4 },
];
const entered = { ...submission, score: sets };
const settings = matchSettingsOf(undefined);
const personOf = (uid: string): string => `${club}__player__${uid}`;
const absence = {
  replacedPlayerId: personOf('carla'),
  replacedPlayerName: 'Carla Pinto',
  replacedPlayerUserId: 'carla',
  partnerPlayerName: 'Ana Reis',
  partnerPlayerUserId: 'ana',
};
const another = { scheduledDate: '2030-01-01', scheduledStartTime: '19:00' };

/** A field of matches that players can't change. */
const elsewhere = { courtName: 'Central' };
const absent = {
  id: 'r',
  status: 'requested',
  requestedAt: now,
  scoringMode: 'replaced_player_zero_points',
  origin: 'player_request',
} as const;
const asked = {
  status: 'requested',
  requestedByName: 'Ana Reis',
  requestedByUserId: 'ana',
  requestedAt: now,
} as const;
const standIn = {
  ...absent,
  status: 'assigned',
  assignedAt: now,
  substitutePlayerId: personOf('eva'),
  substitutePlayerName: 'Eva Couto',
  substitutePlayerUserId: 'eva',
  substituteDivisionMemberId: `${season}-division-2-eva`,
} as const;

const trace = (fields: Partial<AdminAuditEntry>): AdminAuditEntry => ({
  leagueId: league,
  actorUserId: 'olga',
  actorName: 'Olga Dias',
  action: 'league_admin.promoted',
  entityType: 'user',
  entityId: 'ana',
  entityLabel: 'Ana Reis',
  targetUserId: 'ana',
  targetUserName: 'Ana Reis',
  before: null,
  after: { role: 'club_admin' },
  metadata: { playerId: card, clubId: club, scope: 'club' },
  createdAt: now,
  ...fields,
});

/** These fields are only for information, so the rules accept ids of other people. */
const informational = /^(id|(updated|archived)ByUserId|createdBy|attachment[.]uploadedByUserId): "/;
/** In these fields, the rules accept ids of other people from admins. */
const byAdmin = /(ByUserId|^placedBy[.]userId): "/;

export function appLines({ documents, prepare, removeWithoutTriggers }: ReturnType<typeof openRules>) {
  let messagesRead = 0;
  const fields = (path: string): Fields => documents().get(path)?.fields ?? {};
  const match = (id: string = waiting): Match => mapMatch(id, fields(`matches/${id}`));
  const placeOf = (uid: string): DivisionMember =>
    mapDivisionMember(`${division}-${uid}`, fields(`divisionMembers/${division}-${uid}`));
  const cardOf = (id: string = card): ClubPlayer => mapClubPlayer(id, fields(`clubPlayers/${id}`));
  const theLeague = (): League => mapLeague(league, fields(`leagues/${league}`));
  const theSeason = () => mapSeason(season, fields(`seasons/${season}`));
  const channelOf = (id: string): ChatChannel => mapChatChannel(id, fields(`chats/${id}`));
  const change =
    (work: (stored: Match) => Partial<Match>, id: string = waiting) =>
    (store: DocumentStore) =>
      matchChangeWrites(store).changeMatch(id, work);
  const enter = (approvedByUserIds: readonly string[]) => () =>
    prepare(`matches/${waiting}`, {
      status: 'submitted',
      score: sets,
      workflowMeta: { ...submission, approvedByUserIds },
    });

  const standsIn = () => {
    const { replacedPlayerId, replacedPlayerName, replacedPlayerUserId } = absence;
    prepare(`matches/${waiting}`, {
      substitutions: [{ ...standIn, replacedPlayerId, replacedPlayerName, replacedPlayerUserId }],
    });
  };

  const ofPeople: readonly Line[] = [
    {
      does: 'signs up',
      may: informational,
      who: 'nuno',
      after: () => removeWithoutTriggers('users/nuno'),
      act: (store) =>
        store.write(
          'users/nuno',
          storedFormOf(
            {
              ...mapUserProfile('nuno', { name: 'Nuno Lima', email: 'nuno@clube.test' }),
              emailVerificationRequired: true,
              emailVerifiedAt: now,
            },
            now,
          ),
        ),
    },
    {
      does: 'changes their profile',
      never: { users: [{ email: 'olga@clube.test' }, { name: 'x'.repeat(201) }] },
      who: 'ana',
      act: (store) =>
        userWrites(store).upsertUserProfile({
          id: 'ana',
          name: 'Ana Sol',
          nickname: 'sol',
          gender: 'unspecified',
          language: 'en-GB',
          avatarUrl: picture('profile-avatars/ana/a.png'),
          notificationSettings: { pushEnabled: false, chatEnabled: false, matchEnabled: false, adminEnabled: false },
        }),
    },
    {
      does: 'registers a device',
      again: true,
      who: 'ana',
      act: (store) => userWrites(store).upsertPushToken({ userId: 'ana', tokenId: 'a', token: 't', platform: 'ios' }),
    },
    {
      does: 'mutes a channel',
      again: true,
      who: 'ana',
      act: (store) =>
        store.commit([
          {
            kind: 'replace',
            path: `users/ana/chatChannelPreferences/${channel}`,
            fields: { userId: 'ana', channelId: channel, level: 'muted', updatedAt: serverTime },
          },
        ]),
    },
    {
      does: 'deletes a notification',
      never: { appNotificationStates: [{ userId: 'bruno' }] },
      again: true,
      who: 'ana',
      act: (store) =>
        userWrites(store).upsertAppNotificationState({
          userId: 'ana',
          leagueId: league,
          notificationId: 'result',
          status: 'deleted',
        }),
    },
    {
      does: 'reads a channel',
      again: true,
      who: 'ana',
      act: (store) =>
        chatMessageWrites(store).markChatChannelReadV2({
          leagueId: league,
          channelId: channel,
          userId: 'ana',
          counterEpoch: 'e',
          readCount: (messagesRead += 1),
          lastReadMessageId: 'm',
          lastReadMessageAt: now,
        }),
    },
    {
      does: 'enters their availability',
      again: true,
      who: 'ana',
      act: (store) =>
        competitionWrites(store).upsertPlayerAvailability({
          id: `${season}__ana`,
          leagueId: league,
          seasonId: season,
          userId: 'ana',
          slots: [1, 2].map((dayOfWeek) => ({
            id: `availability-${dayOfWeek}`,
            dayOfWeek,
            startTime: '08:00',
            endTime: '10:00',
            active: true,
          })),
        }),
    },
  ];

  const ofMatches: readonly Line[] = [
    {
      does: 'enters a result',
      never: {
        matches: [
          { status: 'final' },
          { workflowMeta: { approvedByUserIds: ['bruno', 'carla', 'duarte'] } },
          { workflowMeta: { submittedByName: 'Olga Dias' } },
          elsewhere,
        ],
      },
      who: 'ana',
      act: change((stored) => withSubmittedResult(stored, entered, now, settings)),
    },
    {
      does: 'enters a result, which closes a request for another date',
      never: {
        matches: [{ rescheduleMeta: { status: 'scheduled' } }, { rescheduleMeta: { resolvedByName: 'Olga Dias' } }],
      },
      who: 'ana',
      after: () => prepare(`matches/${waiting}`, { rescheduleMeta: asked }),
      act: change((stored) => withSubmittedResult(stored, entered, now, settings)),
    },
    {
      does: 'approves a result',
      never: { matches: [{ score: [] }, elsewhere] },
      who: 'bruno',
      after: enter([]),
      act: change((stored) => withApproval(stored, 'bruno')),
    },
    {
      does: 'gives the last approval of a result',
      never: {
        matches: [
          { status: 'conflict' },
          { workflowMeta: { finalizedByName: 'Olga Dias' } },
          { workflowMeta: { submittedByName: 'Olga Dias' } },
          elsewhere,
        ],
      },
      who: 'duarte',
      after: enter(['bruno', 'carla']),
      act: change((stored) =>
        withFinalResult(
          withApproval(stored, 'duarte'),
          stored.score,
          { validatedByName: 'Aprovação dos jogadores', validatedByUserId: 'automatic-player-approvals' },
          now,
        ),
      ),
    },
    {
      does: 'asks for another date',
      never: { matches: [{ rescheduleMeta: { requestedByName: 'Olga Dias' } }, elsewhere] },
      who: 'ana',
      act: change((stored) =>
        withScheduleChangeRequest(
          stored,
          { ...another, reason: 'Chuva', requestedByName: 'Ana Reis', requestedByUserId: 'ana' },
          now,
          settings,
        ),
      ),
    },
    {
      does: 'asks for a substitute',
      never: { matches: [elsewhere] },
      who: 'carla',
      act: change((stored) =>
        withSubstituteRequest(
          stored,
          {
            ...absence,
            requestedByName: 'Carla Pinto',
            requestedByUserId: 'carla',
            sourceChannelId: `${league}__match__${waiting}`,
          },
          now,
        ),
      ),
    },
    {
      does: 'chooses a substitute',
      who: 'ana',
      after: () => {
        const { replacedPlayerId, replacedPlayerName, replacedPlayerUserId } = absence;
        prepare(`matches/${waiting}`, {
          substitutions: [{ ...absent, replacedPlayerId, replacedPlayerName, replacedPlayerUserId }],
        });
      },
      act: change((stored) =>
        withAssignedSubstitute(
          stored,
          {
            ...absence,
            substitutePlayerId: personOf('eva'),
            substitutePlayerName: 'Eva Couto',
            substitutePlayerUserId: 'eva',
            substituteDivisionMemberId: `${season}-division-2-eva`,
            substituteDivisionId: `${season}-division-2`,
            substituteDivisionName: 'Divisão 2',
            assignedByName: 'Ana Reis',
            assignedByUserId: 'ana',
          },
          now,
        ),
      ),
    },
    {
      does: 'removes a substitute',
      who: 'ana',
      after: standsIn,
      act: change((stored) => ({ ...stored, ...withoutSubstitute(stored, stored.substitutions![0]!) })),
    },
    {
      does: 'withdraws a request for a substitute',
      who: 'carla',
      after: () => {
        const { replacedPlayerId, replacedPlayerName, replacedPlayerUserId } = absence;
        prepare(`matches/${waiting}`, {
          substitutions: [{ ...absent, replacedPlayerId, replacedPlayerName, replacedPlayerUserId }],
        });
      },
      act: change((stored) => ({ ...stored, ...withoutSubstituteRequest(stored, stored.substitutions![0]!) })),
    },
    {
      does: 'withdraws a request for another date',
      never: {
        matches: [{ rescheduleMeta: { status: 'scheduled' } }, { rescheduleMeta: { resolvedByName: 'Olga Dias' } }],
      },
      who: 'ana',
      after: () => prepare(`matches/${waiting}`, { rescheduleMeta: asked }),
      act: change((stored) => ({
        ...stored,
        ...withoutScheduleRequest(stored, asked, { name: 'Ana Reis', userId: 'ana' }, now),
      })),
    },
    {
      does: 'enters a result as a substitute',
      who: 'eva',
      after: standsIn,
      act: change((stored) =>
        withSubmittedResult(
          stored,
          { ...entered, submittedByName: 'Eva Couto', submittedByUserId: 'eva' },
          now,
          settings,
        ),
      ),
    },
    {
      does: 'approves a result as a substitute',
      who: 'eva',
      after: () => {
        standsIn();
        enter(['bruno'])();
      },
      act: change((stored) => withApproval(stored, 'eva')),
    },
    {
      does: 'asks for a replacement as a substitute',
      who: 'eva',
      after: standsIn,
      act: change((stored) =>
        withSubstituteRequest(
          stored,
          {
            ...absence,
            replacedPlayerId: personOf('eva'),
            replacedPlayerName: 'Eva Couto',
            replacedPlayerUserId: 'eva',
            requestedByName: 'Eva Couto',
            requestedByUserId: 'eva',
          },
          now,
        ),
      ),
    },
    {
      does: 'validates a result',
      may: byAdmin,
      who: 'rita',
      after: enter(['bruno']),
      act: change((stored) =>
        withFinalResult(stored, stored.score, { validatedByName: 'Rita Melo', validatedByUserId: 'rita' }, now),
      ),
    },
    {
      does: 'rejects a result',
      may: byAdmin,
      who: 'rita',
      after: enter(['bruno']),
      act: change((stored) => withRejectedResult(stored, 'Errado', { name: 'Rita Melo', userId: 'rita' }, now)),
    },
    {
      does: 'sets another date',
      may: byAdmin,
      who: 'rita',
      act: change((stored) => {
        const decided = { ...another, resolvedByName: 'Rita Melo', resolvedByUserId: 'rita' };
        return withScheduleChange(stored, decided, now, settings);
      }),
    },
    {
      does: 'creates a match',
      may: byAdmin,
      who: 'rita',
      act: (store) =>
        matchWrites(store).upsertMatch({
          ...match(),
          id: `${division}-round-9-match-1`,
          roundId: `${division}-round-9`,
          teamA: {
            player1Name: 'Ana Reis',
            player2Name: 'Bruno Sá',
            player1Id: personOf('ana'),
            player2Id: personOf('bruno'),
          },
          entryCode: '4711',
        }),
    },
  ];

  const ofClubs: readonly Line[] = [
    {
      does: 'renames the club',
      who: 'olga',
      act: (store) =>
        clubAccountWrites(store).updateClubIdentity({
          clubId: club,
          name: 'Clube do Mar',
          logoUrl: picture(`league-branding/${league}/logo/a.png`),
          logoStoragePath: `league-branding/${league}/logo/a.png`,
          leagues: [{ id: league }],
        }),
    },
    {
      does: 'appoints an admin',
      again: true,
      who: 'olga',
      act: (store) =>
        clubAccountWrites(store).upsertClubAccountMember(
          {
            clubId: club,
            userId: 'ana',
            role: 'club_admin',
            status: 'active',
            invitedEmail: 'ana@clube.test',
            invitedAt: now,
            joinedAt: now,
          },
          card,
          trace({}),
        ),
    },
    {
      does: 'changes the permissions of admins',
      may: informational,
      again: true,
      who: 'olga',
      act: (store) =>
        clubAccountWrites(store).updateClubAdminDashboardSettings(
          club,
          {
            sections: { players: false },
            actions: { editPlayers: false },
            updatedAt: new Date().toISOString(),
            updatedByUserId: 'olga',
          },
          trace({
            action: 'admin_permissions.updated',
            before: { sections: { players: true }, actions: { editPlayers: true } },
            after: { sections: { players: false }, actions: { editPlayers: false } },
          }),
        ),
    },
    {
      does: 'adds a player',
      who: 'rita',
      act: (store) =>
        clubPlayerWrites(store).upsertClubPlayer({
          ...cardOf(),
          id: `${club}__player__novo`,
          displayName: 'Novo Jogador',
          nickname: 'novo',
          email: 'novo@clube.test',
          normalizedEmail: 'novo@clube.test',
          emailHash: '0123456789abcdef',
          userId: undefined,
          accountStatus: 'local',
          legacyUserIds: ['local-player-novo'],
        }),
    },
    {
      does: 'changes a player',
      who: 'rita',
      act: (store) =>
        clubPlayerWrites(store).upsertClubPlayer({
          ...cardOf(),
          displayName: 'Ana Sol',
          nickname: 'sol',
          gender: 'male',
        }),
    },
    {
      does: 'adds a player to a league',
      may: byAdmin,
      again: true,
      who: 'rita',
      after: () => {
        removeWithoutTriggers(`clubPlayerLeagueMemberships/${card}__${league}`);
        removeWithoutTriggers(`leagueMembers/${league}__ana`);
        removeWithoutTriggers(`leagueMemberAccess/${league}/members/ana`);
        removeWithoutTriggers(`divisionMembers/${division}-ana`);
      },
      act: (store) =>
        clubPlayerWrites(store).saveClubPlayerLeagueMembership({
          membership: {
            clubId: club,
            clubPlayerId: card,
            leagueId: league,
            userId: 'ana',
            status: 'active',
            placement: 'division',
            seasonId: season,
            divisionId: division,
            joinedAt: now,
          },
          clubPlayer: cardOf(),
          place: {
            ...placeOf('ana'),
            id: `${division}-ana`,
            divisionId: division,
            clubPlayerId: card,
            playerId: card,
            userId: 'ana',
            displayName: 'Ana Reis',
            nickname: 'ana',
            email: 'ana@clube.test',
            normalizedEmail: 'ana@clube.test',
            accountStatus: 'active',
            placedBy: { userId: 'rita', name: 'Rita Melo', at: now },
          },
        }),
    },
    {
      does: 'disables a player',
      who: 'olga',
      act: (store) =>
        clubPlayerWrites(store).setClubPlayerAccountEnabled({
          clubPlayer: cardOf(),
          memberships: [],
          enabled: false,
        }),
    },
    {
      does: 'removes a player from the season',
      may: byAdmin,
      who: 'rita',
      act: (store) =>
        recordChangeWrites(store).changeRecords(async (records) => {
          const place = (await records.place(`${division}-ana`))!;
          records.changePlace(place, {
            displayName: 'Ana Sol',
            leagueStatus: 'substitute',
            divisionId: `${season}-player-pool`,
            seasonRosterExit: {
              status: 'withdrawn',
              destination: 'substitute',
              effectiveAt: now,
              reason: 'Lesão',
              performedByUserId: 'rita',
              performedByName: 'Rita Melo',
              preserveHistoricalPoints: true,
              annulHistoricalPoints: false,
              placeholderMemberId: `${division}-sub`,
            },
          });
          records.addPlace({
            ...place,
            id: `${division}-sub`,
            userId: 'season-sub-1',
            displayName: 'Sub',
            clubPlayerId: undefined,
            playerId: undefined,
            seasonPlaceholder: { kind: 'sub', replacedMemberId: place.id, replacedUserId: 'ana', createdAt: now },
          });
        }),
    },
    {
      does: 'invites a person',
      may: byAdmin,
      again: true,
      who: 'rita',
      act: (store) =>
        recordChangeWrites(store).changeRecords(async (records) => {
          const invite: ClubInvite = {
            ...mapClubInvite(`${club}-0123456789abcdef`, {}),
            clubId: club,
            clubName: 'Clube Marlume',
            playerId: card,
            email: 'ana@clube.test',
            normalizedEmail: 'ana@clube.test',
            emailHash: '0123456789abcdef',
            shortCode: 'TVO-4K7Q2',
            token: 'token',
            invitationLink: 'https://tovalo.test/convite?token=token',
            invitedByUserId: 'rita',
            invitedByName: 'Rita Melo',
            createdAt: now,
            expiresAt: now,
            migratedFromInviteIds: [`${club}-00000000000000ff`],
            source: 'admin',
          };
          records.putInvite(invite, undefined);
          records.addAuditEntry(
            trace({
              action: 'club_invite.created',
              actorUserId: 'rita',
              actorName: 'Rita Melo',
              after: { status: 'pending', email: invite.email, expiresAt: now },
              metadata: { clubId: club, playerId: card, leagueCount: 1, divisionCount: 1 },
            }),
          );
        }),
    },
    {
      does: 'accepts an invite',
      never: {
        clubInvites: [{ playerId: card }, { acceptedByUserId: 'sofia' }],
        // People who accept an invite can only enter their own account, email address and name.
        clubPlayers: [{ userId: 'sofia' }, { email: 'olga@clube.test' }, { displayName: 'Olga Dias' }],
        divisionMembers: [{ userId: 'sofia' }, { clubPlayerId: card }, { displayName: 'Olga Dias' }],
      },
      who: 'nuno',
      after: () => {
        const offered = `${club}__player__nuno`;
        prepare(`clubPlayers/${offered}`, { clubId: club, accountStatus: 'invited', activeLeagueIds: [league] });
        prepare(`divisionMembers/${division}-nuno`, {
          divisionId: division,
          clubPlayerId: offered,
          userId: 'local-player-nuno',
          accountStatus: 'invited',
        });
        prepare('clubInvites/i', { clubId: club, playerId: offered, email: 'nuno@clube.test', status: 'pending' });
      },
      act: (store) =>
        inviteWrites(store).acceptClubInvite({
          invite: mapClubInvite('i', fields('clubInvites/i')),
          clubPlayer: cardOf(`${club}__player__nuno`),
          userId: 'nuno',
          email: 'nuno@clube.test',
        }),
    },
    {
      does: 'accepts an invite of the older kind',
      never: { divisionMembers: [{ displayName: 'Olga Dias' }] },
      who: 'nuno',
      after: () => {
        prepare(`divisionMembers/${division}-nuno`, { divisionId: division, accountStatus: 'invited' });
        prepare('playerInvites/p', {
          leagueId: league,
          divisionMemberId: `${division}-nuno`,
          email: 'nuno@clube.test',
          status: 'pending',
        });
      },
      act: (store) =>
        inviteWrites(store).acceptPlayerInvite({
          invite: mapPlayerInvite('p', fields('playerInvites/p')),
          userId: 'nuno',
          email: 'nuno@clube.test',
        }),
    },
  ];

  const summary: SeasonTransitionSummary = {
    fromSeasonId: season,
    toSeasonId: `${league}-season-2`,
    divisions: [
      {
        divisionNumber: 1,
        promoted: [],
        stayed: [
          { playerId: 'ana', playerName: 'Ana Reis', movement: 'stayed', fromDivisionNumber: 1, toDivisionNumber: 1 },
        ],
        relegated: [],
      },
    ],
    totals: { promoted: 0, stayed: 1, relegated: 0 },
  };
  const opened = { ...theSeasonOf(2), name: 'Época 2', startDate: '2030-01-01', createdAt: now };
  const divisionOf = (order: number) => ({
    id: `${league}-season-2-division-${order}`,
    seasonId: `${league}-season-2`,
    name: `Divisão ${order}`,
    order,
    maxPlayers: 8,
    preferredDaysOfWeek: [2, 4],
  });
  const full = (found: League): League => ({
    ...found,
    clubLogoUrl: picture(`league-branding/${league}/logo/a.png`),
    clubLogoStoragePath: `league-branding/${league}/logo/a.png`,
    logoUrl: picture(`league-branding/${league}/logo/a.png`),
    logoStoragePath: `league-branding/${league}/logo/a.png`,
    bannerUrl: picture(`league-branding/${league}/banner/a.png`),
    bannerStoragePath: `league-branding/${league}/banner/a.png`,
    setupRunId: 'run',
    chatSettings: { ...found.chatSettings, customEmojis: ['🎾', '🏆'] },
    structureSettings: {
      ...found.structureSettings,
      setsPerMatch: 5,
      presencePoints: 0.5,
      scheduling: { ...found.structureSettings.scheduling, startDate: '2030-01-01', preferredDaysOfWeek: [1, 3] },
      courts: [{ id: 'a', name: 'Central', active: true, order: 1 }],
      adjustmentRules: [
        { id: 'a', name: 'Falta', description: 'Sem aviso', trigger: 'no_show', pointsDelta: -1.5, enabled: true },
      ],
    },
  });

  const ofLeagues: readonly Line[] = [
    {
      does: 'creates a league',
      may: informational,
      who: 'olga',
      act: (store) =>
        leagueWrites(store).upsertLeague(
          full({ ...theLeague(), id: `${club}--nova`, slug: 'nova', createdBy: 'olga' }),
        ),
    },
    {
      does: 'opens a season with new rules',
      again: true,
      who: 'olga',
      act: (store) =>
        leagueStructureWrites(store).saveLeagueStructure(
          league,
          (stored) => ({
            ...full(stored),
            nextSeasonStructureSettings: full(stored).structureSettings,
            nextSeasonDivisionSchedulingPreferences: [{ divisionOrder: 1, preferredDaysOfWeek: [1, 2] }],
            nextSeasonStructureSettingsUpdatedAt: now,
            setupUpdatedAt: now,
          }),
          { season: opened, divisions: [divisionOf(1)] },
        ),
    },
    {
      does: 'changes the name, colours and chat settings of a league',
      who: 'olga',
      act: (store) =>
        leagueWrites(store).changeLeague(league, {
          name: 'Liga do Mar',
          slug: 'liga-do-mar',
          colors: { primary: '#111111', secondary: '#222222', accent: '#333333' },
          chatSettings: {
            attachmentsEnabled: false,
            imageMaxSizeMb: 1,
            documentMaxSizeMb: 2,
            allowedImageMimeTypes: ['image/png'],
            allowedDocumentMimeTypes: ['text/plain'],
            customEmojis: ['🎾', '🏆'],
          },
          defaultLanguage: 'en-GB',
          active: false,
          setupStatus: 'archived',
        }),
    },
    {
      does: 'starts the calendar',
      may: byAdmin,
      who: 'rita',
      act: (store) =>
        calendarWrites(store).startSeason({
          leagueId: league,
          setupStatus: 'active',
          setupUpdatedAt: now,
          settings: {
            ...theLeague().structureSettings,
            scheduling: full(theLeague()).structureSettings.scheduling,
          },
          season: {
            ...theSeason(),
            rosterLockedAt: now,
            rosterLockedByUserId: 'rita',
            rosterLockedByName: 'Rita Melo',
          },
          players: documents()
            .list('divisionMembers')
            .filter(({ fields: { divisionId } }) => divisionId === division)
            .map(({ id, fields: stored }) => mapDivisionMember(id, stored)),
          rounds: [
            {
              id: `${division}-round-9`,
              seasonId: season,
              divisionId: division,
              number: 9,
              name: 'Jornada 9',
              scheduledDate: '2030-01-01',
            },
          ],
          matches: [{ ...match(), id: `${division}-round-9-match-1`, roundId: `${division}-round-9` }],
        }),
    },
    {
      does: 'closes a season',
      who: 'olga',
      act: (store) =>
        seasonTransitionWrites(store).storeSeasonTransition({
          league: { before: theLeague(), after: full({ ...theLeague(), setupUpdatedAt: now }) },
          closed: { ...theSeason(), status: 'closed', endDate: '2029-12-31' },
          opened,
          divisions: [divisionOf(1)],
          members: [
            {
              ...placeOf('ana'),
              id: `division-member-${league}-season-2-division-1-ana`,
              divisionId: `${league}-season-2-division-1`,
            },
          ],
          played: [],
          waiting: [],
          matches: [],
          summary,
        }),
    },
    {
      does: 'stores a round',
      again: true,
      who: 'rita',
      act: (store) =>
        competitionWrites(store).upsertRound({
          id: `${division}-round-9`,
          seasonId: season,
          divisionId: division,
          number: 9,
          name: 'Jornada 9',
          scheduledDate: '2030-01-01',
        }),
    },
    {
      does: 'stores the promotions of a season',
      again: true,
      who: 'olga',
      act: (store) => competitionWrites(store).upsertSeasonTransitionSummary(league, summary),
    },
    {
      does: 'stores penalties',
      again: true,
      who: 'rita',
      act: (store) =>
        competitionWrites(store).upsertPenalty({
          id: `${division}__ana`,
          divisionId: division,
          playerId: 'ana',
          adjustments: [1, 2].map((number) => ({
            id: `p${number}`,
            ruleId: 'a',
            ruleName: 'Falta',
            description: 'Sem aviso',
            trigger: 'no_show' as const,
            pointsDelta: -1.5,
            appliedAt: now,
          })),
          value: -3,
        }),
    },
    {
      does: 'appoints a league admin',
      who: 'olga',
      act: (store) =>
        leagueMemberWrites(store).upsertLeagueMember({
          id: `${league}__ana`,
          leagueId: league,
          userId: 'ana',
          role: 'league_admin',
          status: 'active',
          invitedAt: now,
          joinedAt: now,
          globalAdminManaged: true,
          globalAdminPreviousRole: 'player',
          globalAdminPreviousStatus: 'active',
        }),
    },
  ];

  const matchChannel = `${league}__match__${waiting}`;
  const asking = `${matchChannel}__substitute-requested__${waiting}__substitution__${personOf('ana')}__${now}`;
  const aMatchChannel: ChatChannel = {
    id: matchChannel,
    leagueId: league,
    clubAccountId: club,
    type: 'match',
    status: 'active',
    accessMode: 'players',
    writeMode: 'members',
    title: 'Ana Reis / Carla Pinto vs Bruno Sá / Duarte Luz',
    subtitle: 'Chat do jogo',
    divisionId: division,
    matchId: waiting,
    participantUserIds: ['ana', 'bruno', 'carla', 'duarte'],
    participantNames: ['Ana Reis', 'Bruno Sá', 'Carla Pinto', 'Duarte Luz'],
    sharedLeagueIds: [league],
    adminVisible: true,
    clubWideAccess: false,
    createdAt: now,
    updatedAt: now,
  };
  const open = () => {
    const counted = { chatSchemaVersion: 2, counterEpoch: 'a', messageCount: 1, messageCountUpdatedAt: now };
    const { allowedUserIds = [], allowedPlayerIds = [], allowedPlayerNames = [] } = aMatchChannel;
    const { allowedDivisionIds = [], ...channel } = aMatchChannel;
    prepare(`chats/${matchChannel}`, {
      ...channel,
      allowedUserIds,
      allowedPlayerIds,
      allowedPlayerNames,
      allowedDivisionIds,
      ...counted,
    } as Fields);
  };
  const aMessage = (uid: string, of: ChatChannel): ChatMessage => ({
    id: `${league}-division-m`,
    leagueId: league,
    channel: of.type,
    channelId: of.id,
    divisionId: of.divisionId,
    matchId: of.matchId,
    senderName: mapUserProfile(uid, fields(`users/${uid}`)).name,
    senderUserId: uid,
    text: 'Olá\na todos',
    sentAt: 'Hoje · 10:00',
    createdAt: now,
    kind: 'user',
    read: true,
  });
  const told = (uid: string, of: ChatChannel): ChatMessage => ({
    ...aMessage(uid, of),
    senderName: 'Sistema',
    toldByName: aMessage(uid, of).senderName,
    kind: 'system',
  });
  const said = () =>
    prepare('messages/m', {
      ...(JSON.parse(JSON.stringify(aMessage('ana', channelOf(channel)))) as Fields),
      id: 'm',
      schemaVersion: 2,
      sequence: 1,
      reactionsByUser: { bruno: { userId: 'bruno', senderName: 'Bruno Sá', emoji: '👍', createdAt: now } },
    });
  const removal = { messageId: 'm', channelId: channel, deletedAt: now };
  const report = {
    id: 'm__bruno',
    leagueId: league,
    channelId: channel,
    messageId: 'm',
    messageTextPreview: 'Olá a todos',
    messageSenderName: 'Ana Reis',
    messageSenderUserId: 'ana',
    reportedByUserId: 'bruno',
    reportedByName: 'Bruno Sá',
    reason: 'reported_message',
    status: 'open',
    createdAt: now,
  } as const;

  const ofChats: readonly Line[] = [
    {
      does: 'creates the channel of a match',
      never: {
        chats: [
          { type: 'custom' },
          { clubWideAccess: true },
          { allowedDivisionIds: [division] },
          { sharedLeagueIds: [league, 'liga-noturna'] },
        ],
      },
      who: 'ana',
      act: (store) => chatChannelWrites(store).createMissingChatChannel(aMatchChannel),
    },
    {
      does: 'adds a substitute to the channel of a match',
      who: 'ana',
      after: open,
      act: (store) =>
        chatChannelWrites(store).changeChatChannel(matchChannel, ({ participantNames, participantUserIds }) => ({
          participantNames: [...(participantNames ?? []), 'Eva Couto'],
          participantUserIds: [...(participantUserIds ?? []), 'eva'],
          title: 'Ana Reis / Eva Couto',
          subtitle: 'Chat',
        })),
    },
    {
      does: 'creates a channel',
      never: { chats: [{ clubAccountId: 'clube-selvane' }, { avatarUrl: 'https://x.test/a.png' }] },
      who: 'olga',
      act: (store) =>
        chatChannelWrites(store).createChatChannel({
          ...aMatchChannel,
          id: `${league}__custom__x`,
          type: 'custom',
          accessMode: 'custom',
          matchId: undefined,
          avatarUrl: picture(`league-branding/${league}/chat-channel-avatars/x/a.png`),
          avatarStoragePath: `league-branding/${league}/chat-channel-avatars/x/a.png`,
          avatarTemplateKey: 'ball',
          sharedGroupId: `club:${club}`,
          allowedDivisionIds: [division],
          allowedUserIds: ['eva'],
          allowedPlayerIds: [personOf('gil')],
          allowedPlayerNames: ['Eva Couto', 'Gil Nunes'],
        }),
    },
    {
      does: 'changes a channel',
      who: 'rita',
      act: (store) =>
        chatChannelWrites(store).changeChatChannel(channel, () => ({
          title: 'Nova',
          subtitle: 'Canal',
          writeMode: 'admins',
          accessMode: 'custom',
          avatarUrl: picture(`league-branding/${league}/chat-channel-avatars/x/a.png`),
          avatarStoragePath: `league-branding/${league}/chat-channel-avatars/x/a.png`,
          avatarTemplateKey: 'ball',
          allowedDivisionIds: [division, `${season}-division-2`],
          allowedUserIds: ['eva'],
          allowedPlayerIds: [personOf('gil')],
          allowedPlayerNames: ['Eva Couto', 'Gil Nunes'],
          friendlyMatchesEnabled: true,
          matchPublicationsEnabled: false,
        })),
    },
    {
      does: 'archives a channel',
      may: informational,
      who: 'rita',
      act: (store) =>
        chatChannelWrites(store).changeChatChannel(channel, () => ({
          status: 'archived',
          archivedAt: now,
          archivedByUserId: 'rita',
        })),
    },
    {
      does: 'sends a message',
      never: {
        messages: [
          { leagueId: 'liga-x' },
          { attachment: { thumbnailUrl: 'https://x.test/a.png' } },
          { mentions: ['a', 'b', 'c', 'd', 'e'].map((userId) => ({ userId })) },
        ],
      },
      may: informational,
      who: 'bruno',
      after: said,
      act: (store) =>
        chatMessageWrites(store).createChatMessageV2(
          {
            ...aMessage('bruno', channelOf(channel)),
            text: 'Olá @Ana Reis',
            mentions: [{ userId: 'ana', displayName: 'Ana Reis', leagueId: league }],
            replyTo: { messageId: 'm', senderName: 'Ana Reis', text: 'Olá a todos' },
            attachment: {
              name: 'a.png',
              type: 'image',
              url: picture(`chat-attachments/${league}/${channel}/a.png`),
              thumbnailUrl: picture(`chat-attachments/${league}/${channel}/a.png.thumb`),
              storagePath: `chat-attachments/${league}/${channel}/a.png`,
              mimeType: 'image/png',
              sizeLabel: '1 kB',
              sizeBytes: 1000,
              uploadedByUserId: 'bruno',
              uploadedAt: now,
            },
          },
          channelOf(channel),
        ),
    },
    {
      does: 'mentions everyone',
      who: 'rita',
      act: (store) =>
        chatMessageWrites(store).createChatMessageV2(
          { ...aMessage('rita', channelOf(channel)), mentionAll: true },
          channelOf(channel),
        ),
    },
    {
      does: 'enters a result and announces it in the channel',
      who: 'ana',
      after: open,
      act: (store) =>
        matchChangeWrites(store).changeMatch(waiting, (stored) => withSubmittedResult(stored, entered, now, settings), {
          channelId: matchChannel,
          of: (changed) => ({
            channel: aMatchChannel,
            message: {
              ...told('ana', aMatchChannel),
              ...asStep.submitted(matchChannel, changed),
              ...messageInMatch({ happened: 'result_submitted', page: 'match' }, { match: changed, isNew: true }),
              kind: 'system',
              systemKind: 'match_result_submitted',
            },
          }),
        }),
    },
    {
      does: 'asks a division for a substitute',
      never: { messages: [{ toldByName: 'Olga Dias' }, { senderName: 'Olga Dias' }] },
      who: 'ana',
      after: () =>
        prepare(`messages/${asking}`, {
          ...{ kind: 'system', channelId: matchChannel, senderUserId: 'ana' },
          step: { happened: 'substitute_requested' },
        }),
      act: (store) =>
        chatMessageWrites(store).createChatMessageV2(
          {
            ...told('ana', channelOf(channel)),
            id: `${channel}__${asking}`,
            systemKind: 'substitute_request_broadcast',
            text: 'Ana Reis pediu substituto no jogo A vs B.',
          },
          channelOf(channel),
        ),
    },
    {
      does: 'reacts to a message',
      never: {
        messages: [
          { text: 'Adeus' },
          { reactionsByUser: { ana: { emoji: '👍'.repeat(17) } } },
          { reactionsByUser: { ana: { senderName: 'Olga Dias' } } },
          { reactionsByUser: { carla: { userId: 'carla', emoji: '👎' } } },
        ],
      },
      who: 'ana',
      after: said,
      act: (store) =>
        chatMessageWrites(store).updateChatMessageReactionV2({
          messageId: 'm',
          userId: 'ana',
          senderName: 'Ana Reis',
          emoji: '👍',
          createdAt: now,
          leagueId: league,
        }),
    },
    {
      does: 'removes their own message',
      never: { messages: [{ text: 'Idiotas' }, { deletedByName: 'Olga Dias' }, { senderName: 'Olga Dias' }] },
      who: 'ana',
      after: said,
      act: (store) =>
        chatMessageWrites(store).deleteOwnChatMessage({
          ...removal,
          replacementText: 'Mensagem removida',
          deletedByUserId: 'ana',
          deletedByName: 'Ana Reis',
        }),
    },
    {
      does: 'removes a message of another user',
      never: { chatModerationLogs: [{ deletedByName: 'Olga Dias' }, { leagueId: 'liga-selvane' }] },
      who: 'rita',
      after: said,
      act: async (store) => {
        await chatMessageWrites(store).moderateDeleteChatMessage({
          ...removal,
          replacementText: 'Mensagem removida pelo administrador.',
          deletedByUserId: 'rita',
          deletedByName: 'Rita Melo',
        });
        await chatReportWrites(store).upsertChatModerationLog({
          id: 'm__deleted',
          leagueId: league,
          channelId: channel,
          messageId: 'm',
          messageSenderName: 'Ana Reis',
          messageTextPreview: 'Olá a todos',
          deletedByUserId: 'rita',
          deletedByName: 'Rita Melo',
          deletedAt: now,
          reason: 'admin_delete',
          hadAttachment: true,
          attachmentName: 'a.png',
          attachmentStoragePath: `chat-attachments/${league}/${channel}/a.png`,
        });
      },
    },
    {
      does: 'reports a message',
      never: {
        chatMessageReports: [
          { reportedByName: 'Olga Dias' },
          { messageSenderUserId: 'carla' },
          { channelId: `${club}__global` },
        ],
      },
      who: 'bruno',
      after: said,
      act: (store) => chatReportWrites(store).upsertChatMessageReport(report),
    },
    {
      does: 'reviews a report',
      may: byAdmin,
      never: { chatMessageReports: [{ messageTextPreview: 'Idiotas' }] },
      who: 'rita',
      after: () => {
        said();
        prepare('chatMessageReports/m__bruno', report);
      },
      act: (store) =>
        chatReportWrites(store).updateChatMessageReportStatus(report, 'dismissed', {
          userId: 'rita',
          name: 'Rita Melo',
        }),
    },
  ];

  return [...ofPeople, ...ofMatches, ...ofClubs, ...ofLeagues, ...ofChats];
}

const theSeasonOf = (number: number) => ({
  id: `${league}-season-${number}`,
  leagueId: league,
  status: 'active' as const,
});
