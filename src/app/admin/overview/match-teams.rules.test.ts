import { aMatch } from '../../core/data/matches/match.fixture';
import { matchTeams, twoLetters } from './match-teams.rules';

const match = aMatch({
  teamA: { player1Name: 'joao sá', player2Name: 'Rui' },
  teamB: { player1Name: 'Eva Maria Couto', player2Name: 'Gil Nunes' },
  substitutions: [
    {
      id: 'one',
      status: 'assigned',
      replacedPlayerName: 'Gil Nunes',
      substitutePlayerName: 'Helena Vaz',
      requestedAt: '2026-01-01',
      scoringMode: 'replaced_player_zero_points',
    },
  ],
});

describe('who plays', () => {
  it('finds photos past accents, case and blanks, and takes none that is no picture', () => {
    const players = matchTeams([
      { displayName: 'João  Sá', avatarUrl: ' https://clube.test/joao.png ' },
      { displayName: 'Rui', avatarUrl: 'javascript:alert(1)' },
    ])(match, 'A');
    expect(players[0]).toMatchObject({ shortName: 'joao', initials: '' });
    expect(players[0]?.avatarBackground).toContain('url("https://clube.test/joao.png")');
    expect(players[1]).toMatchObject({ initials: 'RU' });
    expect(players[1]?.avatarBackground).toContain('linear-gradient');
  });

  it('says who comes for somebody else', () => {
    expect(matchTeams([])(match, 'B')).toMatchObject([
      { shortName: 'Eva', initials: 'EM' },
      { name: '(Sub) Helena Vaz', shortName: '(Sub) Helena', initials: 'HV' },
    ]);
  });

  it.each([
    ['Liga de Verão', 'LD'],
    [' élan ', 'ÉL'],
    ['', ''],
  ])('shortens "%s" to "%s"', (name, letters) => expect(twoLetters(name)).toBe(letters));
});
