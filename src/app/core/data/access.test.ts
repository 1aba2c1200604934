import { TestBed } from '@angular/core/testing';
import { signInWithEmailAndPassword } from 'firebase/auth';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { requireAuth } from '../connection/accounts';
import { leagueRefusals } from './leagues/league-refusals.texts';
import type { ChatChannel } from './chat/chat-channel.record';
import type { ChatMessage } from './chat/chat-message.record';
import { aDivisionMember } from './competition/division-member.fixture';
import { FirebaseDataService } from './firebase-data.service';
import { FirebaseReadService } from './firebase-read.service';

openWorld();
const league = 'liga-de-verao';
const season = `${league}-season-1`;
const division = `${season}-division-1`;
const matchId = `${division}-round-2-match-1`;
const channelId = `${league}__match__${matchId}`;

const signIn = (uid: string) => signInWithEmailAndPassword(requireAuth(), `${uid}@clube.test`, 'Padel2026');
const denied = { code: 'permission-denied', message: 'Missing or insufficient permissions.' };

describe('access rules, seen from the app', () => {
  let read: FirebaseReadService;
  let data: FirebaseDataService;

  beforeEach(async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    read = TestBed.inject(FirebaseReadService);
    data = TestBed.inject(FirebaseDataService);
  });

  const aChannel = (): ChatChannel => ({
    id: channelId,
    leagueId: league,
    type: 'match',
    status: 'active',
    writeMode: 'members',
    accessMode: 'players',
    title: 'Ana Reis / Carla Pinto vs Bruno Sá / Duarte Luz',
    subtitle: 'Chat do jogo',
    sharedLeagueIds: [league],
    clubWideAccess: false,
    divisionId: division,
    matchId,
    participantUserIds: ['ana'],
    participantNames: ['Ana Reis', 'Carla Pinto', 'Bruno Sá', 'Duarte Luz'],
    adminVisible: true,
    friendlyMatchesEnabled: false,
    matchPublicationsEnabled: false,
    createdAt: '2026-08-01T10:00:00.000Z',
  });
  const aMessage = (id: string, senderUserId: 'ana' | 'bruno'): ChatMessage => ({
    id,
    leagueId: league,
    channel: 'match',
    channelId,
    senderName: { ana: 'Ana Reis', bruno: 'Bruno Sá' }[senderUserId],
    senderUserId,
    text: 'Olá',
    sentAt: new Date().toISOString(),
    createdAt: new Date().toISOString(),
    kind: 'user',
    read: true,
  });

  it.each([
    ['ana', ['clube-marlume'], ['liga-de-verao', 'liga-noturna']],
    ['rita', ['clube-marlume'], ['liga-de-verao', 'liga-noturna']],
    ['olga', ['clube-marlume'], ['liga-de-verao', 'liga-noturna']],
    ['sofia', ['clube-selvane'], []],
    ['nuno', [], []],
    ['plataforma', [], []],
  ])('gives %s only their own clubs and leagues', async (uid, clubs, leagues) => {
    await signIn(uid);
    expect((await read.getAccessibleClubAccounts(uid)).map(({ id }) => id)).toEqual(clubs);
    expect((await read.getAccessibleLeagues(uid)).map(({ id }) => id)).toEqual(leagues);
    for (const leagueId of leagues) {
      const [seasonOf] = await read.getSeasonsForLeague(leagueId);
      expect(await read.getDivisionsForSeason(seasonOf!.id)).toHaveLength(3);
      expect(await read.getDivisionMembersForLeagues([leagueId])).toHaveLength(8);
      const rows = await read.getChatChannelMembershipsForLeague(uid, leagueId);
      expect(await read.getChatChannelsByIds(rows.map((row) => row.channelId))).toHaveLength(rows.length);
      expect(await read.getSeasonTransitionSummaryForLeague(leagueId)).toBeUndefined();
      expect(await read.getLeagueMemberAccessForLeague(leagueId)).not.toEqual([]);
    }
  });

  it('still reads other divisions when access to one is denied', async () => {
    await signIn('ana');
    const divisionIds = [division, 'liga-alheia-season-1-division-1', `${season}-division-2`];
    const [own, closed, next] = await Promise.allSettled(divisionIds.map(read.getMatchesForDivision));
    expect(closed).toMatchObject({ status: 'rejected', reason: denied });
    expect([own, next]).toMatchObject([{ value: expect.any(Array) }, { value: expect.any(Array) }]);
    expect(own).toMatchObject({ value: await read.getMatchesForDivision(division) });
  });

  it('lets players update their own profile, availability, push token and inbox', async () => {
    await signIn('ana');
    const [profile] = await read.getUserProfilesByIds(['ana']);
    await data.upsertUserProfile({ ...profile!, name: 'Ana Sol', nickname: 'Aninhas' });
    const renamed = { userId: 'ana', displayName: 'Ana Sol', nickname: 'Aninhas', email: 'ana@clube.test' };
    expect(await data.syncDivisionMemberProfileForUser(renamed)).toBe(2);
    const places = await read.getDivisionMembersForUserIdentity('ana');
    expect(places).toMatchObject([0, 1].map(() => ({ displayName: 'Ana Sol', nickname: 'Aninhas' })));
    await data.upsertPlayerAvailability({ id: 'x', leagueId: league, seasonId: season, userId: 'ana', slots: [] });
    await data.upsertPushToken({ userId: 'ana', tokenId: 't', token: 'telefone', platform: 'ios' });
    await data.upsertAppNotificationState({ userId: 'ana', leagueId: league, notificationId: 'x', status: 'read' });
    expect(await read.getAppNotificationStatesForUser('ana')).toHaveLength(1);
  });

  it('lets players and admins take a result from submission to final, with the match chat', async () => {
    await signIn('ana');
    await expect(data.upsertChatChannel(aChannel())).rejects.toMatchObject(denied);
    await data.createMissingChatChannel(aChannel());
    await data.upsertChatChannel({ ...aChannel(), participantUserIds: ['ana', 'bruno'] });
    const workflowMeta = { submittedByName: 'Ana Reis', submittedByUserId: 'ana', submittedAt: 'agora' };
    const score = [{ teamA: 6, teamB: 2 }];
    await data.changeMatch(matchId, () => ({ status: 'submitted', score, workflowMeta }));
    await data.createChatMessageV2(aMessage('m-1', 'ana'), aChannel());
    await expect(data.createChatMessageV2(aMessage('m-2', 'bruno'), aChannel())).rejects.toMatchObject(denied);

    await signIn('bruno');
    const [seen] = await read.getLatestMessagesForChannel(channelId, 20);
    expect(seen).toMatchObject({ id: 'm-1', sequence: 1 });
    const reaction = { userId: 'bruno', senderName: 'Bruno Sá', emoji: '👍', createdAt: 'agora', leagueId: league };
    await data.updateChatMessageReactionV2({ messageId: 'm-1', ...reaction });
    await data.markChatChannelReadV2({ leagueId: league, channelId, userId: 'bruno', counterEpoch: 'e', readCount: 1 });
    await data.createChatMessageV2(aMessage('m-2', 'bruno'), aChannel());
    const deletion = { channelId, replacementText: 'Mensagem removida', deletedAt: 'agora', deletedByName: 'Bruno Sá' };
    await data.deleteOwnChatMessage({ messageId: 'm-2', deletedByUserId: 'bruno', ...deletion });
    await expect(
      data.moderateDeleteChatMessage({ messageId: 'm-1', deletedByUserId: 'bruno', ...deletion }),
    ).rejects.toMatchObject(denied);

    const submitted = (await read.getMatchesForDivision(division)).find(({ id }) => id === matchId)!;
    const agree = async (uid: string, approvedByUserIds: string[], status: 'submitted' | 'final' = 'submitted') => {
      await signIn(uid);
      const finalizedByUserId = status === 'final' ? 'automatic-player-approvals' : undefined;
      const byPlayers = { finalizedByUserId, finalizedByName: 'Player approvals', finalizedAt: 'agora' };
      const confirmed = { confirmedByName: 'Player approvals', confirmedAt: 'agora' };
      const meta = { ...workflowMeta, approvedByUserIds, ...(status === 'final' && { ...byPlayers, ...confirmed }) };
      await data.changeMatch(matchId, () => ({ status, workflowMeta: meta }));
    };
    await agree('carla', ['carla']);
    await agree('duarte', ['carla', 'duarte']);
    await agree('bruno', ['carla', 'duarte', 'bruno'], 'final');
    await expect(data.upsertMatch(submitted)).rejects.toMatchObject({ code: 'aborted' });
    const participantUserIds = ['ana', 'bruno'];
    const closing = { status: 'archived', archivedByUserId: 'automatic-player-approvals' } as const;
    await data.upsertChatChannel({ ...aChannel(), participantUserIds, ...closing });
    await expect(data.createChatMessageV2(aMessage('m-3', 'bruno'), aChannel())).rejects.toThrow('está arquivado');
    const takeBack = data.changeMatch(matchId, () => ({ status: 'submitted' }));
    await expect(takeBack).rejects.toMatchObject(denied);

    await signIn('rita');
    const marked = { conflictMarkedByName: 'Rita Melo', conflictMarkedByUserId: 'rita' };
    await data.changeMatch(matchId, () => ({ status: 'conflict', workflowMeta: marked }));
    const { score: _, workflowMeta: __, ...unplayed } = submitted;
    await data.upsertMatch({ ...unplayed, id: `${matchId}-novo`, status: 'scheduled' });
    await data.moderateDeleteChatMessage({
      messageId: 'm-1',
      deletedByUserId: 'rita',
      ...deletion,
      deletedByName: 'Rita Melo',
    });
  });

  it('lets an admin invite a player, who joins by accepting', async () => {
    await signIn('rita');
    const card = {
      id: 'clube-marlume__player__nuno',
      clubId: 'clube-marlume',
      displayName: 'Nuno Lima',
      email: 'nuno@clube.test',
    };
    const member = { id: `${division}-nuno`, divisionId: division, userId: 'email-nuno', displayName: 'Nuno Lima' };
    await data.upsertClubPlayer({ ...card, accountStatus: 'invited', activeLeagueIds: [league] });
    const place = { ...aDivisionMember(member), clubPlayerId: card.id, accountStatus: 'invited' } as const;
    await data.changeRecords(async (records) => records.addPlace(place));
    await data.upsertClubInvite({
      id: 'clube-marlume-0123456789abcdef',
      clubId: 'clube-marlume',
      playerId: card.id,
      email: card.email,
      normalizedEmail: card.email,
      status: 'pending',
      shortCode: 'TVO-AB12C',
      token: 'segredo',
    });

    await signIn('nuno');
    const invite = (await read.getClubInviteByShortCode('tvo ab12c'))!;
    const clubPlayer = (await read.getClubPlayerById(invite.playerId))!;
    const accept = () => data.acceptClubInvite({ invite, clubPlayer, userId: 'nuno', email: 'nuno@clube.test' });
    const stored = (await hook<{ data: object }>('GET', `documents/clubPlayers/${card.id}`)).data;
    await hook('PUT', `documents/clubPlayers/${card.id}`, { ...stored, accountStatus: 'disabled' });
    await expect(accept()).rejects.toThrow(leagueRefusals['pt-PT'].disabledHere);
    await hook('PUT', `documents/clubPlayers/${card.id}`, { ...stored });
    await accept();
    expect(await read.getAccessibleClubAccounts('nuno')).toMatchObject([{ currentUserRole: 'member' }]);
    expect(await read.getAccessibleLeagues('nuno')).toMatchObject([{ id: league }]);
    expect(await read.getChatChannelMembershipsForLeague('nuno', league)).toHaveLength(2);
  });

  it('lets an admin disable an account and enable it again', async () => {
    await signIn('olga');
    const clubPlayer = (await read.getClubPlayerById('clube-marlume__player__ana'))!;
    const places = () => read.getClubPlayerLeagueMembershipsForClub('clube-marlume');
    await data.setClubPlayerAccountEnabled({ clubPlayer, memberships: await places(), enabled: false });
    await signIn('ana');
    expect(await read.getAccessibleLeagues('ana')).toEqual([]);
    await signIn('olga');
    await data.setClubPlayerAccountEnabled({ clubPlayer, memberships: await places(), enabled: true });
    await signIn('ana');
    expect(await read.getAccessibleLeagues('ana')).toHaveLength(2);
  });
});
