import type { InLanguages } from '../../../core/language/app-language';

const ptPT = {
  noLeague: 'Seleciona uma liga antes de gerar calendário.',
  noSeason: 'Cria ou ativa uma época antes de gerar calendário.',
  hasMatches: 'Esta época já tem jogos criados. Usa as ferramentas de gestão para ajustar jogos existentes.',
  noDivisions: 'Cria as divisões da época antes de gerar calendário.',
  noCourts: 'Define pelo menos um campo ativo na estrutura da liga.',
  noDays: 'Seleciona pelo menos um dia preferencial de jogo.',
  noTime: 'Define a hora base de início dos jogos.',
  noDate: 'Define a data a partir da qual a calendarização pode começar.',
  pastDate: 'A data de início da calendarização não pode estar no passado.',
  wrongPlayerCount: (division: string, active: number, places: number) =>
    `${division} tem ${active}/${places} jogadores ativos.`,
  unevenPlayerCount: (division: string) =>
    `${division} precisa de um número de jogadores múltiplo de 4 para gerar jogos completos.`,
};

const enGB: typeof ptPT = {
  noLeague: 'Choose a league before you generate a schedule.',
  noSeason: 'Create or start a season before you generate a schedule.',
  hasMatches: 'This season has matches already. Change them one by one.',
  noDivisions: 'Create the divisions of the season before you generate a schedule.',
  noCourts: 'Set at least one active court in the structure of the league.',
  noDays: 'Choose at least one preferred day for matches.',
  noTime: 'Set the time at which matches begin.',
  noDate: 'Set the date from which the schedule can begin.',
  pastDate: 'The schedule cannot begin in the past.',
  wrongPlayerCount: (division, active, places) => `${division} has ${active}/${places} active players.`,
  unevenPlayerCount: (division) =>
    `${division} needs a number of players that is a multiple of 4 for complete matches.`,
};

const esES: typeof ptPT = {
  noLeague: 'Selecciona una liga antes de generar el calendario.',
  noSeason: 'Crea o activa una temporada antes de generar el calendario.',
  hasMatches: 'Esta temporada ya tiene partidos. Cámbialos uno a uno.',
  noDivisions: 'Crea las divisiones de la temporada antes de generar el calendario.',
  noCourts: 'Define al menos una pista activa en la estructura de la liga.',
  noDays: 'Selecciona al menos un día preferente de juego.',
  noTime: 'Define la hora base de inicio de los partidos.',
  noDate: 'Define la fecha a partir de la cual puede empezar el calendario.',
  pastDate: 'El calendario no puede empezar en el pasado.',
  wrongPlayerCount: (division, active, places) => `${division} tiene ${active}/${places} jugadores activos.`,
  unevenPlayerCount: (division) =>
    `${division} necesita un número de jugadores múltiplo de 4 para generar partidos completos.`,
};

/** Why the calendar of a season cannot be generated. */
export const calendarIssueTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
