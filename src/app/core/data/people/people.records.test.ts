import { mapAdminAuditLog } from '../clubs/admin-audit-log.record';
import { mapClubAccount, mapClubAccountMember, mapUserClubAccess } from '../clubs/club-account.record';
import { mapClubInvite, normalizeClubInviteShortCode } from '../clubs/club-invite.record';
import { mapClubPlayer, mapClubPlayerLeagueMembership } from './club-player.record';
import { mapUserProfile } from './user-profile.record';

describe('people', () => {
  it.each([
    ['joao.silva@clube.test', 'Joao Silva'],
    ['first_second-third@clube.test', 'First Second Third'],
    ['élia..sá2@clube.test', 'Élia Sá2'],
    ['', ''],
  ])('get their name from the address %j if they have none', (email, name) => {
    expect(mapUserProfile('u', { name: '  ', email }).name).toBe(name);
  });

  it('keep the language of an older profile', () => {
    expect(mapUserProfile('u', { defaultLanguage: 'en-GB' }).language).toBe('en-GB');
    expect(mapUserProfile('u', { language: 'fr', defaultLanguage: 'en-GB' }).language).toBe('fr');
  });

  it('get all notifications by default', () => {
    const settings = mapUserProfile('u', { notificationSettings: { chatEnabled: 'false', matchEnabled: false } });
    expect(settings.notificationSettings).toEqual({
      pushEnabled: true,
      chatEnabled: true,
      matchEnabled: false,
      adminEnabled: true,
    });
  });

  it('have a default gender in their profile, but not on their card', () => {
    expect(mapUserProfile('u', { gender: 'other' }).gender).toBe('male');
    expect(mapClubPlayer('c', { gender: 'other' }).gender).toBeUndefined();
  });

  it('have a normalized e-mail address on cards and invites', () => {
    expect(mapClubPlayer('c', { email: ' Ana@Clube.test ' }).normalizedEmail).toBe('ana@clube.test');
    expect(mapClubPlayer('c', {}).normalizedEmail).toBeUndefined();
    expect(mapClubInvite('i', { email: ' Ana@Clube.test ' }).normalizedEmail).toBe('ana@clube.test');
  });
});

describe('clubs', () => {
  it('use the first logo field that is not empty', () => {
    const club = mapClubAccount('c', { logoUrl: '', clubLogoUrl: '  ', accountLogoUrl: ' https://clube.test/logo ' });
    expect(club.logoUrl).toBe('https://clube.test/logo');
  });

  it('treat members without a status as disabled, and entries in the list of clubs as active', () => {
    expect(mapClubAccountMember('c', 'ana', {})).toMatchObject({ clubId: 'c', userId: 'ana', status: 'disabled' });
    expect(mapUserClubAccess('c', 'ana', {})).toMatchObject({ clubId: 'c', userId: 'ana', status: 'active' });
  });

  it('have players in a division if a division id is stored', () => {
    const placementOf = (stored: object) => mapClubPlayerLeagueMembership('m', { ...stored }).placement;
    expect(placementOf({})).toBeUndefined();
    expect(placementOf({ divisionId: 'd' })).toBe('division');
    expect(placementOf({ divisionId: 'd', placement: 'substitute' })).toBe('substitute');
  });

  it.each([
    [' tvo 4k-7q2', 'TVO-4K7Q2'],
    ['Código: TVO-4K7Q2.', 'TVO-4K7Q2'],
    ['tvo', 'TVO'],
    ['../x', 'X'],
  ])('read the typed invite code %j as %s', (typed, code) => {
    expect(normalizeClubInviteShortCode(typed)).toBe(code);
  });

  it('read only maps as the values before and after a logged change', () => {
    const log = mapAdminAuditLog('l', {
      action: 'club_invite.created',
      entityType: 'clubInvite',
      before: [1],
      after: { a: 1 },
    });
    expect(log).toMatchObject({ action: 'club_invite.created', entityType: 'league', before: null, after: { a: 1 } });
  });
});
