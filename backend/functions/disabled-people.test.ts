import { describe, expect, it } from 'vitest';

import { refusalTexts } from '../../src/app/core/connection/refusals.texts';
import { openWorld } from './calls.fixture';

const { disabledHere: self, disabledThere: other } = refusalTexts['pt-PT'];
const clubId = 'clube-marlume';
const cardOf = (uid: string) => `clubPlayers/${clubId}__player__${uid}`;
const groupId = `${clubId}-rui-lobo-segunda-1800`;
const channelId = `${clubId}__global`;
const leagueId = 'liga-de-verao';

type World = ReturnType<typeof openWorld>;
interface Action {
  readonly who: string;
  /** Runs before the club disables the account. */
  readonly prepare?: (world: World) => void;
  readonly run: (world: World) => unknown;
  readonly error: string;
}

const game = {
  leagueId,
  channelIds: [channelId],
  startsAt: new Date(Date.now() + 3_600_000).toISOString(),
  capacity: 4,
  level: 'm3',
};
const nunosCard = { clubId, displayName: 'Nuno', email: 'nuno@clube.test', normalizedEmail: 'nuno@clube.test' };
const layCard = ({ put }: World) => put(cardOf('nuno'), { ...nunosCard, accountStatus: 'invited' });
/** Adds another card with the same address and a pending invite. */
const laySecondCard = (world: World) => {
  layCard(world);
  world.put('clubPlayers/outro', { ...nunosCard, accountStatus: 'invited' });
  const invite = { clubId, playerId: 'outro', normalizedEmail: 'nuno@clube.test', status: 'pending' };
  world.put('clubInvites/i', { ...invite, shortCode: 'TVO-AB12C' });
};
const invited = (world: World) => {
  layCard(world);
  const invite = { clubId, playerId: `${clubId}__player__nuno`, normalizedEmail: 'nuno@clube.test', status: 'pending' };
  world.put('clubInvites/i', { ...invite, shortCode: 'TVO-AB12C' });
  world.put('clubInviteCodes/TVO-AB12C', { clubInviteId: 'i', clubId });
};
const friendlyMatch = ({ world }: World) => ({ friendlyMatchId: world.documents.list('friendlyMatches')[0]?.id });

/** All server functions that give a player access, add one to a class or match, or send an invite. */
const actions: Readonly<Record<string, Action>> = {
  'asks to join a class': {
    who: 'ana',
    run: ({ call }) => call('ana', 'requestTrainingGroupJoin', { clubId, groupId }),
    error: self,
  },
  'is accepted into a class': {
    who: 'ana',
    prepare: ({ call }) => call('ana', 'requestTrainingGroupJoin', { clubId, groupId }),
    run: ({ call }) =>
      call('olga', 'resolveTrainingJoinRequest', { clubId, requestId: `${groupId}__ana`, decision: 'accepted' }),
    error: other,
  },
  'is added to a class': {
    who: 'ana',
    run: ({ call }) => call('olga', 'addTrainingGroupParticipant', { clubId, groupId, userId: 'ana' }),
    error: other,
  },
  'announces an open game': {
    who: 'ana',
    run: ({ call }) => call('ana', 'createFriendlyMatch', game),
    error: self,
  },
  'joins an open game': {
    who: 'ana',
    prepare: ({ call }) => call('bruno', 'createFriendlyMatch', game),
    run: (world) => world.call('ana', 'toggleFriendlyMatchParticipation', friendlyMatch(world)),
    error: self,
  },
  'asks to join the club': {
    who: 'nuno',
    prepare: layCard,
    run: ({ call }) => call('nuno', 'requestClubJoin', { clubId }),
    error: self,
  },
  'is accepted into the club': {
    who: 'nuno',
    prepare: (world) => {
      world.call('nuno', 'requestClubJoin', { clubId });
      layCard(world);
    },
    run: ({ call }) =>
      call('olga', 'resolveClubJoinRequest', {
        requestId: `${clubId}__nuno`,
        decision: 'accepted',
        resolutionMode: 'associate',
        playerId: `${clubId}__player__nuno`,
      }),
    error: 'A ficha desta pessoa está desativada.',
  },
  'accepts an earlier invite': {
    who: 'nuno',
    prepare: invited,
    run: ({ call }) => call('nuno', 'acceptDirectClubInvite', { inviteId: 'i' }),
    error: self,
  },
  'accepts an invite for a second card': {
    who: 'nuno',
    prepare: laySecondCard,
    run: ({ call }) => call('nuno', 'acceptDirectClubInvite', { inviteId: 'i' }),
    error: self,
  },
  'gets the invite mail again': {
    who: 'nuno',
    prepare: invited,
    run: ({ call }) => call('olga', 'sendClubInviteEmail', { inviteId: 'i' }),
    error: other,
  },
  'acts as an admin': {
    who: 'rita',
    prepare: ({ put }) => put(cardOf('rita'), { clubId, userId: 'rita', accountStatus: 'active' }),
    run: ({ call }) => call('rita', 'updateClubJoinSettings', { clubId, enabled: true }),
    error: self,
  },
  'acts as a league admin': {
    who: 'rita',
    prepare: ({ put }) => put(cardOf('rita'), { clubId, userId: 'rita', accountStatus: 'active' }),
    run: ({ call }) => call('rita', 'createFriendlyMatch', { ...game, type: 'event' }),
    error: self,
  },
  'acts as an admin whose card has only the address': {
    who: 'rita',
    prepare: ({ put }) => put(cardOf('rita'), { clubId, normalizedEmail: 'rita@clube.test', accountStatus: 'invited' }),
    run: ({ call }) => call('rita', 'updateClubJoinSettings', { clubId, enabled: true }),
    error: self,
  },
};

