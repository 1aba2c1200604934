import type { AppLanguage } from '../../language/app-language';

interface Setting<Value> {
  /** What a league has until somebody chooses, and what documents of before the setting say. */
  readonly usual: Value;
  readonly caption: Readonly<Record<AppLanguage, string>>;
}
interface NumberSetting extends Setting<number> {
  readonly smallest: number;
  readonly most?: number;
  /** 1 keeps whole numbers only. */
  readonly step: 1 | 0.5;
}

/** More than any club plays in; one digit too many must not stop a page. */
export const mostDivisions = 100;

const named =
  <Row>() =>
  <Name extends string>(rows: Readonly<Record<Name, Row>>) =>
    rows;

/**
 * The numbers among a league's rules. Everything that asks for them, stores them, compares them or hands them to the
 * next league goes by this table, in this order.
 */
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
    step: 1,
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

/** And the switches. */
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

export const leagueNumberNames = Object.keys(leagueNumbers) as readonly LeagueNumber[];
export const leagueSwitchNames = Object.keys(leagueSwitches) as readonly LeagueSwitch[];

export type NumbersAndSwitches<Typed = number> = Readonly<Record<LeagueNumber, Typed> & Record<LeagueSwitch, boolean>>;

/** What `numberOf` and `switchOf` say of each setting. */
export const eachSetting = <Typed>(
  numberOf: (name: LeagueNumber) => Typed,
  switchOf: (name: LeagueSwitch) => boolean,
): NumbersAndSwitches<Typed> =>
  Object.fromEntries([
    ...leagueNumberNames.map((name) => [name, numberOf(name)]),
    ...leagueSwitchNames.map((name) => [name, switchOf(name)]),
  ]) as NumbersAndSwitches<Typed>;

/** The settings alone, whatever else the record carries. */
export const settingsIn = <Typed>(record: NumbersAndSwitches<Typed>): NumbersAndSwitches<Typed> =>
  eachSetting(
    (name) => record[name],
    (name) => record[name],
  );

export const usualSettings: NumbersAndSwitches = eachSetting(
  (name) => leagueNumbers[name].usual,
  (name) => leagueSwitches[name].usual,
);
