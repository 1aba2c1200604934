import { TestBed } from '@angular/core/testing';
import { signInWithEmailAndPassword } from 'firebase/auth';

import { preferredLanguage } from '../language/preferred-language';
import { failureTexts } from '../connection/failure.texts';
import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { requireAuth } from '../connection/accounts';
import type { ChatChannel } from './chat/chat-channel.record';
import { FirebaseReadService } from './firebase-read.service';

openWorld();

const league = 'liga-de-verao';
const division = `${league}-season-1-division-1`;
const divisionChannel = `${league}__division__${division}`;

const reads = () => TestBed.inject(FirebaseReadService);
const signIn = (uid: string) => signInWithEmailAndPassword(requireAuth(), `${uid}@clube.test`, 'Padel2026');
const put = (path: string, fields: object) => hook('PUT', `documents/${path}`, fields);
const ids = (records: readonly { readonly id: string }[]) => records.map(({ id }) => id);

describe('the read layer', () => {
  beforeAll(() => hook('POST', 'reset', { seed: 'clube' }));

  it('returns the clubs of a user with role and status, without deleted ones', async () => {
    await signIn('ana');
    await put('userClubAccess/ana/clubs/clube-selvane', { role: 'club_admin', status: 'suspended' });
    await put('userClubAccess/ana/clubs/gone', {});
    expect(await reads().getAccessibleClubAccounts(' ana')).toMatchObject([
      { id: 'clube-marlume', currentUserRole: 'member', active: true, status: 'active' },
      { id: 'clube-selvane', currentUserRole: 'club_admin', active: false, status: 'suspended' },
    ]);
  });

  it('reads the leagues of a player again after a refusal', async () => {
    // The live queries of ana are open already.
    await signIn('bruno');
    await hook('POST', 'fail', { call: 'listen', code: 'permission-denied', times: 3 });
    await expect(reads().getAccessibleLeagues('bruno')).rejects.toMatchObject({ code: 'permission-denied' });
    expect(ids(await reads().getAccessibleLeagues('bruno'))).toEqual(['liga-de-verao', 'liga-noturna']);
  });

  it('returns the seasons, divisions, members and matches of a league in order', async () => {
    await signIn('olga');
    for (const number of [10, 9]) await put(`seasons/${league}-season-${number}`, { leagueId: league });
    const divisions = await reads().getDivisionsForSeason(`${league}-season-1`);
    expect(divisions.slice(0, 2).map(({ name }) => name)).toEqual(['Divisão 1', 'Divisão 2']);
    const members = await reads().getDivisionMembersForLeagues([league, ` ${league} `, '']);
    expect(members.map(({ userId }) => userId)).toEqual('ana bruno carla duarte eva filipe gil helena'.split(' '));

    await put(`seasons/${league}-extra`, { leagueId: league });
    const seasons = ids(await reads().getSeasonsForLeague(league));
    expect(seasons.map((id) => id.replace(`${league}-`, ''))).toEqual(['season-10', 'season-9', 'season-1', 'extra']);

    await put(`matches/${division}-round-10-match-1`, {
      seasonId: `${league}-season-1`,
      divisionId: division,
      roundId: `${division}-round-10`,
    });
    const matches = await reads().getMatchesForDivision(division);
    expect(matches.map(({ roundId }) => roundId.replace(`${division}-round-`, ''))).toEqual(['1', '2', '3', '10']);
  });

  it('finds the read states of an account, and the filtered messages of its channels', async () => {
    await signIn('ana');
    const about = { leagueId: league, channelId: divisionChannel };
    await put(`chatReadStates/${divisionChannel}__ana`, { ...about, userId: 'ana', readCount: 3 });
    const states = await reads().getChatReadStatesForUser(' ana ');
    expect(states).toContainEqual(expect.objectContaining({ channelId: divisionChannel, readCount: 3 }));

    const called = { ...about, mentionAll: true, firestoreCreatedAt: '2026-08-01T10:00:00.000Z', text: 'Todos' };
    await put('messages/called', called);
    await put('messages/taken-back', { ...called, deletedAt: '2026-08-01T10:05:00.000Z' });
    const found = vi.fn<(messages: readonly { readonly id: string }[]) => void>();
    const isThere = ({ deletedAt }: { readonly deletedAt?: string }) => !deletedAt;
    const failed = (reason: string) => expect.unreachable(reason);
    const stop = reads().listenMessageChunks(
      [divisionChannel],
      5,
      [['mentionAll', '==', true]],
      isThere,
      found,
      failed,
    );
    await expect.poll(() => ids(found.mock.lastCall?.[0] ?? [])).toEqual(['called']);
    stop();
  });

  it('finds places by account, not by e-mail address', async () => {
    await signIn('ana');
    await put('divisionMembers/invited', { divisionId: division, userId: 'local-player-ana', email: 'ana@clube.test' });
    const found = await reads().getDivisionMembersForUserIdentity(' ana ');
    expect(found.filter(({ divisionId }) => divisionId === division)).toHaveLength(1);
    expect(await reads().getDivisionMembersForUserIdentity(' ')).toEqual([]);
  });

  it('finds an invite by short code only if the invite has that code', async () => {
    await put('clubInvites/convite', { clubId: 'clube-marlume', shortCode: 'TVO-4K7Q2', status: 'pending' });
    await put('clubInviteCodes/TVO-4K7Q2', { clubId: 'clube-marlume', clubInviteId: ' ', inviteId: 'convite' });
    await put('clubInviteCodes/TVO-OTHER', { clubId: 'clube-marlume', clubInviteId: 'convite' });
    await signIn('olga');
    expect((await reads().getClubInviteByShortCode(' tvo 4k7-q2'))?.id).toBe('convite');
    expect(await reads().getClubInviteByShortCode('TVO-OTHER')).toBeUndefined();
    expect(await reads().getClubInviteById('convite/../outro')).toBeUndefined();
  });

  it('returns earlier messages of a channel page by page', async () => {
    await signIn('ana');
    for (const sequence of [3, 4, 5, 10]) {
      const fields = {
        channelId: divisionChannel,
        sequence,
        countsTowardUnread: true,
        createdAt: '',
        text: `${sequence}`,
      };
      await put(`messages/m${sequence}`, fields);
    }
    const latest = await reads().getLatestMessagesForChannel(divisionChannel, 2);
    expect(ids(latest)).toEqual(['m5', 'm10']);
    expect(ids(await reads().getMessagesForChannelBefore(divisionChannel, 'm5', 2))).toEqual(['m3', 'm4']);
    expect(await reads().getMessagesForChannelBefore(divisionChannel, 'gone', 2)).toEqual([]);
  });

  it('finds the mentions of one user, without deleted ones', async () => {
    await signIn('ana');
    const mention = { userId: 'ana', displayName: 'Ana Reis', leagueId: league };
    for (const minute of [1, 2, 3, 4]) {
      await put(`messages/mention-${minute}`, {
        channelId: divisionChannel,
        leagueId: league,
        mentions: [minute === 2 ? { ...mention, userId: 'bruno' } : mention],
        deletedAt: minute === 4 ? '2026-02-03T20:00:00.000Z' : undefined,
        firestoreCreatedAt: `2026-02-03T19:0${minute}:00.000Z`,
      });
    }
    const channelIds = [divisionChannel, 'clube-marlume__global'];
    expect(ids(await reads().getRecentMentionMessagesForUser(league, 'ana', channelIds, 3))).toEqual([
      'mention-1',
      'mention-3',
    ]);
    expect(await reads().getRecentMentionMessagesForUser('', 'ana', channelIds, 3)).toEqual([]);
  });

  it('follows the channels that a user may read, the most recently active first', async () => {
    await signIn('ana');
    const memberships = await reads().getChatChannelMembershipsForLeague('ana', league);
    const channelIds = memberships.map(({ channelId }) => channelId);
    const found = vi.fn<(channels: readonly ChatChannel[]) => void>();
    const stop = reads().listenChatChannelsByIds(channelIds, found, (message) => expect.unreachable(message));
    await vi.waitFor(() => expect(found.mock.lastCall?.[0]).toHaveLength(channelIds.length));

    const channel = await hook<{ data: object }>('GET', `documents/chats/${divisionChannel}`);
    await put(`chats/${divisionChannel}`, { ...channel.data, lastMessageAt: '2099-01-01T00:00:00.000Z' });
    await vi.waitFor(() => expect(found.mock.lastCall?.[0][0]?.id).toBe(divisionChannel));
    stop();
  });

  it('passes a readable error text when a listener is denied', async () => {
    await signIn('nuno');
    const otherChannel = 'liga-noturna__division__liga-noturna-season-1-division-2';
    const failure = await new Promise<string>((resolve) =>
      reads().listenLatestMessagesForChannel(otherChannel, 5, () => resolve('an answer'), resolve),
    );
    expect(failure).toBe(failureTexts[preferredLanguage()].rights);
  });
});
