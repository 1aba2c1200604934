import { mapClubInvite } from '../../../core/data/clubs/club-invite.record';
import { aDivisionMember } from '../../../core/data/competition/division-member.fixture';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { aClubPlayer } from '../../../core/data/people/club-player.fixture';
import type { ClubPlayerLeagueMembership } from '../../../core/data/people/club-player.record';
import { aUserProfile } from '../../../core/data/people/user-profile.fixture';
import { buildClubAccounts } from '../accounts/club-accounts.rules';
import { buildPlayerDirectory, type DirectorySources } from './directory.rules';
import { getPlayerMembershipPlacements, type Competition } from './memberships.rules';

const competition: Competition = {
  leagueNameOf: (id) => ({ verao: 'Liga de Verão', noturna: 'Liga Noturna' })[id] ?? 'Liga',
  activeSeasonOf: (id) => `${id}-season-2`,
  divisionOf: (id) => ({ name: `Divisão ${id.at(-1)}`, order: Number(id.at(-1)) }),
};
const place = (divisionId: string, fields: Partial<DivisionMember> = {}): DivisionMember =>
  aDivisionMember({ id: `${divisionId}/${fields.userId ?? 'ana'}`, divisionId, ...fields });
const membership = (fields: Partial<ClubPlayerLeagueMembership>): ClubPlayerLeagueMembership => ({
  id: 'card__verao',
  clubId: 'clube',
  clubPlayerId: 'card',
  leagueId: 'verao',
  status: 'active',
  joinedAt: '',
  createdAt: '',
  updatedAt: '2026-02-01',
  ...fields,
});
const card = aClubPlayer({ id: 'card', userId: 'ana', displayName: 'Ana Reis', email: 'ana@clube.test' });

const directory = (sources: Partial<DirectorySources>) =>
  buildPlayerDirectory({
    current: [],
    places: [],
    cards: [card],
    leagueMemberships: [],
    profiles: [],
    viewer: undefined,
    ownerUserId: 'olga',
    competition,
    noDivisionLabel: 'Sem divisão',
    ...sources,
  });

describe('the player directory', () => {
  it('shows merged cards, and what still refers to them, as the person with the remaining card', () => {
    const merged = { displayName: 'Ana R.', accountStatus: 'merged' } as const;
    const cards = [
      card,
      aClubPlayer({ ...merged, id: 'twin', mergedIntoPlayerId: 'card' }),
      aClubPlayer({ ...merged, id: 'first', mergedIntoPlayerId: 'twin', userId: 'ana' }),
      aClubPlayer({ ...merged, id: 'ring', mergedIntoPlayerId: 'ring' }),
    ];
    const places = [place('verao-season-2-division-1', { clubPlayerId: 'first', userId: 'local-player-1' })];
    const invites = [mapClubInvite('invite', { playerId: 'twin', status: 'accepted' })];
    const people = directory({ cards, places });
    expect(people).toMatchObject([{ identityKey: 'card', displayName: 'Ana Reis', clubPlayerId: 'card' }]);
    expect(people[0]?.memberships).toHaveLength(1);
    const accounts = buildClubAccounts({ cards, places, invites, profiles: [], viewer: undefined });
    expect(accounts).toMatchObject([{ id: 'card', userId: 'ana', accountStatus: 'active', inviteStatus: 'accepted' }]);
    expect(accounts[0]?.memberships).toHaveLength(1);
  });

  it('lists each person once, even if their records contain different names', () => {
    const places = [
      place('noturna-season-2-division-1', { clubPlayerId: 'card', email: 'old@clube.test' }),
      place('verao-season-2-division-3', { userId: 'ana', displayName: 'Aninhas' }),
      place('verao-season-2-division-2', { clubPlayerId: 'card' }),
      place('verao-season-1-division-1', { userId: 'local-player-1', clubPlayerId: 'card' }),
      place('verao-season-2-division-1', {
        userId: 'season-sub:ana',
        displayName: 'Sub',
        seasonPlaceholder: { kind: 'sub', replacedMemberId: 'm', replacedUserId: 'ana', createdAt: '' },
      }),
    ];
    const profiles = [aUserProfile({ id: 'ana', name: 'Ana', email: 'new@clube.test' })];
    const [ana, ...others] = directory({ places, profiles });
    expect(others).toEqual([]);
    expect(ana).toMatchObject({ displayName: 'Ana Reis', accountUserId: 'ana', leagueStatus: 'active' });
    expect(getPlayerMembershipPlacements(ana!.memberships, competition).map((found) => found.divisionName)).toEqual([
      'Divisão 2',
      'Divisão 3',
      'Divisão 1',
    ]);
  });

  it('offers to disable players, but not the owner or an admin who does not play', () => {
    const owner = aClubPlayer({ id: 'owner', userId: 'olga', displayName: 'Olga Dias' });
    const son = aClubPlayer({ id: 'son', displayName: 'Rui Dias' });
    const profiles = [aUserProfile({ id: 'olga', name: 'Olga Dias' }), aUserProfile({ id: 'rita', name: 'Rita Sá' })];
    const found = directory({ cards: [card, owner, son], profiles });
    expect(found.filter(({ canBeDisabled }) => canBeDisabled).map(({ displayName }) => displayName)).toEqual([
      'Ana Reis',
      'Rui Dias',
    ]);
    expect(directory({ cards: [], profiles }).some(({ canBeDisabled }) => canBeDisabled)).toBe(false);
  });

  it.each<[string, Partial<DivisionMember>[], Partial<ClubPlayerLeagueMembership>[], string]>([
    ['with a place in a division', [{ divisionId: 'verao-season-2-division-1' }], [], 'active'],
    ['with a place in last season', [{ divisionId: 'verao-season-1-division-1' }], [], 'inactive'],
    [
      'who is a substitute',
      [{ divisionId: 'verao-season-2-player-pool', leagueStatus: 'substitute' }],
      [],
      'substitute',
    ],
    ['with only a stored league membership', [], [{ placement: 'division' }], 'active'],
    [
      'outside the league, despite a stored membership',
      [{ divisionId: 'verao-season-2-player-pool', leagueStatus: 'inactive' }],
      [{ placement: 'division' }],
      'inactive',
    ],
    [
      'who was removed after the last change of the place',
      [{ divisionId: 'verao-season-2-division-1', updatedAt: '2026-01-01' }],
      [{ status: 'removed' }],
      'inactive',
    ],
    [
      'who joined again after being removed',
      [{ divisionId: 'verao-season-2-division-1', updatedAt: '2026-03-01' }],
      [{ status: 'removed' }],
      'active',
    ],
  ])('finds the league status of a player %s', (_, places, memberships, leagueStatus) => {
    const [ana] = directory({
      places: places.map((fields, index) =>
        place(fields.divisionId!, { clubPlayerId: 'card', id: `${index}`, ...fields }),
      ),
      leagueMemberships: memberships.map(membership),
    });
    expect(ana?.leagueStatus).toBe(leagueStatus);
  });

  it('lists a disabled player as disabled, even with a place in a division', () => {
    const disabled = { ...card, accountStatus: 'disabled' } as const;
    const places = [place('verao-season-2-division-1', { clubPlayerId: 'card' })];
    expect(directory({ cards: [disabled], places })[0]).toMatchObject({
      leagueStatus: 'disabled',
      isGloballyDisabled: true,
    });
  });
});
