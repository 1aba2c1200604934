import type { ClubInvite } from '../../../core/data/clubs/club-invite.record';
import { getEffectiveClubInviteStatus, mapClubInvite } from '../../../core/data/clubs/club-invite.record';
import { aClubPlayer } from '../../../core/data/people/club-player.fixture';
import { accountFinder, addressOwners, resolveClubAccountStatus, type AccountHolder } from './account-state.rules';

const anInvite = (fields: Partial<ClubInvite>): ClubInvite => ({
  ...mapClubInvite('convite', { playerId: 'card', email: 'ana@clube.test', createdAt: '2026-01-01T00:00:00.000Z' }),
  ...fields,
});
const past = '2020-01-01T00:00:00.000Z';

it.each([
  [{ status: 'pending', expiresAt: past }, 'expired'],
  [{ status: 'pending', expiresAt: 'soon' }, 'pending'],
  [{ status: 'pending' }, 'pending'],
  [{ status: 'accepted', expiresAt: past }, 'accepted'],
] as const)('an invite stored as %j counts as %s', (invite, status) =>
  expect(getEffectiveClubInviteStatus(invite, new Date())).toBe(status),
);

const ana: AccountHolder = { clubPlayerId: 'card', email: 'ana@clube.test' };

it.each<[string, AccountHolder, Partial<ClubInvite> | undefined, object, string]>([
  ['without an address', { displayName: 'Ana' }, undefined, {}, 'missing_email'],
  ['with an address', ana, undefined, {}, 'ready_to_invite'],
  ['with a pending invite', ana, { status: 'pending' }, {}, 'pending_invite'],
  ['with an expired invite', ana, { status: 'pending', expiresAt: past }, {}, 'expired_invite'],
  ['with an accepted invite but no known account', ana, { status: 'accepted' }, {}, 'accepted_invite'],
  ['with an accepted invite', ana, { status: 'accepted', acceptedByUserId: 'ana' }, {}, 'active'],
  ['with a linked card', ana, undefined, { userId: 'ana' }, 'active'],
  ['whose address belongs to another card', { ...ana, clubPlayerId: 'child' }, undefined, {}, 'missing_email'],
  ['who is disabled', { ...ana, leagueStatus: 'disabled' }, { status: 'pending' }, { userId: 'ana' }, 'disabled'],
])('resolves the account state of a player %s', (_, person, invite, card, state) => {
  const accounts = accountFinder({
    cards: [aClubPlayer({ id: 'card', email: 'ana@clube.test', ...card })],
    invites: invite ? [anInvite(invite)] : [],
  });
  expect(accounts.resolvePlayerAccountState(person)).toBe(state);
});

it('finds the latest invite of a person, not of others with the same address', () => {
  const invites = [
    anInvite({ id: 'old', updatedAt: past }),
    anInvite({ id: 'new' }),
    anInvite({ id: 'other', playerId: 'other', updatedAt: '2030-01-01T00:00:00.000Z' }),
  ];
  const { findClubInviteForPlayerIdentity } = accountFinder({ cards: [], invites });
  expect(findClubInviteForPlayerIdentity(ana)?.id).toBe('new');
});

it('ignores cards without an address', () =>
  expect(addressOwners({ cards: [aClubPlayer()], invites: [] }).size).toBe(0));

it.each([
  ['invited', undefined, 'local'],
  ['invited', 'expired', 'invited'],
  ['local', 'pending', 'invited'],
  ['disabled', 'pending', 'disabled'],
] as const)(
  'a player without an account, stored as %s and with the invite %s, is shown as %s',
  (stored, invite, shown) => expect(resolveClubAccountStatus(stored, false, invite)).toBe(shown),
);
