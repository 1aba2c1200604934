import type { ClubAccountMember } from '../../core/data/clubs/club-account.record';
import { aClubPlayer } from '../../core/data/people/club-player.fixture';
import type { ClubPlayerAccountStatus } from '../../core/data/people/club-player.record';
import {
  buildActiveAccountDirectory,
  buildCandidates,
  buildLeagueAdmins,
  type AdminScene,
} from './league-admins.rules';

const admin = (userId: string, fields: Partial<ClubAccountMember> = {}): ClubAccountMember => ({
  clubId: 'clube',
  userId,
  role: 'club_admin',
  status: 'active',
  ...fields,
});
const scene: AdminScene = {
  ownerUserId: ' olga ',
  members: [],
  profiles: new Map([['olga', { id: 'olga', name: 'Olga', email: 'olga@x.test' }]]),
  accounts: [],
  disabled: new Set(['zé', 'olga']),
  roster: [],
  currentUser: { id: 'olga', name: 'Olga', email: 'Olga@x.test' },
};

it('lists the owner once, and only active admins', () => {
  const members = [
    admin('olga'),
    admin('zé', { invitedEmail: 'ze@x.test' }),
    admin('a', { status: 'invited' }),
    admin('b', { role: 'member' }),
    admin('alguém'),
  ];
  expect(buildLeagueAdmins({ ...scene, members })).toMatchObject([
    { userId: 'alguém', role: 'league_admin', email: undefined, isOrphan: true, isDisabled: false },
    { userId: 'olga', role: 'super_admin', isCurrentUser: true, isOrphan: false, isDisabled: false },
    { userId: 'zé', role: 'league_admin', email: 'ze@x.test', isOrphan: true, isDisabled: true },
  ]);
});

it('offers each account once, but not the second account of an admin', () => {
  const player = (id: string, userId: string, email: string, accountStatus: ClubPlayerAccountStatus = 'active') =>
    aClubPlayer({ id, userId, email, accountStatus, displayName: id });
  const accounts = buildActiveAccountDirectory(
    [
      player('Ana', 'ana', 'ana@x.test'),
      player('Ana 2', 'ana-2', ' ANA@x.test '),
      player('Local', 'local-player-1', 'local@x.test'),
      player('Sem email', 'sem', ''),
      player('Olga', 'olga-2', 'OLGA@x.test'),
      player('Zé', 'ze-2', 'Ze@x.test'),
      player('Rui', 'rui', 'rui@x.test'),
      player('Rui 2', 'rui', 'rui-2@x.test', 'disabled'),
    ],
    new Map(),
  );
  const admins = buildLeagueAdmins({ ...scene, members: [admin('ze', { invitedEmail: 'ze@x.test' })], accounts });
  expect(buildCandidates(accounts, admins, scene.currentUser).map(({ userId }) => userId)).toEqual(['ana-2']);
});
