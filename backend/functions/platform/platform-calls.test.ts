import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

import { uidOfCustomToken } from '../../accounts/tokens';
import { Timestamp } from '../../documents/values';
import { openWorld } from '../calls.fixture';

const admin = 'plataforma';
const clube = { clubId: 'clube-selvane' };

describe('platform functions', () => {
  it('are only for platform staff', () => {
    const { refuses } = openWorld();
    const calls = [
      'platformListClubs',
      'platformCreateClub',
      'platformSetClubStatus',
      'platformDeleteEmptyClub',
      'platformStartSupportSession',
      'platformGetSupportSession',
      'platformEndSupportSession',
    ];
    for (const name of calls) {
      refuses('unauthenticated', [''], name);
      refuses('permission-denied', ['olga', 'ana'], name);
    }
  });

  it('create a club for a new owner, and mail the owner about it', () => {
    const { world, call, fields, put, refuses } = openWorld();
    const club = { name: 'Clube Azul', slug: 'clube-azul', ownerDisplayName: 'Rui Paz', ownerEmail: 'Rui@azul.test' };
    expect(call(admin, 'platformCreateClub', club)).toEqual({
      ownerNeedsPasswordSetup: true,
      ownerEmail: 'rui@azul.test',
    });
    const owner = world.accounts.findByEmail('rui@azul.test')?.uid;
    expect(fields(`userClubAccess/${owner}/clubs/clube-azul`)).toMatchObject({ role: 'club_owner', status: 'active' });
    const listed = call(admin, 'platformListClubs').clubs.find(({ id }: { id: string }) => id === 'clube-azul');
    expect(listed).toMatchObject({ ownerDisplayName: 'Rui Paz', ownerHasSignedIn: false, leagueCount: 0 });
    call('', 'sendBrandedPasswordResetEmail', { email: 'rui@azul.test' });
    expect(world.mails.at(-1)?.letter?.subject).toBe('Clube Azul já está na Tovalo');
    put(`users/${owner}`, { language: 'en-GB' });
    call('', 'sendBrandedPasswordResetEmail', { email: 'rui@azul.test' });
    expect(world.mails.at(-1)?.letter?.subject).toBe('Set your password · Clube Azul');

    refuses('already-exists', [admin], 'platformCreateClub', club);
    call(admin, 'platformCreateClub', {
      ...club,
      slug: 'clube-rosa',
      name: 'Clube Rosa',
      ownerEmail: 'ana@clube.test',
    });
    expect(world.mails.at(-1)).toMatchObject({
      to: 'ana@clube.test',
      letter: { subject: 'Clube Rosa já está na Tovalo' },
    });
    refuses('invalid-argument', [admin], 'platformCreateClub', { ...club, slug: '../x' });
  });

  it('give a club to an existing account only when its address is verified', () => {
    const { world, call, fields } = openWorld();
    const { uid } = world.accounts.create({ email: 'rui@azul.test', password: 'quickest' });
    const club = { name: 'Clube Azul', slug: 'clube-azul', ownerDisplayName: 'Rui Paz', ownerEmail: 'rui@azul.test' };
    expect(call(admin, 'platformCreateClub', club)).toEqual({
      ownerNeedsPasswordSetup: true,
      ownerEmail: 'rui@azul.test',
    });
    call(uid, 'claimExistingClubProfiles');
    expect(fields(`userClubAccess/${uid}/clubs/clube-azul`)).toBeUndefined();
    const listed = call(admin, 'platformListClubs').clubs.find(({ id }: { id: string }) => id === 'clube-azul');
    expect(listed).toMatchObject({ ownerEmail: 'rui@azul.test', ownerHasSignedIn: false });

    world.accounts.get(uid)!.emailVerified = true;
    call(uid, 'claimExistingClubProfiles');
    expect(fields(`userClubAccess/${uid}/clubs/clube-azul`)).toMatchObject({ role: 'club_owner' });
  });

  it('delete a club only if it is suspended, empty and confirmed by name', () => {
    const { world, call, fields, put, refuses } = openWorld();
    const named = { ...clube, confirmation: 'clube-selvane' };
    refuses('failed-precondition', [admin], 'platformDeleteEmptyClub', named);
    call(admin, 'platformSetClubStatus', { ...clube, status: 'suspended' });
    expect(fields('userClubAccess/sofia/clubs/clube-selvane')).toMatchObject({ status: 'suspended' });
    refuses('failed-precondition', [admin], 'platformDeleteEmptyClub', { ...clube, confirmation: 'Clube-Selvane' });
    const listed = () => call(admin, 'platformListClubs').clubs.find(({ id }: { id: string }) => id === clube.clubId);
    put('clubPlayers/last', clube);
    expect(listed()).toMatchObject({ leagueCount: 0, playerCount: 1 });
    refuses('failed-precondition', [admin], 'platformDeleteEmptyClub', named);
    // A merged card is no player.
    put('clubPlayers/last', { accountStatus: 'merged' });
    expect(listed()).toMatchObject({ playerCount: 0 });

    const request = { ...clube, userId: 'ana', status: 'pending' };
    put('clubJoinRequests/r', request);
    put('clubAccounts/clube-selvane/trainingJoinRequests/r', request);
    put('clubInvites/i', { ...clube, email: 'ana@clube.test' });
    put('clubAccounts/clube-selvane/settings/adminDashboard', { sections: {} });
    call(admin, 'platformDeleteEmptyClub', named);
    expect(fields('userClubAccess/sofia/clubs/clube-selvane')).toBeUndefined();
    const left = world.documents
      .all()
      .filter((one) => JSON.stringify([one.path, one.fields]).includes('clube-selvane'));
    // Only inbox items are left.
    expect(left.filter(({ path }) => !path.startsWith('userNotifications/'))).toEqual([]);

    call(admin, 'platformSetClubStatus', { clubId: 'clube-marlume', status: 'suspended' });
    refuses('failed-precondition', [admin], 'platformDeleteEmptyClub', {
      clubId: 'clube-marlume',
      confirmation: 'clube-marlume',
    });
    refuses('failed-precondition', ['olga'], 'updateClubJoinSettings', { clubId: 'clube-marlume', enabled: false });
  });
});

