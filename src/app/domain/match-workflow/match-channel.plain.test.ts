import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import { aMatch } from '../../core/data/matches/match.fixture';
import { matchChannelRequest } from './match-channel';

it('lists the substitute of a player who has left the season, and not the player', () => {
  const asked = { id: 's', requestedAt: '2026', scoringMode: 'replaced_player_zero_points' } as const;
  const ana = { replacedPlayerName: 'Ana', origin: 'season_withdrawal', displayPlaceholderName: 'Sub' } as const;
  const match = aMatch({ substitutions: [{ ...asked, ...ana, status: 'assigned', substitutePlayerName: 'Eva' }] });
  const members = ['ana', 'bruno'].map((userId) => aDivisionMember({ userId, displayName: userId }));
  expect(matchChannelRequest(match, members, '')).toMatchObject({
    title: 'Eva / bruno vs Carla / Duarte',
    participantUserIds: ['bruno'],
  });
});
