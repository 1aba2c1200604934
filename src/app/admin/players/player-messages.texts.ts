import type { DivisionMemberLeagueStatus } from '../../core/data/competition/division-member.record';
import type { InLanguages } from '../../core/language/app-language';
import type { PlayerDirectoryFilter } from './people/directory.rules';
import type { DivisionRosterFilter } from './roster/roster-cards.rules';

/** The fields of a player that labels and messages use. */
export interface LabelledPlayer {
  readonly userId?: string;
  readonly displayName: string;
  readonly nickname?: string | null;
  /** The status of the player. A missing status means "active". */
  readonly leagueStatus?: string | null;
  readonly divisionName?: string | null;
}

export interface PlayerIdentityConflict {
  readonly player: LabelledPlayer;
}

export interface PlayerIdentityWarning extends PlayerIdentityConflict {
  readonly reason: 'same_name_different_nickname' | 'same_nickname_different_name';
}

const named =
  <Key extends string>(names: Readonly<Record<Key, string>>) =>
  (key: Key): string =>
    names[key];

const isDisabled = ({ leagueStatus }: LabelledPlayer): boolean => leagueStatus === 'disabled';
const bracketed = ({ nickname }: LabelledPlayer): string => (nickname ? ` (${nickname})` : '');

const ptPT = {
  getPlayerDirectoryFilterLabel: named<PlayerDirectoryFilter>({
    all: 'Todos',
    active: 'Numa liga',
    substitute: 'Suplentes',
    inactive: 'Fora das Ligas',
    review: 'A rever',
    disabled: 'Desativados',
    no_division: 'Sem divisão',
  }),
  getPlayerLeagueStatusLabel: named<DivisionMemberLeagueStatus>({
    active: 'Na liga',
    substitute: 'Suplente',
    inactive: 'Fora da liga',
    disabled: 'Desativado',
  }),
  getDivisionRosterFilterLabel: named<DivisionRosterFilter>({
    all: 'Todas',
    available: 'Com vagas',
    full: 'Cheias',
    over_capacity: 'Acima do limite',
  }),
  getPlayerConflictOpenExistingLabel: (player: LabelledPlayer): string =>
    isDisabled(player) ? 'Ver / reativar jogador' : 'Ver jogador existente',
  getPlayerEmailConflictMessage: (player: LabelledPlayer): string =>
    isDisabled(player)
      ? `Este email já está associado ao jogador desativado ${player.displayName}. Reativa esse jogador ou une as contas antes de continuar.`
      : `Este email já está associado a ${player.displayName}. Podes continuar, mas só uma pessoa é convidada por ele: a outra joga sem conta até ter um email próprio.`,
  getPlayerIdentityConflictMessage: ({ player }: PlayerIdentityConflict): string =>
    `Já existe um jogador com o mesmo nome e nickname: ${player.displayName}${bracketed(player)}.`,
  getPlayerIdentityWarningMessage: ({ player, reason }: PlayerIdentityWarning): string =>
    reason === 'same_name_different_nickname'
      ? `Já existe outro jogador chamado ${player.displayName}. Como o nickname é diferente, podes continuar.`
      : `Já existe outro jogador com o nickname${bracketed(player)}. Como o nome completo é diferente, podes continuar.`,
};

const enGB: typeof ptPT = {
  getPlayerDirectoryFilterLabel: named({
    all: 'All',
    active: 'In a league',
    substitute: 'Substitutes',
    inactive: 'Out of all leagues',
    review: 'Review',
    disabled: 'Disabled',
    no_division: 'No division',
  }),
  getPlayerLeagueStatusLabel: named({
    active: 'In league',
    substitute: 'Substitute',
    inactive: 'Outside league',
    disabled: 'Disabled',
  }),
  getDivisionRosterFilterLabel: named({
    all: 'All',
    available: 'Free places',
    full: 'Full',
    over_capacity: 'Over capacity',
  }),
  getPlayerConflictOpenExistingLabel: (player) =>
    isDisabled(player) ? 'View / reactivate player' : 'View existing player',
  getPlayerEmailConflictMessage: (player) =>
    isDisabled(player)
      ? `This email is already linked to disabled player ${player.displayName}. Reactivate that player or merge the accounts before continuing.`
      : `This email is already linked to ${player.displayName}. You can continue, but only one person can be invited with it: the other plays without an account until they have their own email.`,
  getPlayerIdentityConflictMessage: ({ player }) =>
    `A player with the same name and nickname already exists: ${player.displayName}${bracketed(player)}.`,
  getPlayerIdentityWarningMessage: ({ player, reason }) =>
    reason === 'same_name_different_nickname'
      ? `Another player named ${player.displayName} already exists. Since the nickname is different, you can continue.`
      : `Another player with the nickname${bracketed(player)} already exists. Since the full name is different, you can continue.`,
};

const esES: typeof ptPT = {
  getPlayerDirectoryFilterLabel: named({
    all: 'Todos',
    active: 'En alguna liga',
    substitute: 'Suplentes',
    inactive: 'Fuera de las ligas',
    review: 'A revisar',
    disabled: 'Desactivados',
    no_division: 'Sin división',
  }),
  getPlayerLeagueStatusLabel: named({
    active: 'En la liga',
    substitute: 'Suplente',
    inactive: 'Fuera de la liga',
    disabled: 'Desactivado',
  }),
  getDivisionRosterFilterLabel: named({
    all: 'Todas',
    available: 'Con plazas',
    full: 'Completas',
    over_capacity: 'Por encima del límite',
  }),
  getPlayerConflictOpenExistingLabel: (player) =>
    isDisabled(player) ? 'Ver / reactivar jugador' : 'Ver jugador existente',
  getPlayerEmailConflictMessage: (player) =>
    isDisabled(player)
      ? `Este email ya está asociado al jugador desactivado ${player.displayName}. Reactiva ese jugador o une las cuentas antes de continuar.`
      : `Este email ya está asociado a ${player.displayName}. Puedes continuar, pero solo se invita a una persona: la otra juega sin cuenta hasta tener un email propio.`,
  getPlayerIdentityConflictMessage: ({ player }) =>
    `Ya existe un jugador con el mismo nombre y nickname: ${player.displayName}${bracketed(player)}.`,
  getPlayerIdentityWarningMessage: ({ player, reason }) =>
    reason === 'same_name_different_nickname'
      ? `Ya existe otro jugador llamado ${player.displayName}. Como el nickname es diferente, puedes continuar.`
      : `Ya existe otro jugador con el nickname${bracketed(player)}. Como el nombre completo es diferente, puedes continuar.`,
};

/** Messages about one player, or about a selection of players. */
export const playerMessages: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