describe('support sessions', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  const start = () => {
    const opened = openWorld();
    const { session, handoffCode } = opened.call(admin, 'platformStartSupportSession', { ...clube, reason: 'Ajuda' });
    return { ...opened, session, redemption: { sessionId: session.id, handoffCode } };
  };

  it('open with a code that works once and is not stored', () => {
    const { world, call, fields, refuses, session, redemption } = start();
    expect(JSON.stringify(fields(`platformSupportSessions/${session.id}`))).not.toContain(redemption.handoffCode);
    refuses('permission-denied', [''], 'platformRedeemSupportSession', { ...redemption, handoffCode: 'guess' });
    const { customToken } = call('', 'platformRedeemSupportSession', redemption);
    expect(uidOfCustomToken(world, customToken)).toBe(admin);
    refuses('permission-denied', [''], 'platformRedeemSupportSession', redemption);
    // The session gives admin rights in this club only.
    call(admin, 'updateClubJoinSettings', { ...clube, enabled: false });
    refuses('permission-denied', [admin], 'updateClubJoinSettings', { clubId: 'clube-marlume', enabled: false });
  });

  it('end manually or after an hour', () => {
    const { world, call, fields, refuses, session, redemption } = start();
    const { sessionId } = redemption;
    world.accounts.create({
      uid: 'outra',
      email: 'outra@clube.test',
      claims: { platformRole: 'platform_super_admin' },
    });
    refuses('permission-denied', ['outra'], 'platformGetSupportSession', { sessionId });
    refuses('not-found', [admin], 'platformGetSupportSession', { sessionId: 'none' });
    expect(call(admin, 'platformGetSupportSession', { sessionId }).session).toEqual(session);

    vi.advanceTimersByTime(6 * 60_000);
    refuses('permission-denied', [''], 'platformRedeemSupportSession', redemption);
    vi.advanceTimersByTime(55 * 60_000);
    refuses('deadline-exceeded', [admin], 'platformEndSupportSession', { sessionId });
    refuses('permission-denied', [admin], 'updateClubJoinSettings', { ...clube, enabled: false });

    const { session: next } = call(admin, 'platformStartSupportSession', { ...clube, reason: 'Ajuda' });
    expect(fields(`rights/${admin}`).supportsUntil).toEqual(Timestamp.at(new Date(next.expiresAt)));
    call(admin, 'platformEndSupportSession', { sessionId: next.id });
    refuses('failed-precondition', [admin], 'platformGetSupportSession', { sessionId: next.id });
  });
});
