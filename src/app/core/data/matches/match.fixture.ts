import { mapMatch, type Match } from './match.record';

export const aMatch = (fields: Partial<Match> = {}): Match => ({
  ...mapMatch('liga-season-1-division-1-round-1-match-1', {
    seasonId: 'liga-season-1',
    divisionId: 'liga-season-1-division-1',
    roundId: 'liga-season-1-division-1-round-1',
    teamA: { player1Name: 'Ana', player2Name: 'Bruno' },
    teamB: { player1Name: 'Carla', player2Name: 'Duarte' },
  }),
  ...fields,
});