describe('a player whom the club has disabled', () => {
  it.each(Object.entries(actions))('is rejected with a reason: %s', (_, { who, prepare, run, error }) => {
    const open = openWorld();
    prepare?.(open);
    open.put(cardOf(who), { accountStatus: 'disabled' });
    const { version } = open.world.documents;
    expect(() => run(open)).toThrow(error);
    expect(open.world.documents.version).toBe(version);
    expect(open.fields(`rights/${who}`)).toMatchObject({ disabledClubIds: [clubId], clubIds: [], leagueIds: [] });

    const enabled = openWorld();
    prepare?.(enabled);
    run(enabled);
  });

  it('can’t claim a second card by its address, and sees the invite code as revoked', () => {
    const second = openWorld();
    layCard(second);
    second.put(cardOf('nuno'), { accountStatus: 'disabled' });
    second.put('clubPlayers/outro', { ...nunosCard, accountStatus: 'local' });
    expect(second.call('nuno', 'claimExistingClubProfiles').conflicts).toHaveLength(2);
    expect(second.fields('clubPlayers/outro')).not.toHaveProperty('userId');

    const coded = openWorld();
    invited(coded);
    const look = () => coded.call('', 'lookUpClubInviteCode', { code: 'TVO-AB12C' }).status;
    expect(look()).toBe('pending');
    coded.put(cardOf('nuno'), { accountStatus: 'disabled' });
    expect(look()).toBe('revoked');
  });

  it.each([
    ['a child whose card has the same address', { displayName: 'Marta Lima', createdAt: '2026-01-05' }],
    ['a player whose card was entered twice', {}],
  ])('doesn’t keep out %s', (_, fields) => {
    const open = openWorld();
    open.put('clubPlayers/other', { ...nunosCard, ...fields, accountStatus: 'disabled' });
    expect(open.fields('rights/nuno')).toMatchObject({ disabledClubIds: [clubId] });
    invited(open);
    open.call('nuno', 'refreshMyClubAccess');
    open.call('nuno', 'acceptDirectClubInvite', { inviteId: 'i' });
    expect(open.fields('rights/nuno')).toMatchObject({ disabledClubIds: [], clubIds: [clubId] });
  });

  it('gets no more notifications from the club', () => {
    const open = openWorld();
    const { call, fields, put, world } = open;
    call('bruno', 'createFriendlyMatch', game);
    for (const uid of ['ana', 'carla']) call(uid, 'toggleFriendlyMatchParticipation', friendlyMatch(open));
    call('ana', 'requestTrainingGroupJoin', { clubId, groupId });
    put(cardOf('ana'), { accountStatus: 'disabled' });
    const request = `clubAccounts/${clubId}/trainingJoinRequests/${groupId}__ana`;
    expect(fields(request)).toMatchObject({ status: 'pending', accountDisabled: true });
    call('bruno', 'cancelFriendlyMatch', friendlyMatch(open));
    call('olga', 'resolveTrainingJoinRequest', { clubId, requestId: `${groupId}__ana`, decision: 'rejected' });
    const kindsOf = (uid: string) =>
      world.documents.list(`userNotifications/${uid}/items`).map(({ fields }) => fields['kind']);
    expect(kindsOf('carla')).toContain('open_match_cancelled');
    expect(kindsOf('ana')).toEqual(['open_match_created']);
  });

  it('stays disabled after changing the address, until the club enables the card', () => {
    const { call, fields, put, world } = openWorld();
    put(cardOf('rita'), { clubId, normalizedEmail: 'rita@clube.test', accountStatus: 'disabled' });
    world.accounts.get('rita')!.email = 'outra@clube.test';
    call('rita', 'refreshMyClubAccess');
    expect(fields('rights/rita')).toMatchObject({ runsClubIds: [], disabledClubIds: [clubId] });
    put(cardOf('rita'), { accountStatus: 'invited' });
    expect(fields('rights/rita')).toMatchObject({ runsClubIds: [clubId], disabledClubIds: [] });
  });

  it('is disabled from the first sign-in if the card was disabled before', () => {
    const { call, fields, put, world } = openWorld();
    const nuno = world.accounts.get('nuno')!;
    nuno.emailVerified = false;
    put(cardOf('nuno'), { ...nunosCard, accountStatus: 'disabled' });
    expect(fields(`userClubAccess/nuno/clubs/${clubId}`)).toBeUndefined();
    nuno.emailVerified = true;
    call('nuno', 'refreshMyClubAccess');
    expect(fields(`userClubAccess/nuno/clubs/${clubId}`)).toMatchObject({ status: 'disabled', ownerName: 'Olga Dias' });
  });

  it('can still access the club as platform support', () => {
    const { call, put } = openWorld();
    put(cardOf('plataforma'), { clubId, userId: 'plataforma', accountStatus: 'disabled' });
    const enter = () => call('plataforma', 'updateClubJoinSettings', { clubId, enabled: true });
    expect(enter).toThrow(self);
    call('plataforma', 'platformStartSupportSession', { clubId, reason: 'Pedido do clube' });
    enter();
  });
});
