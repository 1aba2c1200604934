import type { InLanguages } from '../../core/language/app-language';

/** About results that were submitted without a connection. */
const ptPT = {
  waits: (score: string) => `O teu resultado ${score} é enviado assim que a ligação o permitir.`,
  notSent: 'Resultado por enviar',
  refused: (why: string, score: string) => `${why} O teu ${score} não foi enviado.`,
  leagueGone: 'Esta liga já não existe.',
  seeMatch: 'Ver jogo',
  later: 'Agora não',
  close: 'Fechar',
};
const enGB: typeof ptPT = {
  waits: (score) => `Your result ${score} will be sent as soon as the connection allows it.`,
  notSent: 'Result not sent',
  refused: (why, score) => `${why} Your ${score} was not sent.`,
  leagueGone: 'This league no longer exists.',
  seeMatch: 'View match',
  later: 'Not now',
  close: 'Close',
};
const esES: typeof ptPT = {
  waits: (score) => `Tu resultado ${score} se enviará en cuanto la conexión lo permita.`,
  notSent: 'Resultado sin enviar',
  refused: (why, score) => `${why} Tu ${score} no se envió.`,
  leagueGone: 'Esta liga ya no existe.',
  seeMatch: 'Ver partido',
  later: 'Ahora no',
  close: 'Cerrar',
};

export const sentResultsTexts: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
