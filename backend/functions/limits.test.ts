import { describe, expect, it } from 'vitest';

import { Draft } from '../documents/documents';
import { sendMail } from '../mails/waiting-mails';
import { nextUse } from '../records/use-counts';
import { World } from '../world';
import { callables, callLimits } from './callables';
import { openWorld } from './calls.fixture';

const clubId = 'clube-marlume';

/** The heaviest normal use of a function in one evening: the number of calls, and the seconds between them. */
interface HeavyUse {
  readonly most: number;
  readonly seconds: number;
}

const reads = 'only reads';
const once = 'works once per record, and creating records is limited';
const small = 'changes one record without notifying other people';
const own = 'changes only the caller’s own data';
const platform = 'is for platform staff';

/** Every function, with the heaviest use that it must allow or the reason why it needs no limit. */
const calls: Readonly<Record<string, HeavyUse | string>> = {
  acceptDirectClubInvite: once,
  addTrainingGroupParticipant: once,
  archiveTrainingCoach: once,
  archiveTrainingGroup: once,
  cancelFriendlyMatch: once,
  claimExistingClubProfiles: own,
  createFriendlyMatch: { most: 30, seconds: 20 },
  createLeague: { most: 20, seconds: 20 },
  deleteLeagueCascade: { most: 20, seconds: 20 },
  generateTrainingGroups: { most: 20, seconds: 20 },
  importPlayers: { most: 40, seconds: 20 },
  listClubJoinRequests: reads,
  listJoinableClubs: reads,
  lookUpClubInviteCode: 'has its own limit per network, because it needs no sign-in',
  platformCreateClub: platform,
  platformDeleteEmptyClub: platform,
  platformEndSupportSession: platform,
  platformGetSupportSession: platform,
  platformListClubs: platform,
  platformRedeemSupportSession: platform,
  platformSetClubStatus: platform,
  platformStartSupportSession: platform,
  previewClubJoinRequest: reads,
  publishClubYouTubeVideos: { most: 50, seconds: 5 },
  readClubInvite: 'needs a token that can’t be guessed',
  refreshMyClubAccess: own,
  removeTrainingGroupParticipant: once,
  requestClubJoin: { most: 10, seconds: 5 },
  requestTrainingGroupJoin: { most: 20, seconds: 5 },
  resetLeagueSeason: { most: 20, seconds: 20 },
  resolveClubJoinRequest: once,
  resolveTrainingJoinRequest: once,
  saveClubYouTubeChannel: { most: 20, seconds: 10 },
  saveClubYouTubeVideo: small,
  saveTrainingCoach: { most: 50, seconds: 10 },
  saveTrainingCoachUnavailability: small,
  saveTrainingGroup: { most: 200, seconds: 10 },
  sendBrandedPasswordResetEmail: 'has its own limits, because it needs no sign-in',
  sendBrandedVerificationEmail: 'has its own limits',
  sendClubInviteEmail: { most: 600, seconds: 1 },
  separateClubPlayerAccount: once,
  setClubYouTubeChannelEnabled: small,
  syncClubYouTubeChannel: { most: 20, seconds: 10 },
  syncPlayerGender: small,
  toggleFriendlyMatchParticipation: { most: 40, seconds: 5 },
  updateClubJoinSettings: small,
  withdrawTrainingJoinRequest: once,
};

it('covers every function', () => {
  expect(Object.keys(calls)).toEqual([...callables.keys()].sort());
  const limitedHere = Object.keys(calls).filter((name) => typeof calls[name] !== 'string');
  expect(Object.keys(callLimits).sort()).toEqual(limitedHere);
});

/** Returns how many calls are allowed if each of them is about another person. */
function allowed(name: string, { most, seconds }: HeavyUse): number {
  const world = new World('limits');
  const limits = callLimits[name as keyof typeof callLimits]!.filter(({ each }) => !each);
  let count = 0;
  for (let call = 0; call < most; call += 1) {
    const draft = new Draft(world.documents, new Date(Date.UTC(2026, 0, 5, 20) + call * seconds * 1000));
    const use = nextUse(draft, name, limits);
    if (use.wait > 0) continue;
    use.count();
    world.documents.apply(draft);
    count += 1;
  }
  return count;
}

it.each(Object.entries(calls).flatMap(([name, call]) => (typeof call === 'string' ? [] : [[name, call] as const])))(
  '%s: allows heavy normal use, but has a limit',
  (name, heavyUse) => {
    expect(allowed(name, heavyUse)).toBe(heavyUse.most);
    expect(allowed(name, { most: 5000, seconds: 0.01 })).toBeLessThanOrEqual(1000);
  },
);

