import {
  getAdminChatCreateTargetLeagueIds,
  getAdminChatEditTargetLeagueIds,
  toggledLeagues,
} from './target-leagues.rules';

const leagues = ['a', 'b', 'c'].map((id) => ({ id, name: id }));

it.each([
  [false, [], ['a'], ['b']],
  [false, ['gone'], ['a'], ['b']],
  [false, ['c'], ['c'], ['c', 'b']],
  [true, ['c'], ['a', 'b', 'c'], ['a', 'b', 'c']],
])('selects leagues, club-wide: %s, chosen: %o', (clubWideAccess, leagueIds, ofNewChannel, ofChannelInB) => {
  expect(getAdminChatCreateTargetLeagueIds({ clubWideAccess, leagueIds }, leagues, 'a')).toEqual(ofNewChannel);
  expect(getAdminChatEditTargetLeagueIds({ clubWideAccess, leagueIds }, leagues, 'b')).toEqual(ofChannelInB);
});

it('keeps the last league of a channel', () => {
  expect(toggledLeagues(['a'], 'a')).toEqual(['a']);
  expect(toggledLeagues(['a', 'b'], 'a')).toEqual(['b']);
});
