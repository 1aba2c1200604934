import { mapLeagueAdminDashboardSettings } from './league-admin-dashboard-settings.record';
import { mapLeagueChatSettings } from './league-chat-settings.record';
import { aLeague } from './league.fixture';
import { mapLeague, normalizeLeague, type League } from './league.record';

describe('a league', () => {
  it.each([
    [{ clubAccountId: ' ', clubId: ' c ', accountId: 'd' }, { clubAccountId: 'c' }],
    [{ accountId: 'c' }, { clubAccountId: 'c' }],
    [{ organizationName: 'Clube', ownerClubName: 'Dono' }, { clubName: 'Clube' }],
    [{ clubLogoUrl: '', accountLogoUrl: 'a', organizationLogoUrl: 'b' }, { clubLogoUrl: 'a' }],
    [{ accountLogoStoragePath: 'a' }, { clubLogoStoragePath: 'a' }],
  ])('reads its club from any of its fields: %j', (stored, club) => {
    expect(mapLeague('l', stored)).toMatchObject(club);
  });

  it.each([
    [{}, 'active'],
    [{ active: false }, 'setup_required'],
    [{ active: true, setupStatus: 'half-way' }, 'active'],
    [{ active: false, setupStatus: 'archived' }, 'archived'],
  ])('stored as %j has the status %s', (stored, setupStatus) => {
    expect(mapLeague('l', stored).setupStatus).toBe(setupStatus);
  });

  it('has two courts by default, and default names for unnamed courts', () => {
    const courtsOf = (courts?: unknown) => mapLeague('l', { structureSettings: { courts } }).structureSettings.courts;
    expect(courtsOf().map(({ name }) => name)).toEqual(['Court 1', 'Court 2']);
    expect(courtsOf([])).toEqual([]);
    expect(courtsOf([{ name: 'Campo 1', order: 5 }, 'x'])).toEqual([
      { id: 'court-1', name: 'Campo 1', active: true, order: 5 },
      { id: 'court-2', name: 'Court 2', active: true, order: 2 },
    ]);
  });

  it('has each court and each rule once, and distinguishes those with the same id', () => {
    const one = { id: 'a', name: 'Campo 1', active: true, order: 1 };
    const bonus = { id: 'b', name: 'Bónus', pointsDelta: 1 };
    const stored = {
      courts: [one, { ...one, order: 2 }, { ...one, name: 'Campo 2' }],
      adjustmentRules: [bonus, bonus],
    };
    const { courts, adjustmentRules } = mapLeague('l', { structureSettings: stored }).structureSettings;
    expect(courts.map(({ id, name }) => [id, name])).toEqual([
      ['a', 'Campo 1'],
      ['a-2', 'Campo 2'],
    ]);
    expect(adjustmentRules).toHaveLength(1);
  });

  it('plays on Tuesdays and Thursdays by default', () => {
    const daysOf = (preferredDaysOfWeek: unknown) =>
      mapLeague('l', { structureSettings: { scheduling: { preferredDaysOfWeek } } }).structureSettings.scheduling
        .preferredDaysOfWeek;
    expect(daysOf([])).toEqual([2, 4]);
    expect(daysOf([9, '3'])).toEqual([9]);
  });

  it('keeps its start date when it is normalized', () => {
    const stored = { structureSettings: { scheduling: { startDate: '2026-02-03' } } };
    expect(normalizeLeague(mapLeague('l', stored)).structureSettings.scheduling.startDate).toBe('2026-02-03');
  });

  it('corrects invalid numbers in the scheduling preferences of the next season', () => {
    const stored = [{ divisionOrder: -3 }, null, { divisionOrder: '2.5', preferredDaysOfWeek: [1, '3', 7, 2.5, null] }];
    expect(mapLeague('l', { nextSeasonDivisionSchedulingPreferences: stored })).toMatchObject({
      nextSeasonDivisionSchedulingPreferences: [
        { divisionOrder: 1, preferredDaysOfWeek: [] },
        { divisionOrder: 3, preferredDaysOfWeek: [1, 3] },
      ],
    });
  });

  it.each([
    [1, 1],
    [2, 3],
    [4, 5],
    [9, 5],
    [0, 3],
    [undefined, 3],
  ])('with %s sets per match plays up to %i, so that a match has a winner', (setsPerMatch, expected) => {
    expect(mapLeague('l', { structureSettings: { setsPerMatch } }).structureSettings.setsPerMatch).toBe(expected);
  });

  it('gets defaults for missing settings', () => {
    const incomplete = { ...aLeague(), setupStatus: undefined, structureSettings: { setsPerMatch: 1, courts: null } };
    const league = normalizeLeague(incomplete as unknown as League);
    expect(league.setupStatus).toBe('active');
    expect(league.structureSettings).toMatchObject({ setsPerMatch: 1, playersPerDivision: 8 });
    expect(league.structureSettings.courts).toHaveLength(2);
  });
});

describe('chat settings', () => {
  it.each([
    [0.4, 1],
    [4.6, 5],
    [25, 20],
    [0, 5],
    [-5, 5],
    ['9', 5],
  ])('read a size limit of %j MB as %d', (stored, limit) => {
    expect(mapLeagueChatSettings({ imageMaxSizeMb: stored }).imageMaxSizeMb).toBe(limit);
  });

  it('normalize lists and drop duplicates', () => {
    const emojis = Array.from({ length: 60 }, (_, index) => `:${index}:`);
    const settings = mapLeagueChatSettings({
      allowedImageMimeTypes: [' IMAGE/PNG ', 'image/png', ''],
      allowedDocumentMimeTypes: [' '],
      customEmojis: ['123456789', ' :0: ', ...emojis],
    });
    expect(settings.allowedImageMimeTypes).toEqual(['image/png']);
    expect(settings.allowedDocumentMimeTypes).toEqual(['application/pdf']);
    expect(settings.customEmojis).toEqual(emojis.slice(0, 48));
  });
});

it('dashboard permissions are booleans', () => {
  expect(mapLeagueAdminDashboardSettings([])).toBeUndefined();
  expect(mapLeagueAdminDashboardSettings({ sections: { players: false, chat: 'true' } })).toMatchObject({
    sections: { players: false },
    actions: {},
  });
});
