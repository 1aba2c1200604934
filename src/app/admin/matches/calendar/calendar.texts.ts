import type { AppLanguage } from '../../../core/language/app-language';
import { inNumber } from '../../../core/language/plural.rules';

const ptPT = {
  checking: 'A verificar os plantéis e os jogos da época…',
  storing: (rounds: number, matches: number): string => inNumber(`A guardar ${rounds} jornada(s), ${matches} jogo(s)…`),
  channels: 'A criar os canais das divisões…',
  steps: 'Passos',
  changeCourts: 'Alterar campos',
  soon: (count: number): string =>
    `${count === 1 ? '1 jogo é' : `${count} jogos são`} já hoje ou amanhã. Avisa os jogadores, ou escolhe uma data de início posterior.`,
  crowded: (count: number, all: number): string => `Sem campo ou hora livre: ${count} de ${all} jogos`,
  whyCrowded:
    'Os dias escolhidos não chegam para todos os jogos. Escolhe mais um dia ou um intervalo maior, ou marca-os depois: ficam em “Jogos por marcar”.',
  later: (count: number): string =>
    `${count === 1 ? '1 jogo começa' : `${count} jogos começam`} mais tarde do que o habitual, porque outras ligas já ocupam os campos ou os jogadores.`,
  mayNotStore:
    'Não foi possível guardar os jogos da época por falta de permissões. Atualiza a sessão e tenta novamente; se o erro persistir, confirma o acesso de administrador do clube.',
  notReached: 'Não foi possível guardar os jogos da época por falha de ligação. Verifica a ligação e tenta novamente.',
  notStored: (reason: string): string => `Não foi possível guardar os jogos da época: ${reason}`,
};

const enGB: typeof ptPT = {
  checking: 'Checking the rosters and matches of the season…',
  storing: (rounds, matches) => inNumber(`Saving ${rounds} round(s), ${matches} match(es)…`),
  channels: 'Creating the chats of the divisions…',
  steps: 'Steps',
  changeCourts: 'Change courts',
  soon: (count) =>
    `${count === 1 ? '1 match is' : `${count} matches are`} today or tomorrow. Tell the players, or choose a later start date.`,
  crowded: (count, all) => `No free court or time: ${count} of ${all} matches`,
  whyCrowded:
    'The chosen days have no room for all matches. Add a day, choose a longer interval, or schedule them later: they appear under “Unscheduled matches”.',
  later: (count) =>
    `${count === 1 ? '1 match starts' : `${count} matches start`} later than usual, because other leagues already use the courts or the players.`,
  mayNotStore:
    'The matches could not be saved: your account does not have permission. Sign in again, or ask an admin of the club.',
  notReached: 'The matches could not be saved: the connection failed. Check it and try again.',
  notStored: (reason) => `The matches could not be saved: ${reason}`,
};

const esES: typeof ptPT = {
  checking: 'Comprobando las plantillas y los partidos de la temporada…',
  storing: (rounds, matches) => inNumber(`Guardando ${rounds} jornada(s), ${matches} partido(s)…`),
  channels: 'Creando los chats de las divisiones…',
  steps: 'Pasos',
  changeCourts: 'Cambiar pistas',
  soon: (count) =>
    `${count === 1 ? '1 partido es' : `${count} partidos son`} hoy o mañana. Avisa a los jugadores o elige una fecha de inicio posterior.`,
  crowded: (count, all) => `Sin pista u hora libre: ${count} de ${all} partidos`,
  whyCrowded:
    'En los días elegidos no caben todos los partidos. Elige un día más o un intervalo mayor, o prográmalos después: aparecen en “Partidos por programar”.',
  later: (count) =>
    `${count === 1 ? '1 partido empieza' : `${count} partidos empiezan`} más tarde de lo habitual, porque otras ligas ya ocupan las pistas o a los jugadores.`,
  mayNotStore:
    'No se pudieron guardar los partidos: faltan permisos. Vuelve a entrar o habla con quien gestiona el club.',
  notReached: 'No se pudieron guardar los partidos: falló la conexión. Compruébala e inténtalo de nuevo.',
  notStored: (reason) => `No se pudieron guardar los partidos: ${reason}`,
};

/** Progress of a season's start, and warnings about its calendar. */
export const calendarTexts: Readonly<Record<AppLanguage, typeof ptPT>> = {
  'pt-PT': ptPT,
  'en-GB': enGB,
  'es-ES': esES,
};
