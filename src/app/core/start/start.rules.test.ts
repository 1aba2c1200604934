import type { User } from 'firebase/auth';

import type { UserProfile } from '../data/people/user-profile.record';
import { demoLeagues } from '../selection/demo-leagues';
import { pickPreferredLeague } from './club-and-league-context';
import { isPlatformAdminHost, platformAddress } from './platform-context';
import { runWithProfileBootstrapRetry } from './profile-bootstrap-retry';

describe('preferred league', () => {
  const league = (id: string, active = true) => ({ ...demoLeagues[0]!, id, active });

  it.each([
    [['a', 'b'], 'b', 'b'],
    [['off', 'b'], 'gone', 'b'],
    [['off', 'off2'], 'gone', 'off'],
    [[], 'gone', undefined],
  ])('of %j, with "%s" preferred, is %s', (ids, preferred, expected) => {
    const leagues = ids.map((id) => league(id, !id.startsWith('off')));
    expect(pickPreferredLeague(leagues, preferred)?.id).toBe(expected);
  });
});

describe('platform host', () => {
  it.each([
    ['ADMIN.localhost', true],
    ['tovalo-admin.web.app', true],
    ['app.tovalo.example', false],
    ['administration.example', false],
  ])('%s: %s', (host, expected) => {
    expect(isPlatformAdminHost(host)).toBe(expected);
  });

  it.each([
    [['admin.club.test', 'other.test'], 'https://admin.club.test/platform/clubs'],
    [['admin.tovalo.example', 'other.test'], '/platform/clubs'],
    [[], '/platform/clubs'],
  ])('with %j, support sessions end at %s', (hosts, address) => {
    expect(platformAddress('/platform/clubs', hosts)).toBe(address);
  });
});

describe('profile after a sign-in', () => {
  const user = { uid: 'ana' } as User;
  const profile = { id: 'ana' } as UserProfile;
  const tooEarly = Object.assign(new Error('Missing or insufficient permissions.'), { code: 'permission-denied' });

  it('is read again until the database accepts the new token', async () => {
    const bootstrap = vi
      .fn()
      .mockRejectedValueOnce(tooEarly)
      .mockRejectedValueOnce(tooEarly)
      .mockResolvedValue(profile);
    const refresh = vi.fn(async (current: User) => current);
    expect(await runWithProfileBootstrapRetry(user, bootstrap, refresh, [1, 1])).toBe(profile);
    expect(refresh).toHaveBeenCalledTimes(2);
  });

  it.each([
    ['the third failure', tooEarly, 3],
    ['an error that a retry does not solve', Object.assign(new Error('No such thing'), { code: 'not-found' }), 1],
  ])('fails after %s', async (_what, error, calls) => {
    const bootstrap = vi.fn().mockRejectedValue(error);
    await expect(runWithProfileBootstrapRetry(user, bootstrap, async () => user, [1, 1])).rejects.toBe(error);
    expect(bootstrap).toHaveBeenCalledTimes(calls);
  });
});
