import { expect, it } from 'vitest';

import { callables } from './callables';
import { openWorld } from './calls.fixture';

type World = ReturnType<typeof openWorld>;
type Payload = Record<string, unknown>;
/** A call to repeat: the caller, and the payload or a function that prepares it. */
type Asked = readonly [uid: string, ask: Payload | ((world: World) => Payload)];

const clubId = 'clube-marlume';
const leagueId = 'liga-de-verao';
const requestId = 'asked-again';
const inClub = { clubId, requestId };

const groupIn = ({ world }: World): string => world.documents.list('trainingGroups')[0]!.id;
const coachIn = ({ world }: World): string => world.documents.list('trainingCoaches')[0]!.id;
const videoIn = ({ world }: World): string => world.documents.list('clubYouTubeVideos')[0]!.id;
const availability = [{ id: 'a', weekday: 1, startTime: '08:00', endTime: '21:00' }];
const tomorrow = () => new Date(Date.now() + 86_400_000).toISOString();

const openGame = {
  ...{ leagueId, channelIds: [`${clubId}__global`], capacity: 4, level: 'm3', requestId },
  startsAt: tomorrow(),
};
function anOpenGame({ call, world }: World): string {
  call('bruno', 'createFriendlyMatch', { ...openGame, requestId: 'before' });
  return world.documents.list('friendlyMatches').at(-1)!.id;
}
function anInvite({ put }: World): string {
  const nuno = { clubId, email: 'nuno@clube.test', normalizedEmail: 'nuno@clube.test' };
  put('clubPlayers/card', { ...nuno, displayName: 'Nuno', accountStatus: 'invited', activeLeagueIds: [leagueId] });
  put('clubInvites/invite', { ...nuno, playerId: 'card', status: 'pending', token: 'x', shortCode: 'TVO-ABCDE' });
  return 'invite';
}
const channel = { clubId, sourceUrl: 'https://www.youtube.com/@clube', enabled: true, autoPublishLive: false };
function videos(world: World): string {
  world.call('olga', 'saveClubYouTubeChannel', channel);
  return videoIn(world);
}
function aClubRequest({ call }: World): string {
  call('nuno', 'requestClubJoin', { clubId });
  return `${clubId}__nuno`;
}
function aClassRequest(world: World): string {
  world.call('ana', 'requestTrainingGroupJoin', { clubId, groupId: groupIn(world) });
  return `${groupIn(world)}__ana`;
}
const aClass = (world: World) => ({
  ...{ clubId, coachId: coachIn(world), level: 'all', durationMinutes: 60, capacity: 4, description: '', requestId },
  ...{ startDate: '2026-01-05', status: 'open', weeklySlots: [{ id: 'a', weekday: 1, startTime: '20:00' }] },
});
const support = { clubId, reason: 'Ajuda', requestId };
const started = ({ call }: World) => {
  const { session, handoffCode } = call('plataforma', 'platformStartSupportSession', support);
  return { sessionId: session.id, handoffCode, requestId };
};

