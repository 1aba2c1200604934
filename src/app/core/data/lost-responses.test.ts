import { TestBed } from '@angular/core/testing';
import { signInWithEmailAndPassword } from 'firebase/auth';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { breakableLine, type Mishap } from '../../../testing/slow-lines';
import { requireAuth } from '../connection/accounts';
import { mapChatChannel } from './chat/chat-channel.record';
import { mapChatMessage } from './chat/chat-message.record';
import { mapChatMessageReport } from './chat/chat-message-report.record';
import { aDivisionMember } from './competition/division-member.fixture';
import { mapDivision } from './competition/division.record';
import { aRound } from './competition/round.fixture';
import { mapSeason } from './competition/season.record';
import type { StoredFields } from './document';
import { FirebaseDataService } from './firebase-data.service';
import { FirebaseReadService } from './firebase-read.service';
import { aLeague } from './leagues/league.fixture';
import { mapClubPlayer } from './people/club-player.record';
import { aClubPlayer } from './people/club-player.fixture';

openWorld();

/** Server functions handle repeated calls themselves, and the long operations of the dashboard have their own tests. */
type CoveredElsewhere =
  'deleteLeagueCascade' | 'resetSeasonCompetitionData' | 'syncPlayerGender' | 'startSeason' | 'storeSeasonTransition';
type WritesNothing = 'syncDivisionMemberProfileForUser';
type Write = Exclude<
  {
    [Name in keyof FirebaseDataService]: ReturnType<FirebaseDataService[Name]> extends Promise<unknown> ? Name : never;
  }[keyof FirebaseDataService],
  CoveredElsewhere | WritesNothing
>;

const clubId = 'clube-marlume';
const leagueId = 'liga-de-verao';
const seasonId = `${leagueId}-season-1`;
const divisionId = `${seasonId}-division-1`;
const matchId = `${divisionId}-round-2-match-1`;
const channelId = `${leagueId}__match__${matchId}`;
const now = '2026-01-05T10:00:00.000Z';

const stored = async <T>(path: string, map: (id: string, fields: StoredFields) => T): Promise<T> => {
  const { id, data } = await hook<{ id: string; data: StoredFields }>('GET', `documents/${path}`);
  return map(id, data);
};
const put = (path: string, fields: object) => hook('PUT', `documents/${path}`, fields);
const card = (uid: string) => stored(`clubPlayers/${clubId}__player__${uid}`, mapClubPlayer);
const cardId = (way: string) => `${clubId}__player__novo-${way}`;

const aChannel = (id = channelId) =>
  mapChatChannel(id, {
    leagueId,
    type: 'match',
    status: 'active',
    title: 'Ana Reis / Carla Pinto vs Bruno Sá / Duarte Luz',
    sharedLeagueIds: [leagueId],
    divisionId,
    matchId,
    participantUserIds: ['ana'],
    participantNames: ['Ana Reis'],
    createdAt: now,
  });
const globalId = `${clubId}__global`;
const inLeague = { leagueId, channelId: globalId };
const aMessage = (id: string, senderUserId: string, senderName: string) =>
  mapChatMessage(id, {
    ...inLeague,
    channel: 'global',
    senderUserId,
    senderName,
    text: 'Olá',
    sentAt: now,
    createdAt: now,
  });
