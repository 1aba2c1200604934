import type { LeagueStructureSettings } from '../../core/data/leagues/league-structure.record';
import type { AppLanguage, InLanguages } from '../../core/language/app-language';
import { canUsePartnerRotation, countRoundsWithNewPartners } from '../../domain/matches/partner-rotation.rules';

const ptPT = {
  repeated: (rounds: number, players: number, times: string): string =>
    `Com ${rounds} jornadas em divisões de ${players}, cada jogador só tem 2 parceiros e joga ${times} vezes com cada um.`,
  or: 'ou',
  fewer: (rounds: number): string => `Com ${rounds} jornadas, tem um parceiro novo em cada uma.`,
  switch: 'Com “Evitar repetir duplas” ativado, tem um parceiro novo em cada jornada.',
  where: 'Podes mudar isto em “Estrutura & Regras”, antes de confirmares os plantéis.',
};

const enGB: typeof ptPT = {
  repeated: (rounds, players, times) =>
    `With ${rounds} rounds in divisions of ${players}, each player has only 2 partners, and plays ${times} times with each.`,
  or: 'or',
  fewer: (rounds) => `With ${rounds} rounds, players have a new partner in each.`,
  switch: 'With “Avoid repeated partners” enabled, players have a new partner in each round.',
  where: 'You can change this in “Structure & Rules” before you confirm the rosters.',
};

const esES: typeof ptPT = {
  repeated: (rounds, players, times) =>
    `Con ${rounds} jornadas en divisiones de ${players}, cada jugador solo tiene 2 compañeros y juega ${times} veces con cada uno.`,
  or: 'o',
  fewer: (rounds) => `Con ${rounds} jornadas, tiene un compañero nuevo en cada una.`,
  switch: 'Con “Evitar repetir parejas” activado, tiene un compañero nuevo en cada jornada.',
  where: 'Puedes cambiarlo en “Estructura y Reglas” antes de confirmar las plantillas.',
};

const texts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };

export type PairingSettings = Pick<LeagueStructureSettings, 'playersPerDivision' | 'roundsPerSeason'> & {
  readonly scheduling?: Pick<LeagueStructureSettings['scheduling'], 'avoidRepeatedPartners'>;
};

/**
 * Says how often partners repeat, and how to avoid it; "" if they don't. The rules are edited here, elsewhere, or not
 * at all once the rosters are confirmed.
 */
export function repeatedPartners(
  settings: PairingSettings,
  language: AppLanguage,
  edited: 'here' | 'elsewhere' | 'never' = 'here',
): string {
  const { playersPerDivision: players, roundsPerSeason: rounds, scheduling } = settings;
  const isAvoidable = canUsePartnerRotation(players, rounds);
  if (!canUsePartnerRotation(players, 1) || rounds <= 2) return '';
  if (isAvoidable && scheduling?.avoidRepeatedPartners !== false) return '';
  const words = texts[language];
  const half = Math.floor(rounds / 2);
  const times = rounds % 2 === 0 ? `${half}` : `${half} ${words.or} ${half + 1}`;
  return [
    words.repeated(rounds, players, times),
    edited !== 'never' && (isAvoidable ? words.switch : words.fewer(countRoundsWithNewPartners(players, rounds))),
    edited === 'elsewhere' && words.where,
  ]
    .filter(Boolean)
    .join(' ');
}
