import type { InLanguages } from '../../../core/language/app-language';
import { inNumber } from '../../../core/language/plural.rules';

const ptPT = {
  checking: 'A verificar os plantéis e os jogos da época…',
  storing: (rounds: number, matches: number): string => inNumber(`A guardar ${rounds} jornada(s), ${matches} jogo(s)…`),
  channels: 'A criar os canais das divisões…',
  steps: 'Passos',
  changeCourts: 'Alterar campos',
  soon: (count: number): string =>
    `${count === 1 ? '1 jogo é' : `${count} jogos são`} já hoje ou amanhã. Avisa os jogadores, ou escolhe uma data de início posterior.`,
  first: (day: string, hours: string): string => `Primeiros jogos: ${day}, às ${hours}`,
  partners: 'Cada jogador tem um parceiro novo em cada jornada.',
  crowded: (count: number, all: number): string => `Sem campo ou hora livre: ${count} de ${all} jogos`,
  whyCrowded:
    'Os campos e os dias escolhidos não chegam para todos os jogos. Escolhe mais um dia, um intervalo maior ou mais um campo, ou marca-os depois: ficam em “Jogos por marcar”. Depois do início, campos novos só contam na época seguinte.',
  later: (count: number): string =>
    `${count === 1 ? '1 jogo começa' : `${count} jogos começam`} mais tarde do que o habitual, porque outras ligas já ocupam os campos ou os jogadores.`,
  mayNotStore:
    'Não foi possível guardar os jogos da época por falta de permissões. Atualiza a sessão e tenta novamente; se o erro persistir, confirma o acesso de administrador do clube.',
  notReached: 'Não foi possível guardar os jogos da época por falha de ligação. Verifica a ligação e tenta novamente.',
  notStored: (reason: string): string => `Não foi possível guardar os jogos da época: ${reason}`,
  noLeague: 'Seleciona uma liga antes de iniciar a calendarização.',
  noSeason: 'Não existe uma época ativa para calendarizar.',
  noMatches: 'Não foi possível gerar jogos para as divisões configuradas.',
  notReady: (issue: string) => `Não é possível iniciar a calendarização: ${issue}`,
  notStarted: 'Erro ao iniciar calendarização.',
  started: (rounds: number, matches: number) =>
    inNumber(`Calendarização iniciada: ${rounds} jornada(s), ${matches} jogo(s) e canais das divisões criados.`),
  startedWithoutChats: (rounds: number, matches: number) =>
    inNumber(
      `Calendarização iniciada: ${rounds} jornada(s) e ${matches} jogo(s) criados. Os canais serão reparados ao abrir o Chat.`,
    ),
};

const enGB: typeof ptPT = {
  checking: 'Checking the rosters and matches of the season…',
  storing: (rounds, matches) => inNumber(`Saving ${rounds} round(s), ${matches} match(es)…`),
  channels: 'Creating the chats of the divisions…',
  steps: 'Steps',
  changeCourts: 'Change courts',
  soon: (count) =>
    `${count === 1 ? '1 match is' : `${count} matches are`} today or tomorrow. Tell the players, or choose a later start date.`,
  first: (day, hours) => `First matches: ${day}, at ${hours}`,
  partners: 'Players have a new partner in each round.',
  crowded: (count, all) => `No free court or time: ${count} of ${all} matches`,
  whyCrowded:
    'The chosen courts and days have no room for all matches. Add a day, choose a longer interval, add a court, or schedule them later: they appear under “Unscheduled matches”. After the start, new courts only count in the next season.',
  later: (count) =>
    `${count === 1 ? '1 match starts' : `${count} matches start`} later than usual, because other leagues already use the courts or the players.`,
  mayNotStore:
    'The matches could not be saved: your account does not have permission. Sign in again, or ask an admin of the club.',
  notReached: 'The matches could not be saved: the connection failed. Check it and try again.',
  notStored: (reason) => `The matches could not be saved: ${reason}`,
  noLeague: 'Choose a league before you start the schedule.',
  noSeason: 'There is no active season to schedule.',
  noMatches: 'No matches could be generated for these divisions.',
  notReady: (issue) => `The schedule cannot start: ${issue}`,
  notStarted: 'The schedule could not be started.',
  started: (rounds, matches) =>
    inNumber(`Schedule started: ${rounds} round(s), ${matches} match(es) and the chats of the divisions.`),
  startedWithoutChats: (rounds, matches) =>
    inNumber(
      `Schedule started: ${rounds} round(s) and ${matches} match(es). The chats are created when the chat is opened.`,
    ),
};

const esES: typeof ptPT = {
  checking: 'Comprobando las plantillas y los partidos de la temporada…',
  storing: (rounds, matches) => inNumber(`Guardando ${rounds} jornada(s), ${matches} partido(s)…`),
  channels: 'Creando los chats de las divisiones…',
  steps: 'Pasos',
  changeCourts: 'Cambiar pistas',
  soon: (count) =>
    `${count === 1 ? '1 partido es' : `${count} partidos son`} hoy o mañana. Avisa a los jugadores o elige una fecha de inicio posterior.`,
  first: (day, hours) => `Primeros partidos: ${day}, a las ${hours}`,
  partners: 'Cada jugador tiene un compañero nuevo en cada jornada.',
  crowded: (count, all) => `Sin pista u hora libre: ${count} de ${all} partidos`,
  whyCrowded:
    'En las pistas y los días elegidos no caben todos los partidos. Elige un día más, un intervalo mayor o una pista más, o prográmalos después: aparecen en “Partidos por programar”. Después del inicio, las pistas nuevas solo cuentan en la temporada siguiente.',
  later: (count) =>
    `${count === 1 ? '1 partido empieza' : `${count} partidos empiezan`} más tarde de lo habitual, porque otras ligas ya ocupan las pistas o a los jugadores.`,
  mayNotStore:
    'No se pudieron guardar los partidos: faltan permisos. Vuelve a entrar o habla con quien gestiona el club.',
  notReached: 'No se pudieron guardar los partidos: falló la conexión. Compruébala e inténtalo de nuevo.',
  notStored: (reason) => `No se pudieron guardar los partidos: ${reason}`,
  noLeague: 'Selecciona una liga antes de iniciar el calendario.',
  noSeason: 'No hay ninguna temporada activa para programar.',
  noMatches: 'No se pudieron generar partidos para estas divisiones.',
  notReady: (issue) => `No se puede iniciar el calendario: ${issue}`,
  notStarted: 'No se pudo iniciar el calendario.',
  started: (rounds, matches) =>
    inNumber(`Calendario iniciado: ${rounds} jornada(s), ${matches} partido(s) y los chats de las divisiones.`),
  startedWithoutChats: (rounds, matches) =>
    inNumber(
      `Calendario iniciado: ${rounds} jornada(s) y ${matches} partido(s). Los chats se crearán al abrir el chat.`,
    ),
};

/** The progress and result of a season's start, and warnings about its calendar. */
export const calendarTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
