/** The id of the English demo league. All other leagues get Portuguese names. */
const englishLeagueId = 'liga-corvel';

const portuguese = { season: 'Época', division: 'Divisão', round: 'Jornada', player: 'Jogador' };
const english: typeof portuguese = { season: 'Season', division: 'Division', round: 'Round', player: 'Player' };

/** The default name of a record, such as "Divisão 2". */
export const numberedName = (leagueId: string, kind: keyof typeof portuguese, number: number): string =>
  `${(leagueId === englishLeagueId ? english : portuguese)[kind]} ${number}`;
