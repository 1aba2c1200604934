import type { LeagueStructureSettings } from '../../core/data/leagues/league-structure.record';
import { canUsePartnerRotation } from '../../domain/matches/partner-rotation.rules';

/** Says how many rounds are too many for new partners in each. Empty if that isn't the reason why partners repeat. */
export const repeatedPairs = ({
  playersPerDivision: players,
  roundsPerSeason: rounds,
}: Pick<LeagueStructureSettings, 'playersPerDivision' | 'roundsPerSeason'>): string =>
  canUsePartnerRotation(players, 1) && !canUsePartnerRotation(players, rounds)
    ? `${players} jogadores permitem no máximo ${players - 1} jornadas sem repetir uma dupla.`
    : '';