async function said(id: string, by = 'ana', name = 'Ana Reis') {
  await put(`messages/${id}`, { ...aMessage(id, by, name), schemaVersion: 2, kind: 'user', sequence: 1 });
  return id;
}
const deletion = (messageId: string, deletedByUserId: string, deletedByName: string) => ({
  ...{ messageId, deletedByUserId, deletedByName, deletedAt: now },
  replacementText: 'Mensagem removida',
});
const entry = {
  leagueId,
  actorUserId: 'olga',
  actorName: 'Olga Dias',
  action: 'admin_permissions.updated',
  entityType: 'league',
  entityId: leagueId,
} as const;
const invite = (way: string) => ({
  id: `${clubId}-0123456789abcde${way === 'unheard' ? 1 : 2}`,
  clubId,
  playerId: cardId(way),
  email: `${way}@x.test`,
  normalizedEmail: `${way}@x.test`,
  status: 'pending' as const,
  shortCode: `TVO-AB12${way === 'unheard' ? 'C' : 'D'}`,
  token: way,
});
const report = (messageId: string) =>
  mapChatMessageReport(`${messageId}__bruno`, {
    ...{ ...inLeague, messageId, messageTextPreview: 'Olá', messageSenderName: 'Ana Reis', createdAt: now },
    ...{ reportedByUserId: 'bruno', reportedByName: 'Bruno Sá' },
  });

