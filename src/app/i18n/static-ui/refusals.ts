import { translationIn, type Phrases, type TranslatedLanguage, type Translations } from './phrases';

/**
 * Portuguese texts of services, mostly errors when something could not be read or a file is rejected. The refusals of
 * this app and of the server functions have typed tables of their own.
 */
const sentences: Phrases = {
  'Erro ao guardar mensagem do chat.': ['The message could not be sent.', 'No se pudo enviar el mensaje.'],
  'Não foi possível carregar os participantes.': [
    'The people in this chat could not be loaded.',
    'No se pudieron cargar los participantes.',
  ],
  'Os anexos estão desativados para esta liga.': [
    'Attachments are turned off in this league.',
    'Los archivos adjuntos están desactivados en esta liga.',
  ],
  'Jogador substituído: fica com 0 pontos neste jogo.': [
    'Replaced player: gets 0 points in this match.',
    'Jugador sustituido: se queda con 0 puntos en este partido.',
  ],
  'Substituto convidado: joga no canal/jogo, mas não pontua na classificação.': [
    'Guest substitute: plays this match, but does not score in the standings.',
    'Suplente invitado: juega este partido, pero no puntúa en la clasificación.',
  ],
  'Preenche pelo menos um set do resultado.': ['Enter at least one set.', 'Rellena al menos un set.'],
  'Este tipo de ficheiro não é permitido.': [
    'This type of file is not allowed.',
    'Este tipo de archivo no está permitido.',
  ],
  'Não foi possível carregar os jogos amigáveis.': [
    'The open matches could not be loaded.',
    'No se pudieron cargar los partidos abiertos.',
  ],
  'Não foi possível carregar as aulas.': ['The classes could not be loaded.', 'No se pudieron cargar las clases.'],
  'Este ambiente ainda não tem acesso à funcionalidade Aulas.': [
    'Training is not available here yet.',
    'Las clases todavía no están disponibles aquí.',
  ],
  'Não foi possível carregar as transmissões.': [
    'The broadcasts could not be loaded.',
    'No se pudieron cargar las transmisiones.',
  ],
  'Este ambiente ainda não tem acesso à funcionalidade Transmissões.': [
    'Broadcasts are not available here yet.',
    'Las transmisiones todavía no están disponibles aquí.',
  ],
  'Erro ao sincronizar dados da liga.': [
    'The league could not be loaded.',
    'No se pudieron cargar los datos de la liga.',
  ],
  'Serviço de autenticação indisponível. Preenche primeiro o ficheiro firebase.config.': [
    'Accounts are not available: fill in firebase.config first.',
    'Las cuentas no están disponibles: completa primero firebase.config.',
  ],
  'A integração com o YouTube ainda não está configurada.': [
    'The connection with YouTube is not set up yet.',
    'La integración con YouTube todavía no está configurada.',
  ],
};

/** Sentences with a variable part, which `$1` inserts. The first match is used. */
const patterns: readonly (readonly [source: RegExp, ...translations: Translations])[] = [
  // The page already says what failed, so only the reason is shown.
  [/^Falha ao sincronizar chat em tempo real — [^:]+: (.+?)(?: · .+)?$/s, '$1', '$1'],
  [/^Falha ao (?:carregar|guardar|sincronizar) [^:]+: (.+)$/s, '$1', '$1'],
  [/^Erro ao carregar .+\.$/, 'This could not be loaded.', 'No se pudo cargar.'],
  [
    /^O ficheiro excede o limite de (\S+) MB\.$/,
    'The file is larger than $1 MB.',
    'El archivo supera el límite de $1 MB.',
  ],
  // Why a result is refused.
  [/^(Set \d+): usa apenas números inteiros\.$/, '$1: use whole numbers only.', '$1: usa solo números enteros.'],
  [
    /^(Set \d+): o resultado não pode ter valores negativos\.$/,
    '$1: the games cannot be negative.',
    '$1: los juegos no pueden ser negativos.',
  ],
  [
    /^(Set \d+): um set não pode terminar empatado\.$/,
    '$1: a set cannot end in a tie.',
    '$1: un set no puede terminar empatado.',
  ],
  [
    /^(Set \d+): 7-6 só é permitido quando o tie-break está ativo na liga\.$/,
    '$1: 7-6 is only allowed if the league plays tie-breaks.',
    '$1: 7-6 solo se permite si la liga juega tie-break.',
  ],
  [
    /^(Set \d+): resultado inválido\. Usa 6-0 a 6-4, 7-5 ou 7-6\.$/,
    '$1: invalid score. Use 6-0 to 6-4, 7-5 or 7-6.',
    '$1: resultado no válido. Usa de 6-0 a 6-4, 7-5 o 7-6.',
  ],
  [
    /^(Set \d+): resultado inválido\. Usa 6-0 a 6-4 ou 7-5\.$/,
    '$1: invalid score. Use 6-0 to 6-4 or 7-5.',
    '$1: resultado no válido. Usa de 6-0 a 6-4 o 7-5.',
  ],
  [
    /^Este jogo permite no máximo (\d+) sets?\.$/,
    'Most sets in this match: $1.',
    'Máximo de sets en este partido: $1.',
  ],
  [
    /^O jogo já tinha vencedor antes do set (\d+)\. .+$/,
    'The match was already won before set $1. Remove the extra sets, or allow playing all sets under Structure & Rules.',
    'El partido ya tenía ganador antes del set $1. Quita los sets extra o activa jugar todos los sets en Estructura y Reglas.',
  ],
  [
    /^Resultado incompleto: uma equipa tem de ganhar (\d+) sets?\.$/,
    'Incomplete result. Sets needed to win: $1.',
    'Resultado incompleto. Sets necesarios para ganar: $1.',
  ],
];

/** Returns the translation of an error, or undefined for an unknown text. */
export function translateRefusal(text: string, language: TranslatedLanguage): string | undefined {
  const sentence = Object.hasOwn(sentences, text) ? sentences[text] : undefined;
  if (sentence) return translationIn(language, sentence);
  const known = patterns.find(([source]) => source.test(text));
  if (!known) return undefined;
  const [source, ...translations] = known;
  return text.replace(source, translationIn(language, translations));
}
