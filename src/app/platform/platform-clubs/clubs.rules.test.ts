import type { PlatformClubSummary } from '../../core/rights/platform-admin.service';
import { appOrigin, formatDate, getSupportAppUrl, isCompleteClub, mayDelete, slugify } from './clubs.rules';

const club: PlatformClubSummary = {
  id: 'ribamar',
  name: 'Ribamar',
  slug: 'ribamar',
  status: 'suspended',
  ownerDisplayName: '',
  ownerEmail: '',
  ownerHasSignedIn: false,
  leagueCount: 0,
  playerCount: 0,
  createdAt: '',
};

describe('clubs of the platform', () => {
  it('derive an identifier from the name', () => {
    expect(slugify('Clube Ténis & Padel  Porto')).toBe('clube-tenis-padel-porto');
    expect(slugify('a'.repeat(80))).toHaveLength(64);
  });

  it.each([
    [{}, true],
    [{ name: 'C ' }, false],
    [{ slug: 'c' }, false],
    [{ ownerName: ' O' }, false],
    [{ ownerEmail: 'olga@clube' }, false],
    [{ ownerEmail: 'olga dias@clube.pt' }, false],
  ])('are complete with a name, an identifier and an owner: %j', (fields, complete) => {
    const draft = { name: 'Clube', slug: 'clube', ownerName: 'Olga', ownerEmail: ' olga@clube.pt ' };
    expect(isCompleteClub({ ...draft, ...fields })).toBe(complete);
  });

  it.each([
    [{}, 'ribamar', true],
    [{}, 'Ribamar', false],
    [{ status: 'active' as const }, 'ribamar', false],
    [{ leagueCount: 1 }, 'ribamar', false],
    [{ playerCount: 1 }, 'ribamar', false],
  ])('are deleted only when suspended, empty and named: %j "%s"', (fields, typed, allowed) => {
    expect(mayDelete({ ...club, ...fields }, typed)).toBe(allowed);
  });

  it('show their creation date', () => {
    expect(formatDate('2026-03-05T10:00:00.000Z', 'en-GB')).toBe('05 Mar 2026');
    expect([formatDate('', 'pt-PT'), formatDate('em breve', 'pt-PT')]).toEqual(['—', '—']);
  });

  it('are opened in support on the host of the app', () => {
    const local = appOrigin({ hostname: 'localhost', origin: 'http://localhost:4200' });
    expect(getSupportAppUrl(local, 'a/b', 'c?d')).toBe('http://localhost:4200/support/a%2Fb/c%3Fd');
    expect(appOrigin({ hostname: 'admin.tovalo.example', origin: 'https://admin.tovalo.example' })).toBe(
      'https://app.tovalo.example',
    );
  });
});
