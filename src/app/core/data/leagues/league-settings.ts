import type { InLanguages } from '../../language/app-language';

interface Setting<Value> {
  /** The default, also for documents that lack the setting. */
  readonly usual: Value;
  readonly caption: InLanguages<string>;
}
interface NumberSetting extends Setting<number> {
  readonly smallest: number;
  readonly most?: number;
  /** 1 allows only whole numbers. */
  readonly step: 1 | 0.5;
  /** The only numbers on offer. Others that are stored count as the next higher one. */
  readonly choices?: readonly number[];
}

/** Higher than any real number of divisions. Without a limit, a typing error could freeze a page. */
export const mostDivisions = 100;
/** In minutes. */
export const shortestMatch = 30;
/** The most players with whom a league can be created. The server stores them in one commit, whose size is limited. */
export const mostListedPlayers = 600;
/** The same for a list of players for an existing league. Their ids are longer. */
export const mostImportedPlayers = 500;
/** The longest name or nickname in the list of a new league. The ids of cards contain both. */
export const longestListedName = 200;
/** The most sets of a match that are stored. */
export const mostSets = 5;

const named =
  <Row>() =>
  <Name extends string>(rows: Readonly<Record<Name, Row>>) =>
    rows;

/** The numeric rules of a league. Forms, writes and comparisons use this table, in this order. */
export const leagueNumbers = named<NumberSetting>()({
  divisionsCount: {
    usual: 10,
    smallest: 1,
    most: mostDivisions,
    step: 1,
    caption: { 'pt-PT': 'Número de divisões', 'en-GB': 'Number of divisions', 'es-ES': 'Número de divisiones' },
  },
  playersPerDivision: {
    usual: 8,
    smallest: 1,
    step: 1,
    caption: { 'pt-PT': 'Jogadores por divisão', 'en-GB': 'Players per division', 'es-ES': 'Jugadores por división' },
  },
  roundsPerSeason: {
    usual: 7,
    smallest: 1,
    step: 1,
    caption: { 'pt-PT': 'Jornadas por época', 'en-GB': 'Rounds per season', 'es-ES': 'Jornadas por temporada' },
  },
  setsPerMatch: {
    usual: 3,
    smallest: 1,
    most: mostSets,
    step: 1,
    // With an even number of sets, a match could end in a draw.
    choices: [1, 3, mostSets],
    caption: { 'pt-PT': 'Sets por jogo', 'en-GB': 'Sets per match', 'es-ES': 'Sets por partido' },
  },
  pointsPerSet: {
    usual: 1,
    smallest: 0,
    step: 0.5,
    caption: { 'pt-PT': 'Pontos por set', 'en-GB': 'Points per set', 'es-ES': 'Puntos por set' },
  },
  presencePoints: {
    usual: 1,
    smallest: 0,
    step: 0.5,
    caption: { 'pt-PT': 'Pontos de presença', 'en-GB': 'Attendance points', 'es-ES': 'Puntos de asistencia' },
  },
  promotedPerDivision: {
    usual: 3,
    smallest: 0,
    step: 1,
    caption: { 'pt-PT': 'Promovidos', 'en-GB': 'Promoted', 'es-ES': 'Ascendidos' },
  },
  relegatedPerDivision: {
    usual: 3,
    smallest: 0,
    step: 1,
    caption: { 'pt-PT': 'Despromovidos', 'en-GB': 'Relegated', 'es-ES': 'Descendidos' },
  },
});
export type LeagueNumber = keyof typeof leagueNumbers;

export const leagueSwitches = named<Setting<boolean>>()({
  tieBreakEnabled: {
    usual: true,
    caption: { 'pt-PT': 'Tie-break ativo', 'en-GB': 'Tie-break enabled', 'es-ES': 'Tie-break activo' },
  },
  allowAllSetsAfterWinner: {
    usual: false,
    caption: {
      'pt-PT': 'Permitir jogar todos os sets',
      'en-GB': 'Allow all sets to be played',
      'es-ES': 'Permitir jugar todos los sets',
    },
  },
});
export type LeagueSwitch = keyof typeof leagueSwitches;

/** Whether a new league can have this number. */
export function isInRange(name: LeagueNumber, value: number): boolean {
  const { smallest, most = Number.MAX_VALUE, step } = leagueNumbers[name];
  return value >= smallest && value <= most && (step !== 1 || Number.isInteger(value));
}

/** The number that applies if this one is stored or typed. */
export function settledNumber(name: LeagueNumber, value: number): number {
  const { choices, usual } = leagueNumbers[name];
  if (!choices) return value;
  return value < 1 ? usual : (choices.find((choice) => choice >= Math.round(value)) ?? Math.max(...choices));
}

export const leagueNumberNames = Object.keys(leagueNumbers) as readonly LeagueNumber[];
export const leagueSwitchNames = Object.keys(leagueSwitches) as readonly LeagueSwitch[];

export type NumbersAndSwitches<Typed = number> = Readonly<Record<LeagueNumber, Typed> & Record<LeagueSwitch, boolean>>;

/** Creates a record with a value for each setting. */
export const eachSetting = <Typed>(
  numberOf: (name: LeagueNumber) => Typed,
  switchOf: (name: LeagueSwitch) => boolean,
): NumbersAndSwitches<Typed> =>
  Object.fromEntries([
    ...leagueNumberNames.map((name) => [name, numberOf(name)]),
    ...leagueSwitchNames.map((name) => [name, switchOf(name)]),
  ]) as NumbersAndSwitches<Typed>;

/** Only the settings of the record, without its other fields. */
export const settingsIn = <Typed>(record: NumbersAndSwitches<Typed>): NumbersAndSwitches<Typed> =>
  eachSetting(
    (name) => record[name],
    (name) => record[name],
  );

export const usualSettings: NumbersAndSwitches = eachSetting(
  (name) => leagueNumbers[name].usual,
  (name) => leagueSwitches[name].usual,
);
