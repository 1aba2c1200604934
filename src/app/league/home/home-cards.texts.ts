import type { AppLanguage, InLanguages } from '../../core/language/app-language';
import type { HomeTexts } from '../../i18n/home.texts';

/** Texts that only the home page uses. */
const ptPT = {
  createMatch: 'Criar jogo',
  openGames: 'Jogos Abertos',
  openGamesKicker: 'Comunidade de padel',
  openGamesSubtitle: 'Encontra o jogo certo e ocupa o teu lugar.',
  training: 'Treinos',
  broadcasts: 'Transmissões',
  liveNow: 'Em direto',
  trainingKind: 'Treino',
  friendlyKind: 'Amigável',
  leagueKind: 'Jogo oficial',
  trainingWith: (coach: string): string => `Treino com ${coach}`,
  trainingSession: 'Sessão de treino técnico',
  friendlyTitle: 'Jogo entre amigos',
  onePlayer: '1 jogador',
  players: (count: number): string => `${count} jogadores`,
  periods: { today: 'Hoje', tomorrow: 'Amanhã', upcoming: 'Próximos dias' },
  eventType: 'Evento',
  friendlyType: 'Amigável',
  levelLabel: 'Nível',
  emptyPlace: (count: number): string => `Lugar ${count}`,
  noOpenGames: 'Não existem jogos abertos para este período.',
  noOpenGamesHint: 'Experimenta outra data ou cria um jogo a partir do Home.',
  loadingTitle: 'A carregar dados da liga...',
  loadingBody: 'Estamos a sincronizar jogadores, jogos e classificação.',
  openingChat: 'A abrir...',
  openChat: 'Abrir chat',
  createChat: 'Criar chat',
  submitBody: (round: string): string => `O jogo da ${round} precisa de resultado ou revisão.`,
  acceptTitle: 'Resultado por confirmar',
  acceptBody: (submitter: string, round: string): string =>
    `${submitter} submeteu o resultado para o jogo da ${round}. Confirma o resultado.`,
  substituteTitle: 'Substituto por escolher',
  substituteBody: (round: string): string => `O jogo da ${round} espera que escolhas um substituto.`,
  waitingBody: (round: string): string =>
    `O resultado submetido da ${round} está à espera de confirmação do Administrador da Liga.`,
  round: 'Jornada',
  somebody: 'Um jogador',
  noLongerPlays: 'Já não jogas nesta liga',
  otherLeagues: 'Escolhe outra liga do clube:',
  askAdmin: 'Se for engano, fala com um admin do clube.',
  joinRequestsTitle: 'Pedidos de entrada',
  joinRequestsBody: (count: number): string =>
    count === 1 ? 'Uma pessoa quer entrar no clube.' : `${count} pessoas querem entrar no clube.`,
  openJoinRequests: 'Ver pedidos',
  createFailed: 'Não foi possível criar o jogo amigável.',
  cannotCreate: 'Nenhum canal permite criar jogos abertos. Pede a um admin da liga que os ative.',
  cannotCreateAdmin:
    'Nenhum canal permite criar jogos abertos. Ativa-os em Admin, em “Chat & Canais”, nos detalhes de um canal.',
  leagueFirst: 'Os jogos abertos são anunciados nos canais de uma liga. Cria primeiro uma liga, em Admin.',
  notInLeague: 'Os jogos abertos são anunciados nos canais de uma liga, e ainda não estás em nenhuma.',
};

const enGB: typeof ptPT = {
  createMatch: 'Create match',
  openGames: 'Open matches',
  openGamesKicker: 'Padel community',
  openGamesSubtitle: 'Find the right match and claim your place.',
  training: 'Training',
  broadcasts: 'Broadcasts',
  liveNow: 'Live now',
  trainingKind: 'Training',
  friendlyKind: 'Friendly',
  leagueKind: 'Official match',
  trainingWith: (coach) => `Training with ${coach}`,
  trainingSession: 'Technical training session',
  friendlyTitle: 'Match with friends',
  onePlayer: '1 player',
  players: (count) => `${count} players`,
  periods: { today: 'Today', tomorrow: 'Tomorrow', upcoming: 'Coming days' },
  eventType: 'Event',
  friendlyType: 'Friendly',
  levelLabel: 'Level',
  emptyPlace: (count) => `Place ${count}`,
  noOpenGames: 'There are no open matches for this period.',
  noOpenGamesHint: 'Try another date or create a new match from Home.',
  loadingTitle: 'Loading league data...',
  loadingBody: 'Syncing players, matches and standings.',
  openingChat: 'Opening...',
  openChat: 'Open chat',
  createChat: 'Create chat',
  submitBody: (round) => `The ${round} match needs a result or review.`,
  acceptTitle: 'Result to confirm',
  acceptBody: (submitter, round) => `${submitter} submitted the result for the ${round} match. Confirm the result.`,
  substituteTitle: 'Substitute to choose',
  substituteBody: (round) => `The ${round} match is waiting for you to choose a substitute.`,
  waitingBody: (round) => `The submitted result of ${round} is waiting for confirmation by a League Admin.`,
  round: 'Round',
  somebody: 'A player',
  noLongerPlays: 'You no longer play in this league',
  otherLeagues: 'Choose another league of the club:',
  askAdmin: 'If that is a mistake, talk to an admin of the club.',
  joinRequestsTitle: 'Join requests',
  joinRequestsBody: (count) =>
    count === 1 ? 'One person wants to join the club.' : `${count} people want to join the club.`,
  openJoinRequests: 'View requests',
  createFailed: 'Could not create the friendly match.',
  cannotCreate: 'No channel allows open matches. Ask an admin of the league to turn them on.',
  cannotCreateAdmin:
    'No channel allows open matches. Turn them on in Admin, under “Chat & Channels”, in the details of a channel.',
  leagueFirst: 'Open matches are announced in the channels of a league. Create a league first, in Admin.',
  notInLeague: 'Open matches are announced in the channels of a league, and you are not in one yet.',
};