type Prepared = (data: FirebaseDataService) => Promise<unknown>;
/** The user who runs each write, and a function that prepares it. `way` differs between the two runs. */
const writes: Readonly<Record<Write, readonly [by: string, prepare: (way: string) => Promise<Prepared> | Prepared]>> = {
  acceptPlayerInvite: [
    'nuno',
    async (way) => {
      const invited = { leagueId, divisionId, email: 'nuno@clube.test', normalizedEmail: 'nuno@clube.test' };
      const place = { id: `${divisionId}-${way}`, divisionId, userId: 'email-nuno', displayName: 'Nuno' };
      const found = { ...invited, id: way, divisionMemberId: place.id, displayName: 'Nuno', token: way };
      await put(`divisionMembers/${place.id}`, { ...place, accountStatus: 'invited', email: invited.email });
      await put(`playerInvites/${way}`, { ...found, status: 'pending' });
      const whole = { ...found, status: 'pending', invitedByUserId: 'rita', createdAt: now, expiresAt: now } as const;
      return (data) => data.acceptPlayerInvite({ invite: whole, userId: 'nuno', email: invited.email });
    },
  ],
  acceptClubInvite: [
    'nuno',
    async (way) => {
      const email = 'nuno@clube.test';
      const invited = { ...invite(way), email, normalizedEmail: email };
      const clubPlayer = aClubPlayer({ id: cardId(way), clubId, displayName: 'Nuno', activeLeagueIds: [leagueId] });
      await put(`clubPlayers/${clubPlayer.id}`, { ...clubPlayer, email, accountStatus: 'invited' });
      await put(`clubInvites/${invited.id}`, invited);
      const whole = { ...invited, createdAt: now, migratedFromInviteIds: [] };
      return (data) => data.acceptClubInvite({ invite: whole, clubPlayer, userId: 'nuno', email });
    },
  ],
  upsertClubInvite: ['olga', (way) => (data) => data.upsertClubInvite(invite(way))],
  deleteClubInvite: [
    'olga',
    async (way) => {
      await put(`clubInvites/${invite(way).id}`, invite(way));
      return (data) => data.deleteClubInvite(invite(way).id);
    },
  ],
  upsertClubPlayer: [
    'olga',
    (way) => (data) => data.upsertClubPlayer({ id: cardId(way), clubId, displayName: 'Nova', accountStatus: 'local' }),
  ],
  saveClubPlayerLeagueMembership: [
    'olga',
    async () => {
      const clubPlayer = await card('ana');
      const membership = { clubId, clubPlayerId: clubPlayer.id, leagueId, userId: 'ana', status: 'active' } as const;
      return (data) => data.saveClubPlayerLeagueMembership({ membership, clubPlayer });
    },
  ],
  removeClubPlayerLeagueMembership: [
    'olga',
    async (way) => {
      const clubPlayer = await card(way === 'unheard' ? 'eva' : 'gil');
      const membership = {
        ...{ clubId, clubPlayerId: clubPlayer.id, leagueId: 'liga-noturna', userId: clubPlayer.userId },
        status: 'removed' as const,
      };
      return (data) => data.removeClubPlayerLeagueMembership({ membership, clubPlayer });
    },
  ],
  setClubPlayerAccountEnabled: [
    'olga',
    async (way) => {
      const clubPlayer = await card('helena');
      return (data) => data.setClubPlayerAccountEnabled({ clubPlayer, memberships: [], enabled: way !== 'unheard' });
    },
  ],
  changeRecords: [
    'olga',
    (way) => (data) =>
      data.changeRecords(async (records) => {
        if (await records.card(cardId(`c-${way}`)))
          throw new Error('The card seems to have been added by another user.');
        records.addAuditEntry(entry);
        return records.addCard(aClubPlayer({ id: cardId(`c-${way}`), clubId }));
      }),
  ],
  updateClubIdentity: [
    'olga',
    (way) => (data) => data.updateClubIdentity({ clubId, name: `Clube ${way}`, leagues: [{ id: leagueId }] }),
  ],
  updateClubAdminDashboardSettings: [
    'olga',
    (way) => (data) => {
      const settings = { sections: {}, actions: {}, updatedAt: way, updatedByUserId: 'olga' };
      return data.updateClubAdminDashboardSettings(clubId, settings as never, entry);
    },
  ],
  upsertClubAccountMember: [
    'olga',
    async (way) => {
      const userId = way === 'unheard' ? 'ana' : 'bruno';
      const { id } = await card(userId);
      const member = { clubId, userId, role: 'club_admin', status: 'active' } as const;
      return (data) => data.upsertClubAccountMember(member, id, entry);
    },
  ],
  deleteClubAccountMember: [
    'olga',
    async (way) => {
      await put(`clubAccounts/${clubId}/members/${way}`, { clubId, userId: way, role: 'club_admin' });
      return (data) => data.deleteClubAccountMember(clubId, way, entry);
    },
  ],
  upsertUserProfile: ['ana', (way) => (data) => data.upsertUserProfile({ id: 'ana', nickname: way })],
  upsertPushToken: [
    'ana',
    (way) => (data) => data.upsertPushToken({ userId: 'ana', tokenId: way, token: way, platform: 'ios' }),
  ],
  deletePushToken: [
    'ana',
    async (way) => {
      await put(`users/ana/pushTokens/${way}`, { userId: 'ana' });
      return (data) => data.deletePushToken('ana', way);
    },
  ],
  upsertAppNotificationState: [
    'ana',
    (way) => (data) =>
      data.upsertAppNotificationState({ userId: 'ana', leagueId, notificationId: way, status: 'read' }),
  ],
  createAdminAuditLog: ['olga', () => (data) => data.createAdminAuditLog(entry)],
  upsertLeague: [
    'olga',
    (way) => (data) =>
      data.upsertLeague(aLeague({ id: `${clubId}--${way}`, clubAccountId: clubId, createdBy: 'olga' })),
  ],
  createLeague: [
    'olga',
    (way) => async (data) => {
      const { id } = await data.createLeague({
        ...{ clubId, clubName: 'Clube', name: `Nova ${way}`, structure: aLeague().structureSettings, requestId: way },
        players: [{ displayName: 'Rui Novo', status: 'outside' }],
      });
      expect(id).toBe(`${clubId}--nova-${way}`);
    },
  ],
  importPlayers: [
    'olga',
    (way) => async (data) => {
      const players = [{ displayName: `Nova ${way}`, status: 'outside' }] as const;
      await data.importPlayers({ seasonId, players, seenIds: [], enteredAt: now });
    },
  ],
  changeLeague: ['olga', (way) => (data) => data.changeLeague(leagueId, { slug: way })],
  upsertLeagueMember: [
    'olga',
    (way) => (data) =>
      data.upsertLeagueMember({
        ...{ id: `${leagueId}__duarte`, leagueId, userId: 'duarte', status: 'active' },
        role: way === 'unheard' ? 'league_admin' : 'player',
      }),
  ],
  upsertSeason: [
    'olga',
    async (way) => {
      const season = await stored(`seasons/${seasonId}`, mapSeason);
      return (data) => data.upsertSeason({ ...season, name: way });
    },
  ],
  upsertDivision: [
    'olga',
    async (way) => {
      const division = await stored(`divisions/${divisionId}`, mapDivision);
      return (data) => data.upsertDivision({ ...division, name: way });
    },
  ],
  upsertDivisionMember: [
    'olga',
    (way) => (data) =>
      data.upsertDivisionMember(aDivisionMember({ id: `${divisionId}-${way}`, divisionId, displayName: 'Nova' })),
  ],
  deleteDivisionMember: [
    'olga',
    async (way) => {
      const id = `${divisionId}-gone-${way}`;
      await put(`divisionMembers/${id}`, { id, divisionId, userId: id, displayName: 'Velha' });
      return async (data) => {
        await data.deleteDivisionMember(id);
        expect(await TestBed.inject(FirebaseReadService).getDivisionMembersForDivision(divisionId)).not.toContainEqual(
          expect.objectContaining({ id }),
        );
      };
    },
  ],
  upsertRound: [
    'olga',
    (way) => (data) => data.upsertRound(aRound({ id: `${divisionId}-round-${way}`, divisionId, seasonId })),
  ],
  upsertPenalty: [
    'olga',
    (way) => (data) => data.upsertPenalty({ id: way, divisionId, playerId: way, adjustments: [], value: -1 }),
  ],
  deletePenalty: [
    'olga',
    async (way) => {
      await put(`penalties/${divisionId}__${way}`, { divisionId, playerId: way, value: -1 });
      return (data) => data.deletePenalty(divisionId, way);
    },
  ],
  upsertSeasonTransitionSummary: [
    'olga',
    (way) => (data) =>
      data.upsertSeasonTransitionSummary(leagueId, {
        ...{ fromSeasonId: seasonId, toSeasonId: `${leagueId}-season-${way === 'unheard' ? 2 : 3}`, divisions: [] },
        totals: { promoted: 0, stayed: 0, relegated: 0 },
      }),
  ],
  upsertPlayerAvailability: [
    'ana',
    (way) => (data) => data.upsertPlayerAvailability({ id: way, leagueId, seasonId, userId: 'ana', slots: [] }),
  ],
  saveLeagueStructure: [
    'olga',
    (way) => (data) => data.saveLeagueStructure(leagueId, (league) => ({ ...league, setupUpdatedAt: way })),
  ],
  upsertMatch: [
    'rita',
    async () => {
      const [match] = await TestBed.inject(FirebaseReadService).getMatchesForDivision(divisionId);
      return (data) => data.upsertMatch({ ...match!, courtName: 'Campo 9' });
    },
  ],
  changeMatch: ['rita', (way) => (data) => data.changeMatch(matchId, () => ({ entryCode: way }))],
  tellOnce: [
    'rita',
    (way) => async (data) => {
      await put(`chats/${channelId}`, { ...aChannel(), chatSchemaVersion: 2, counterEpoch: way, messageCount: 0 });
      const message = mapChatMessage(`${channelId}__begun__${way}`, {
        ...{
          leagueId,
          channelId,
          channel: 'match',
          senderName: 'Sistema',
          toldByName: 'Rita Melo',
          senderUserId: 'rita',
          text: 'Olá',
        },
        ...{ kind: 'system', systemKind: 'announcement', sentAt: now, createdAt: now },
      });
      expect(await data.tellOnce({ channel: aChannel(), message })).toBe(true);
    },
  ],
  createChatChannel: [
    'olga',
    (way) => (data) =>
      data.createChatChannel({ ...aChannel(`${leagueId}__custom__${way}`), type: 'custom', matchId: undefined }),
  ],
  createMissingChatChannel: [
    'olga',
    (way) => async (data) => {
      const channel = { ...aChannel(`${leagueId}__custom__m-${way}`), type: 'custom', matchId: undefined } as const;
      expect(await data.createMissingChatChannel(channel)).toBe(true);
    },
  ],
  upsertChatChannel: [
    'olga',
    async (way) => {
      const global = await stored(`chats/${globalId}`, mapChatChannel);
      return (data) => data.upsertChatChannel({ ...global, subtitle: way });
    },
  ],
  changeChatChannel: ['olga', (way) => (data) => data.changeChatChannel(globalId, () => ({ subtitle: `s-${way}` }))],
  deleteChatChannelDocument: [
    'olga',
    async (way) => {
      const id = `${leagueId}__custom__d-${way}`;
      await put(`chats/${id}`, { ...aChannel(id), type: 'custom' });
      return (data) => data.deleteChatChannelDocument(id);
    },
  ],
  createChatMessageV2: [
    'ana',
    async (way) => {
      const global = await stored(`chats/${globalId}`, mapChatChannel);
      return (data) => data.createChatMessageV2(aMessage(`n-${way}`, 'ana', 'Ana Reis'), global);
    },
  ],
  markChatChannelReadV2: [
    'ana',
    (way) => (data) =>
      data.markChatChannelReadV2({ ...inLeague, userId: 'ana', counterEpoch: `e-${way}`, readCount: 2 }),
  ],
  updateChatMessageReactionV2: [
    'bruno',
    async (way) => {
      const messageId = await said(`r-${way}`);
      const reaction = { leagueId, userId: 'bruno', senderName: 'Bruno Sá', emoji: '👍', createdAt: now };
      return (data) => data.updateChatMessageReactionV2({ messageId, ...reaction });
    },
  ],
  moderateDeleteChatMessage: [
    'olga',
    async (way) => {
      const messageId = await said(`o-${way}`);
      return (data) => data.moderateDeleteChatMessage(deletion(messageId, 'olga', 'Olga Dias'));
    },
  ],
  deleteOwnChatMessage: [
    'ana',
    async (way) => {
      const messageId = await said(`a-${way}`);
      return (data) => data.deleteOwnChatMessage(deletion(messageId, 'ana', 'Ana Reis'));
    },
  ],
  upsertChatMessageReport: [
    'bruno',
    async (way) => {
      const messageId = await said(`p-${way}`);
      return (data) => data.upsertChatMessageReport(report(messageId));
    },
  ],
  updateChatMessageReportStatus: [
    'olga',
    async (way) => {
      const found = report(`p-${way}`);
      await put(`chatMessageReports/${found.id}`, found);
      return (data) => data.updateChatMessageReportStatus(found, 'reviewed', { userId: 'olga', name: 'Olga Dias' });
    },
  ],
  upsertChatModerationLog: [
    'olga',
    (way) => (data) =>
      data.upsertChatModerationLog({
        ...{ id: way, ...inLeague, messageId: 'x', messageSenderName: 'Ana Reis', messageTextPreview: 'Olá' },
        ...{ deletedByUserId: 'olga', deletedByName: 'Olga Dias', deletedAt: now, reason: 'admin_delete' },
        hadAttachment: false,
      }),
  ],
};

describe('a write succeeds when its response is lost, or its request is sent twice', () => {
  beforeEach(async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    vi.spyOn(console, 'warn').mockReturnValue();
    vi.spyOn(console, 'error').mockReturnValue();
  });
  afterEach(() => vi.restoreAllMocks());

  it.each(Object.entries(writes))('%s', async (_name, [by, prepare]) => {
    const auth = requireAuth();
    if (auth.currentUser?.uid !== by) await signInWithEmailAndPassword(auth, `${by}@clube.test`, 'Padel2026');
    const data = TestBed.inject(FirebaseDataService);
    const line = breakableLine();
    for (const way of ['unheard', 'twice'] satisfies Mishap[]) {
      const write = await prepare(way);
      line.cut(way);
      await expect.soft(write(data), way).resolves.not.toThrow();
      expect.soft(line.isCut(), `${way}: nothing was stored`).toBe(false);
      line.mend();
    }
  });
});