describe('limits per user', () => {
  const game = (index: number) => ({
    leagueId: 'liga-de-verao',
    channelIds: [`${clubId}__global`],
    startsAt: new Date(Date.now() + (index + 1) * 3_600_000).toISOString(),
    capacity: 4,
    level: 'm3',
    requestId: `r${index}`,
  });

  it('allow six open games in a minute, and say when the next one is possible', () => {
    const { call, world } = openWorld();
    for (let index = 0; index < 6; index += 1) call('ana', 'createFriendlyMatch', game(index));
    const more = () => call('ana', 'createFriendlyMatch', game(6));
    expect(more).toThrow('Já fizeste isto muitas vezes seguidas. Tenta de novo daqui a 1 min.');
    expect(more).toThrow(expect.objectContaining({ code: 'resource-exhausted' }));
    expect(world.documents.list('friendlyMatches')).toHaveLength(6);
    call('bruno', 'createFriendlyMatch', game(0));
  });

  it('allow invites to a whole club in one evening, but only five mails for each', () => {
    const { fields, put, world } = openWorld();
    const send = (inviteId: string) => {
      const { uid, email, emailVerified } = world.accounts.get('olga')!;
      const caller = { uid, email, emailVerified, claims: {} };
      callables.get('sendClubInviteEmail')!({ world, caller, data: { inviteId }, origin: 'http://a.test', from: '' });
    };
    for (let index = 0; index < 300; index += 1) {
      put(`clubInvites/i${index}`, { clubId, playerId: 'x', normalizedEmail: `p${index}@clube.test` });
      send(`i${index}`);
    }
    expect(world.mails).toHaveLength(300);
    for (let times = 1; times < 5; times += 1) send('i0');
    expect(() => send('i0')).toThrow('muitas vezes');
    expect(fields('clubInvites/i0')).toMatchObject({ emailSendCount: 5 });
    send('i1');
  });

  it('stop mails to an owner about unverified accounts, or when many requests are pending', () => {
    const { call, put, refuses, world } = openWorld();
    world.accounts.get('nuno')!.emailVerified = false;
    refuses('failed-precondition', ['nuno'], 'requestClubJoin', { clubId });
    world.accounts.get('nuno')!.emailVerified = true;
    for (let index = 0; index < 30; index += 1) put(`clubJoinRequests/r${index}`, { clubId, status: 'pending' });
    call('nuno', 'requestClubJoin', { clubId });
    expect(world.mails).toEqual([]);
  });

  it('stop mails to owners about join requests when strangers have caused as many as the platform allows', () => {
    const { call, put, world } = openWorld();
    put('platformSettings/mails', { mostADay: 500 });
    const mail = { to: 'olga@clube.test', kind: 'clubJoinRequest', link: 'http://a.test' } as const;
    world.serve((draft) => {
      for (let count = 0; count < 500; count += 1) sendMail(draft, mail);
    });
    call('nuno', 'requestClubJoin', { clubId });
    expect(world.mails).toHaveLength(500);
    expect(world.documents.list('clubJoinRequests')).toHaveLength(1);
  });

  it('block a user after more than 300 messages in ten minutes', () => {
    const { fields, put } = openWorld();
    const write = (uid: string, sequence: number) => put(`messages/${uid}${sequence}`, { senderUserId: uid, sequence });
    for (let sequence = 1; sequence <= 300; sequence += 1) write('ana', sequence);
    expect(fields('rights/ana')).not.toHaveProperty('quietUntil');
    for (let sequence = 301; sequence <= 310; sequence += 1) write('ana', sequence);
    expect(fields('rights/ana').quietUntil.toDate().getTime()).toBeGreaterThan(Date.now() + 3_000_000);
    // The user stays blocked when the server recalculates the rights.
    put('clubAccounts/clube-marlume/members/ana', { role: 'club_admin', status: 'active' });
    expect(fields('rights/ana')).toMatchObject({ runsClubIds: ['clube-marlume'], quietUntil: expect.anything() });
    write('carla', 320);
    expect(fields('rights/carla')).not.toHaveProperty('quietUntil');
  });

  it('allow an admin to change a whole round, which posts to many channels', () => {
    const { fields, put } = openWorld();
    const tell = (senderUserId: string) => {
      for (let match = 0; match < 60; match += 1)
        put(`messages/${senderUserId}${match}`, {
          senderUserId,
          sequence: 10,
          kind: 'system',
          leagueId: 'liga-de-verao',
        });
      return fields(`rights/${senderUserId}`);
    };
    expect(tell('rita')).not.toHaveProperty('quietUntil');
    expect(tell('ana')).toHaveProperty('quietUntil');
  });

  it('drop reports above 50 an hour', () => {
    const { put, world } = openWorld();
    for (let index = 0; index < 60; index += 1) put(`chatMessageReports/m${index}`, { reportedByUserId: 'ana' });
    put('chatMessageReports/m', { reportedByUserId: 'bruno' });
    expect(world.documents.list('chatMessageReports')).toHaveLength(51);
  });

  it('stop the pushes of a user with many messages, but not the messages', () => {
    const { put, world } = openWorld();
    put('users/bruno/pushTokens/t', { token: 'telefone', platform: 'android', enabled: true });
    const channelId = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
    const mentions = [{ userId: 'bruno', leagueId: 'liga-de-verao' }];
    const write = (senderUserId: string, index: number) =>
      put(`messages/${senderUserId}${index}`, { channelId, senderUserId, text: 'Olá', mentions });
    for (let index = 0; index < 50; index += 1) write('ana', index);
    expect(world.pushes).toHaveLength(30);
    write('carla', 0);
    expect(world.pushes).toHaveLength(31);
    expect(world.documents.find('messages', { senderUserId: 'ana', text: 'Olá' })).toHaveLength(50);
  });
});