const esES: typeof ptPT = {
  createMatch: 'Crear partido',
  openGames: 'Partidos abiertos',
  openGamesKicker: 'Comunidad de pádel',
  openGamesSubtitle: 'Encuentra el partido ideal y reserva tu plaza.',
  training: 'Entrenamientos',
  broadcasts: 'Transmisiones',
  liveNow: 'En directo',
  trainingKind: 'Entrenamiento',
  friendlyKind: 'Amistoso',
  leagueKind: 'Partido oficial',
  trainingWith: (coach) => `Entrenamiento con ${coach}`,
  trainingSession: 'Sesión de entrenamiento técnico',
  friendlyTitle: 'Partido entre amigos',
  onePlayer: '1 jugador',
  players: (count) => `${count} jugadores`,
  periods: { today: 'Hoy', tomorrow: 'Mañana', upcoming: 'Próximos días' },
  eventType: 'Evento',
  friendlyType: 'Amistoso',
  levelLabel: 'Nivel',
  emptyPlace: (count) => `Lugar ${count}`,
  noOpenGames: 'No hay partidos abiertos para este período.',
  noOpenGamesHint: 'Prueba otra fecha o crea un partido desde el inicio.',
  loadingTitle: 'Cargando datos de la liga...',
  loadingBody: 'Estamos sincronizando jugadores, partidos y clasificación.',
  openingChat: 'Abriendo...',
  openChat: 'Abrir chat',
  createChat: 'Crear chat',
  submitBody: (round) => `El partido de la ${round} necesita resultado o revisión.`,
  acceptTitle: 'Resultado por confirmar',
  acceptBody: (submitter, round) =>
    `${submitter} envió el resultado para el partido de la ${round}. Confirma el resultado.`,
  substituteTitle: 'Suplente por elegir',
  substituteBody: (round) => `El partido de la ${round} está pendiente de que elijas un suplente.`,
  waitingBody: (round) => `El resultado de la ${round} está esperando confirmación del Administrador de la Liga.`,
  round: 'Jornada',
  somebody: 'Un jugador',
  noLongerPlays: 'Ya no juegas en esta liga',
  otherLeagues: 'Elige otra liga del club:',
  askAdmin: 'Si es un error, habla con un administrador del club.',
  joinRequestsTitle: 'Solicitudes de entrada',
  joinRequestsBody: (count) =>
    count === 1 ? 'Una persona quiere entrar en el club.' : `${count} personas quieren entrar en el club.`,
  openJoinRequests: 'Ver solicitudes',
  createFailed: 'No se pudo crear el partido amistoso.',
  cannotCreate: 'Ningún canal permite crear partidos abiertos. Pide a un admin de la liga que los active.',
  cannotCreateAdmin:
    'Ningún canal permite crear partidos abiertos. Actívalos en Admin, en “Chat & Canales”, en los detalles de un canal.',
  leagueFirst: 'Los partidos abiertos se anuncian en los canales de una liga. Crea primero una liga, en Admin.',
  notInLeague: 'Los partidos abiertos se anuncian en los canales de una liga, y todavía no estás en ninguna.',
};

export type HomePageTexts = typeof ptPT;

export const homePageTexts: InLanguages<HomePageTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };

/** The texts of the home page in the user's language. */
export interface HomeWords {
  readonly language: AppLanguage;
  /** The current date. If it is set, cards show near days by name, such as "Hoje". */
  readonly today?: string;
  readonly shared: HomeTexts;
  readonly page: HomePageTexts;
}
