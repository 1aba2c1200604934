import type { InLanguages } from '../../language/app-language';

/** What could not be loaded, if the reason is unknown or says less. */
const ptPT = {
  league: 'Erro ao sincronizar dados da liga.',
  friendlyMatches: 'Não foi possível carregar os jogos amigáveis.',
  classes: 'Não foi possível carregar as aulas.',
  classesClosed: 'Este ambiente ainda não tem acesso à funcionalidade Aulas.',
  broadcasts: 'Não foi possível carregar as transmissões.',
  broadcastsClosed: 'Este ambiente ainda não tem acesso à funcionalidade Transmissões.',
  youTubeNotSetUp: 'A integração com o YouTube ainda não está configurada.',
};

const enGB: typeof ptPT = {
  league: 'The league could not be loaded.',
  friendlyMatches: 'The open matches could not be loaded.',
  classes: 'The classes could not be loaded.',
  classesClosed: 'Training is not available here yet.',
  broadcasts: 'The broadcasts could not be loaded.',
  broadcastsClosed: 'Broadcasts are not available here yet.',
  youTubeNotSetUp: 'The connection with YouTube is not set up yet.',
};

const esES: typeof ptPT = {
  league: 'No se pudieron cargar los datos de la liga.',
  friendlyMatches: 'No se pudieron cargar los partidos abiertos.',
  classes: 'No se pudieron cargar las clases.',
  classesClosed: 'Las clases todavía no están disponibles aquí.',
  broadcasts: 'No se pudieron cargar las transmisiones.',
  broadcastsClosed: 'Las transmisiones todavía no están disponibles aquí.',
  youTubeNotSetUp: 'La integración con YouTube todavía no está configurada.',
};

export const loadRefusals: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
