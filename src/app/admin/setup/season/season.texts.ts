import type { InLanguages } from '../../../core/language/app-language';
import type { LevelOutcome } from '../../../domain/season-changes/level-players.rules';

const ptPT = {
  resetOpen: 'Confirma a reposição escrevendo REPOR.',
  reset: (season: string) =>
    `A ${season} foi reposta. O calendário, jornadas, resultados, pontos, ajustes, canais automáticos e lugares Sub foram removidos. As divisões, os jogadores e as contas foram mantidos.`,
  notReset: 'Erro ao repor a época.',
  noActiveSeason: 'Não foi possível encerrar a época. Confirma que existe uma época ativa.',
  closed: 'Época encerrada. As subidas, descidas e ranking geral foram atualizados.',
  notClosed: 'Erro ao encerrar a época.',
  started: 'Nova época iniciada.',
  notStarted: 'Erro ao iniciar a nova época.',
  unplayed: (count: number) =>
    count === 1
      ? 'Este jogo ficou sem resultado e não conta para ninguém:'
      : `Estes ${count} jogos ficaram sem resultado e não contam para ninguém:`,
  closeAnyway: 'Se houve jogo, regista primeiro o resultado. Encerrar a época mesmo assim?',
  level: 'Estão empatados em tudo, e só a ordem alfabética decide:',
  outcomes: { title: 'Campeão', promotion: 'Subida', relegation: 'Descida' } as Readonly<Record<LevelOutcome, string>>,
  canMovePlayers:
    'Depois de encerrares, podes trocar jogadores de divisão em “Jogadores & Divisões”, antes de começar a nova época.',
};

const enGB: typeof ptPT = {
  resetOpen: 'Confirm the reset by typing REPOR.',
  reset: (season) =>
    `${season} has been reset. Schedule, rounds, results, points, adjustments, automatic channels and substitute places were removed. Divisions, players and accounts were kept.`,
  notReset: 'The season could not be reset.',
  noActiveSeason: 'The season could not be closed. Make sure that there is an active season.',
  closed: 'Season closed. Promotions, relegations and the overall ranking have been updated.',
  notClosed: 'The season could not be closed.',
  started: 'New season started.',
  notStarted: 'The new season could not be started.',
  unplayed: (count) =>
    count === 1
      ? 'This match has no result and counts for nobody:'
      : `These ${count} matches have no result and count for nobody:`,
  closeAnyway: 'If any was played, enter the result first. Close the season anyway?',
  level: 'Level on everything, so only alphabetical order decides:',
  outcomes: { title: 'Champion', promotion: 'Promotion', relegation: 'Relegation' },
  canMovePlayers:
    'After closing, you can move players to another division in “Players & Divisions”, before the new season starts.',
};

const esES: typeof ptPT = {
  resetOpen: 'Confirma el restablecimiento escribiendo REPOR.',
  reset: (season) =>
    `${season} se ha restablecido. Se eliminaron el calendario, las jornadas, los resultados, los puntos, los ajustes, los canales automáticos y las plazas Sub. Se mantuvieron las divisiones, los jugadores y las cuentas.`,
  notReset: 'Error al restablecer la temporada.',
  noActiveSeason: 'No se pudo cerrar la temporada. Confirma que existe una temporada activa.',
  closed: 'Temporada cerrada. Se han actualizado los ascensos, los descensos y el ranking general.',
  notClosed: 'Error al cerrar la temporada.',
  started: 'Nueva temporada iniciada.',
  notStarted: 'Error al iniciar la nueva temporada.',
  unplayed: (count) =>
    count === 1
      ? 'Este partido se quedó sin resultado y no cuenta para nadie:'
      : `Estos ${count} partidos se quedaron sin resultado y no cuentan para nadie:`,
  closeAnyway: 'Si hubo partido, registra antes el resultado. ¿Cerrar la temporada de todos modos?',
  level: 'Están empatados en todo, y solo decide el orden alfabético:',
  outcomes: { title: 'Campeón', promotion: 'Ascenso', relegation: 'Descenso' },
  canMovePlayers:
    'Después de cerrar, puedes cambiar jugadores de división en “Jugadores y Divisiones”, antes de que empiece la nueva temporada.',
};

export const seasonTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