const calls: Readonly<Record<string, Asked>> = {
  lookUpClubInviteCode: ['', (world) => ({ code: anInvite(world) && 'TVO-ABCDE' })],
  readClubInvite: ['', (world) => ({ inviteId: anInvite(world), token: 'x' })],
  sendClubInviteEmail: ['olga', (world) => ({ inviteId: anInvite(world), requestId })],
  listJoinableClubs: ['nuno', {}],
  requestClubJoin: ['nuno', inClub],
  acceptDirectClubInvite: ['nuno', (world) => ({ inviteId: anInvite(world) })],
  saveClubYouTubeChannel: ['olga', channel],
  syncClubYouTubeChannel: ['olga', (world) => ({ clubId: videos(world) && clubId })],
  setClubYouTubeChannelEnabled: ['olga', (world) => ({ clubId: videos(world) && clubId, enabled: false })],
  saveClubYouTubeVideo: [
    'olga',
    (world) => ({ clubId, videoId: videos(world), visibility: 'published', featured: true }),
  ],
  publishClubYouTubeVideos: ['olga', (world) => ({ clubId, videoIds: [videos(world)] })],
  createFriendlyMatch: ['ana', openGame],
  toggleFriendlyMatchParticipation: ['ana', (world) => ({ friendlyMatchId: anOpenGame(world), joins: true })],
  cancelFriendlyMatch: ['bruno', (world) => ({ friendlyMatchId: anOpenGame(world) })],
  listClubJoinRequests: ['olga', { clubId }],
  separateClubPlayerAccount: ['olga', { playerId: `${clubId}__player__ana`, userId: 'ana' }],
  updateClubJoinSettings: ['olga', { clubId, enabled: false }],
  previewClubJoinRequest: ['olga', (world) => ({ requestId: aClubRequest(world) })],
  resolveClubJoinRequest: [
    'olga',
    (world) => ({ requestId: aClubRequest(world), decision: 'accepted', resolutionMode: 'create' }),
  ],
  createLeague: [
    'olga',
    { ...inClub, clubName: 'Clube', name: 'Liga Sol', players: [{ displayName: 'Rui Novo', status: 'outside' }] },
  ],
  importPlayers: [
    'olga',
    {
      seasonId: `${leagueId}-season-1`,
      players: [{ displayName: 'Rui Novo', status: 'outside' }],
      seenIds: [],
      enteredAt: '2026-01-05T10:00:00.000Z',
    },
  ],
  deleteLeagueCascade: ['olga', { leagueId }],
  resetLeagueSeason: ['olga', { leagueId, seasonId: `${leagueId}-season-1` }],
  sendBrandedPasswordResetEmail: ['', { email: 'ana@clube.test' }],
  sendBrandedVerificationEmail: ['ana', {}],
  refreshMyClubAccess: ['ana', {}],
  claimExistingClubProfiles: ['ana', {}],
  platformListClubs: ['plataforma', {}],
  platformCreateClub: [
    'plataforma',
    { name: 'Clube Azul', slug: 'clube-azul', ownerDisplayName: 'Rui', ownerEmail: 'rui@azul.test', requestId },
  ],
  platformSetClubStatus: ['plataforma', { clubId, status: 'suspended' }],
  platformDeleteEmptyClub: [
    'plataforma',
    ({ call }) => {
      call('plataforma', 'platformSetClubStatus', { clubId: 'clube-selvane', status: 'suspended' });
      return { clubId: 'clube-selvane', confirmation: 'clube-selvane' };
    },
  ],
  platformStartSupportSession: ['plataforma', support],
  platformRedeemSupportSession: ['', started],
  platformGetSupportSession: ['plataforma', started],
  platformEndSupportSession: ['plataforma', started],
  syncPlayerGender: ['ana', { gender: 'female' }],
  saveTrainingGroup: ['olga', aClass],
  generateTrainingGroups: ['olga', (world) => ({ ...aClass(world), durationMinutes: 60 })],
  archiveTrainingGroup: ['olga', (world) => ({ clubId, groupId: groupIn(world) })],
  saveTrainingCoach: ['olga', { ...inClub, name: 'Rita', description: '', availability, status: 'active' }],
  archiveTrainingCoach: ['olga', (world) => ({ clubId, coachId: coachIn(world) })],
  saveTrainingCoachUnavailability: [
    'olga',
    (world) => ({ clubId, coachId: coachIn(world), unavailability: [{ date: '2030-01-01', kind: 'vacation' }] }),
  ],
  requestTrainingGroupJoin: ['ana', (world) => ({ ...inClub, groupId: groupIn(world) })],
  withdrawTrainingJoinRequest: ['ana', (world) => ({ clubId, requestId: aClassRequest(world) })],
  resolveTrainingJoinRequest: ['olga', (world) => ({ clubId, requestId: aClassRequest(world), decision: 'accepted' })],
  removeTrainingGroupParticipant: ['olga', (world) => ({ clubId, groupId: groupIn(world), userId: 'bruno' })],
  addTrainingGroupParticipant: ['olga', (world) => ({ clubId, groupId: groupIn(world), userId: 'ana' })],
};

/**
 * Functions whose second call differs. `gone`: it fails with "not found", which pages treat as success. `mailsAgain`:
 * it sends another mail, because each mail contains a new link.
 */
const gone = ['deleteLeagueCascade'];
const mailsAgain = ['sendBrandedPasswordResetEmail', 'sendBrandedVerificationEmail'];

it('covers every function', () => {
  expect(Object.keys(calls).sort()).toEqual([...callables.keys()].sort());
});

it.each(Object.entries(calls))(
  '%s is idempotent: a retry gets the same response and changes nothing',
  (name, [uid, ask]) => {
    const world = openWorld();
    const { documents, mails } = world.world;
    const payload = typeof ask === 'function' ? ask(world) : ask;
    const shape = (answer: unknown) => Object.keys(Object(answer ?? {}));
    const state = () => documents.all().map(({ path, fields }) => [path, fields['requestCount']]);

    const first = world.call(uid, name, payload);
    const [after, sent] = [state(), mails.length];
    if (gone.includes(name)) return world.refuses('not-found', [uid], name, payload);
    expect(shape(world.call(uid, name, payload))).toEqual(shape(first));
    if (mailsAgain.includes(name)) return;
    expect(state()).toEqual(after);
    expect(mails).toHaveLength(sent);
  },
);
