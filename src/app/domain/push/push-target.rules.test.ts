import { parsePushNotificationTarget } from './push-target.rules';
import { hashPushToken } from './push-token-id';

const mention = {
  kind: 'mention',
  category: 'chat',
  targetType: 'chat',
  userId: 'ana',
  leagueId: 'liga',
  channelId: 'geral',
  messageId: 'm1',
};
const lesson = {
  kind: 'aula',
  category: 'admin',
  targetType: 'training',
  userId: 'ana',
  clubId: 'clube',
  groupId: 't1',
};

describe('the target of a push', () => {
  it.each<[string, object, object]>([
    ['a message', mention, mention],
    [
      'a match',
      { ...mention, targetType: 'match', divisionId: 'd1', matchId: 'j1' },
      { divisionId: 'd1', matchId: 'j1' },
    ],
    ['the admin area', { ...mention, targetType: 'admin', channelId: ' ' }, { targetType: 'admin' }],
    ['the admin area of a club', { ...lesson, targetType: 'admin' }, { leagueId: '', clubId: 'clube' }],
    ['a class', lesson, { ...lesson, leagueId: '' }],
    [
      'the requests for classes',
      { ...lesson, targetType: 'training_admin', groupId: 7 },
      { targetType: 'training_admin' },
    ],
    [
      'cut to the maximum length',
      { ...mention, kind: 'k'.repeat(100), userId: ' ana ' },
      { kind: 'k'.repeat(80), userId: 'ana' },
    ],
    ['whole, with a long message id', { ...mention, messageId: 'm'.repeat(211) }, { messageId: 'm'.repeat(211) }],
  ])('is %s', (_what, data, expected) => {
    expect(parsePushNotificationTarget(data)).toMatchObject(expected);
  });

  it('has no unknown or empty fields', () => {
    const { channelId: _, ...sent } = { ...mention, targetType: 'admin', requestId: '', secret: 'x' };
    const { secret: _unknown, requestId: _empty, ...target } = sent;
    expect(parsePushNotificationTarget(sent)).toEqual(target);
  });

  it.each<[string, unknown]>([
    ['nothing', undefined],
    ['a list', [mention]],
    ['a message without its id', { ...mention, messageId: '' }],
    ['a match without its division', { ...mention, targetType: 'match', matchId: 'j1' }],
    ['a class without its club', { ...lesson, clubId: undefined, leagueId: 'liga' }],
    ['an unknown category', { ...lesson, category: 'training' }],
    ['an unknown type', { ...mention, targetType: 'home' }],
    ['no kind', { ...mention, kind: ' ' }],
    ['no user', { ...mention, userId: 7 }],
    ['neither league nor club', { ...mention, leagueId: '' }],
  ])('cannot be read from %s', (_what, data) => {
    expect(parsePushNotificationTarget(data)).toBeNull();
  });
});

describe('the id of a push token', () => {
  afterEach(() => vi.unstubAllGlobals());

  it('is its SHA-256 digest, or a simple hash if digests are not available', async () => {
    expect(await hashPushToken(' abc ')).toBe('ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad');
    vi.stubGlobal('crypto', {});
    expect(await hashPushToken('abc')).toBe('fallback-1a47e90b-823ec10f');
  });
});
