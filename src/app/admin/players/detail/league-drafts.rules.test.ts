import { aDivisionMember } from '../../../core/data/competition/division-member.fixture';
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { ClubPlayerLeagueMembership } from '../../../core/data/people/club-player.record';
import type { ClubLeagueEditorOption } from '../club/club-leagues.rules';
import type { Competition } from '../people/memberships.rules';
import { buildPlayerLeagueDrafts, isChanged, withParticipation } from './league-drafts.rules';

const season = 'liga-season-2';
const option: ClubLeagueEditorOption = {
  leagueId: 'liga',
  leagueName: 'Liga',
  seasonId: season,
  rosterLocked: false,
  divisions: [1, 2].map((order) => ({ id: `${season}-division-${order}`, name: `Divisão ${order}`, order })),
  isKnown: true,
};
const competition: Competition = {
  leagueNameOf: () => 'Liga',
  activeSeasonOf: () => season,
  divisionOf: () => ({ name: '', order: 1 }),
};
const stored = (fields: Partial<ClubPlayerLeagueMembership>): ClubPlayerLeagueMembership => ({
  id: '',
  clubId: 'clube',
  clubPlayerId: 'card',
  leagueId: 'liga',
  status: 'active',
  placement: 'division',
  joinedAt: '',
  createdAt: '',
  updatedAt: '',
  ...fields,
});

it.each<[string, Partial<DivisionMember> | undefined, Partial<ClubPlayerLeagueMembership> | undefined, string]>([
  [
    'who moved after the membership was stored',
    { divisionId: `${season}-division-2` },
    { divisionId: `${season}-division-1` },
    `division ${season}-division-2`,
  ],
  ['from last season', undefined, { divisionId: 'liga-season-1-division-1', seasonId: 'liga-season-1' }, 'removed '],
  ['with only a stored membership', undefined, { divisionId: `${season}-division-1` }, `division ${season}-division-1`],
  [
    'who is a substitute',
    { divisionId: `${season}-player-pool`, leagueStatus: 'substitute' },
    undefined,
    'substitute ',
  ],
  ['outside the league', { divisionId: `${season}-player-pool`, leagueStatus: 'inactive' }, {}, 'removed '],
])('finds the placement of a player %s', (_, place, membership, placement) => {
  const [draft] = buildPlayerLeagueDrafts(
    [option],
    place ? [aDivisionMember(place)] : [],
    membership ? [stored(membership)] : [],
    competition,
  );
  expect(`${draft?.status} ${draft?.divisionId}`).toBe(placement);
  expect(isChanged(draft!)).toBe(false);
});

it('selects the first division for a player who joins, and sees no change after undoing it', () => {
  const [draft] = buildPlayerLeagueDrafts([option], [], [], competition);
  const joined = withParticipation(draft!, 'division');
  expect([joined.divisionId, isChanged(joined)]).toEqual([`${season}-division-1`, true]);
  expect(isChanged(withParticipation(joined, 'removed'))).toBe(false);
});
