/** The demo league that shows the app to English speakers. */
const englishLeagueId = 'liga-corvel';

const portuguese = { season: 'Época', division: 'Divisão', round: 'Jornada', player: 'Jogador' };
const english: typeof portuguese = { season: 'Season', division: 'Division', round: 'Round', player: 'Player' };

/** "Divisão 2", as the league's records are named until somebody gives them a name. */
export const numberedName = (leagueId: string, kind: keyof typeof portuguese, number: number): string =>
  `${(leagueId === englishLeagueId ? english : portuguese)[kind]} ${number}`;
