import type { Phrases } from './phrases';

/** The step between complete rosters and a running season. */
export const calendarPhrases: Phrases = {
  'Último passo': ['Last step', 'Último paso'],
  'Plantéis confirmados · falta iniciar o calendário': [
    'Rosters confirmed · the schedule is still to be started',
    'Plantillas confirmadas · falta iniciar el calendario',
  ],
  'Revê as datas e gera os jogos para colocar a época em curso.': [
    'Check the dates and generate the matches to start the season.',
    'Revisa las fechas y genera los partidos para iniciar la temporada.',
  ],
  'Concluir início da época': ['Finish starting the season', 'Completar el inicio de la temporada'],
  'Calendário da liga ainda não iniciado': ['League schedule not started yet', 'Calendario de la liga sin iniciar'],
  'Confirma os plantéis e revê as datas antes de gerar os jogos da época.': [
    'Confirm the rosters and check the dates before you generate the matches of the season.',
    'Confirma las plantillas y revisa las fechas antes de generar los partidos de la temporada.',
  ],
  'Rever e iniciar calendário': ['Review and start the schedule', 'Revisar e iniciar el calendario'],
  'Sem campos ativos.': ['No active courts.', 'Sin pistas activas.'],
  Ativado: ['On', 'Activado'],
  Desativado: ['Off', 'Desactivado'],
  'A gerar calendário...': ['Generating the schedule...', 'Generando el calendario...'],
  'Gerar calendário e iniciar época': ['Generate schedule and start season', 'Generar calendario e iniciar temporada'],

  // Why the schedule can't be generated.
  'Seleciona uma liga antes de gerar calendário.': [
    'Choose a league before you generate a schedule.',
    'Selecciona una liga antes de generar el calendario.',
  ],
  'Cria ou ativa uma época antes de gerar calendário.': [
    'Create or start a season before you generate a schedule.',
    'Crea o activa una temporada antes de generar el calendario.',
  ],
  'Esta época já tem jogos criados. Usa as ferramentas de gestão para ajustar jogos existentes.': [
    'This season has matches already. Change them one by one.',
    'Esta temporada ya tiene partidos. Cámbialos uno a uno.',
  ],
  'Cria as divisões da época antes de gerar calendário.': [
    'Create the divisions of the season before you generate a schedule.',
    'Crea las divisiones de la temporada antes de generar el calendario.',
  ],
  'Define pelo menos um campo ativo na estrutura da liga.': [
    'Set at least one active court in the structure of the league.',
    'Define al menos una pista activa en la estructura de la liga.',
  ],
  'Seleciona pelo menos um dia preferencial de jogo.': [
    'Choose at least one preferred day for matches.',
    'Selecciona al menos un día preferente de juego.',
  ],
  'Define a hora base de início dos jogos.': [
    'Set the time at which matches begin.',
    'Define la hora base de inicio de los partidos.',
  ],
  'Define a data a partir da qual a calendarização pode começar.': [
    'Set the date from which the schedule can begin.',
    'Define la fecha a partir de la cual puede empezar el calendario.',
  ],
  'A data de início da calendarização não pode estar no passado.': [
    'The schedule cannot begin in the past.',
    'El calendario no puede empezar en el pasado.',
  ],

  // Why the season could not be started.
  'Seleciona uma liga antes de iniciar a calendarização.': [
    'Choose a league before you start the schedule.',
    'Selecciona una liga antes de iniciar el calendario.',
  ],
  'Não existe uma época ativa para calendarizar.': [
    'There is no active season to schedule.',
    'No hay ninguna temporada activa para programar.',
  ],
  'Não foi possível gerar jogos para as divisões configuradas.': [
    'No matches could be generated for these divisions.',
    'No se pudieron generar partidos para estas divisiones.',
  ],
  'Erro ao iniciar calendarização.': ['The schedule could not be started.', 'No se pudo iniciar el calendario.'],
  '{0} tem {1}/{2} jogadores ativos.': ['{0} has {1}/{2} active players.', '{0} tiene {1}/{2} jugadores activos.'],
  '{0} precisa de um número de jogadores múltiplo de 4 para gerar jogos completos.': [
    '{0} needs a number of players that is a multiple of 4 for complete matches.',
    '{0} necesita un número de jugadores múltiplo de 4 para generar partidos completos.',
  ],
  'Não é possível iniciar a calendarização: {0}': [
    'The schedule cannot start: {0}',
    'No se puede iniciar el calendario: {0}',
  ],
  'Calendarização iniciada: {0} jornada(s), {1} jogo(s) e canais das divisões criados.': [
    'Schedule started: {0} round(s), {1} match(es) and the chats of the divisions.',
    'Calendario iniciado: {0} jornada(s), {1} partido(s) y los chats de las divisiones.',
  ],
  'Calendarização iniciada: {0} jornada(s) e {1} jogo(s) criados. Os canais serão reparados ao abrir o Chat.': [
    'Schedule started: {0} round(s) and {1} match(es). The chats are created when the chat is opened.',
    'Calendario iniciado: {0} jornada(s) y {1} partido(s). Los chats se crearán al abrir el chat.',
  ],
};
