import type { AppLanguage } from '../../../core/language/app-language';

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
};

export const seasonTexts: Readonly<Record<AppLanguage, typeof ptPT>> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
