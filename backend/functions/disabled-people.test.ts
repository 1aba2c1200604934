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
interface Door {
  readonly who: string;
  /** What stands there before the club disables the person. */
  readonly lay?: (world: World) => void;
  readonly opens: (world: World) => unknown;
  readonly says: string;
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
/** Another card with the same address, to which an invite lies about. */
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

/** Every way by which a server function lets somebody in, gives them a place, or writes to them. */
const doors: Readonly<Record<string, Door>> = {
  'asks for a place in a class': {
    who: 'ana',
    opens: ({ call }) => call('ana', 'requestTrainingGroupJoin', { clubId, groupId }),
    says: self,
  },
  'has asked for a place in a class, and is accepted': {
    who: 'ana',
    lay: ({ call }) => call('ana', 'requestTrainingGroupJoin', { clubId, groupId }),
    opens: ({ call }) =>
      call('olga', 'resolveTrainingJoinRequest', { clubId, requestId: `${groupId}__ana`, decision: 'accepted' }),
    says: other,
  },
  'is put into a class': {
    who: 'ana',
    opens: ({ call }) => call('olga', 'addTrainingGroupParticipant', { clubId, groupId, userId: 'ana' }),
    says: other,
  },
  'announces an open game': {
    who: 'ana',
    opens: ({ call }) => call('ana', 'createFriendlyMatch', game),
    says: self,
  },
  'joins an open game': {
    who: 'ana',
    lay: ({ call }) => call('bruno', 'createFriendlyMatch', game),
    opens: (world) => world.call('ana', 'toggleFriendlyMatchParticipation', friendlyMatch(world)),
    says: self,
  },
  'asks to join the club': {
    who: 'nuno',
    lay: layCard,
    opens: ({ call }) => call('nuno', 'requestClubJoin', { clubId }),
    says: self,
  },
  'has asked to join the club, and is accepted': {
    who: 'nuno',
    lay: (world) => {
      world.call('nuno', 'requestClubJoin', { clubId });
      layCard(world);
    },
    opens: ({ call }) =>
      call('olga', 'resolveClubJoinRequest', {
        requestId: `${clubId}__nuno`,
        decision: 'accepted',
        resolutionMode: 'associate',
        playerId: `${clubId}__player__nuno`,
      }),
    says: 'A ficha desta pessoa está desativada.',
  },
  'accepts an invite from before': {
    who: 'nuno',
    lay: invited,
    opens: ({ call }) => call('nuno', 'acceptDirectClubInvite', { inviteId: 'i' }),
    says: self,
  },
  'accepts an invite for a second card': {
    who: 'nuno',
    lay: laySecondCard,
    opens: ({ call }) => call('nuno', 'acceptDirectClubInvite', { inviteId: 'i' }),
    says: self,
  },
  'is mailed the invite again': {
    who: 'nuno',
    lay: invited,
    opens: ({ call }) => call('olga', 'sendClubInviteEmail', { inviteId: 'i' }),
    says: other,
  },
  'goes on as an admin': {
    who: 'rita',
    lay: ({ put }) => put(cardOf('rita'), { clubId, userId: 'rita', accountStatus: 'active' }),
    opens: ({ call }) => call('rita', 'updateClubJoinSettings', { clubId, enabled: true }),
    says: self,
  },
  'goes on as the admin of a league': {
    who: 'rita',
    lay: ({ put }) => put(cardOf('rita'), { clubId, userId: 'rita', accountStatus: 'active' }),
    opens: ({ call }) => call('rita', 'createFriendlyMatch', { ...game, type: 'event' }),
    says: self,
  },
  'goes on as an admin whom the card knows by the address alone': {
    who: 'rita',
    lay: ({ put }) => put(cardOf('rita'), { clubId, normalizedEmail: 'rita@clube.test', accountStatus: 'invited' }),
    opens: ({ call }) => call('rita', 'updateClubJoinSettings', { clubId, enabled: true }),
    says: self,
  },
};

describe('somebody whom the club has disabled', () => {
  it.each(Object.entries(doors))('%s: in vain, and reads why', (_, { who, lay, opens, says }) => {
    const open = openWorld();
    lay?.(open);
    open.put(cardOf(who), { accountStatus: 'disabled' });
    const { version } = open.world.documents;
    expect(() => opens(open)).toThrow(says);
    expect(open.world.documents.version).toBe(version);
    expect(open.fields(`rights/${who}`)).toMatchObject({ disabledClubIds: [clubId], clubIds: [], leagueIds: [] });

    const enabled = openWorld();
    lay?.(enabled);
    opens(enabled);
  });

  it('gets no second card by its address, and finds an invite’s code ended', () => {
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

  it('is told nothing any more of what goes on there', () => {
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

  it('stays out with another address, until the club enables the card', () => {
    const { call, fields, put, world } = openWorld();
    put(cardOf('rita'), { clubId, normalizedEmail: 'rita@clube.test', accountStatus: 'disabled' });
    world.accounts.get('rita')!.email = 'outra@clube.test';
    call('rita', 'refreshMyClubAccess');
    expect(fields('rights/rita')).toMatchObject({ runsClubIds: [], disabledClubIds: [clubId] });
    put(cardOf('rita'), { accountStatus: 'invited' });
    expect(fields('rights/rita')).toMatchObject({ runsClubIds: [clubId], disabledClubIds: [] });
  });

  it('is kept out from the first sign-in, if the account is younger than the decision', () => {
    const { call, fields, put, world } = openWorld();
    const nuno = world.accounts.get('nuno')!;
    nuno.emailVerified = false;
    put(cardOf('nuno'), { ...nunosCard, accountStatus: 'disabled' });
    expect(fields(`userClubAccess/nuno/clubs/${clubId}`)).toBeUndefined();
    nuno.emailVerified = true;
    call('nuno', 'refreshMyClubAccess');
    expect(fields(`userClubAccess/nuno/clubs/${clubId}`)).toMatchObject({ status: 'disabled', ownerName: 'Olga Dias' });
  });

  it('may still be the platform’s support for an hour, which is not the club’s to give', () => {
    const { call, put } = openWorld();
    put(cardOf('plataforma'), { clubId, userId: 'plataforma', accountStatus: 'disabled' });
    const enter = () => call('plataforma', 'updateClubJoinSettings', { clubId, enabled: true });
    expect(enter).toThrow(self);
    call('plataforma', 'platformStartSupportSession', { clubId, reason: 'Pedido do clube' });
    enter();
  });
});
