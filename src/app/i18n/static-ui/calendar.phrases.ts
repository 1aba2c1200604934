import type { Phrases } from './phrases';

/** The step between complete rosters and a running season. */
export const calendarPhrases = {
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
} satisfies Phrases;
