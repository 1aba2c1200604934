import type { Phrases, TranslatedLanguage } from './phrases';

/**
 * Portuguese errors of services, when something could not be read or a file is rejected. The refusals of this app and
 * of the server functions have typed tables of their own.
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
const patterns: readonly (readonly [source: RegExp, enGB: string, esES: string])[] = [
  // The page already says what failed, so only the reason is shown.
  [/^Falha ao sincronizar chat em tempo real — [^:]+: (.+?)(?: · .+)?$/s, '$1', '$1'],
  [/^Falha ao (?:carregar|guardar|sincronizar) [^:]+: (.+)$/s, '$1', '$1'],
  [/^Erro ao carregar .+\.$/, 'This could not be loaded.', 'No se pudo cargar.'],
  [
    /^O ficheiro excede o limite de (\S+) MB\.$/,
    'The file is larger than $1 MB.',
    'El archivo supera el límite de $1 MB.',
  ],
];

/** Returns the translation of an error, or undefined for an unknown text. */
export function translateRefusal(text: string, language: TranslatedLanguage): string | undefined {
  const place = language === 'en-GB' ? 0 : 1;
  const sentence = Object.hasOwn(sentences, text) ? sentences[text] : undefined;
  if (sentence) return sentence[place];
  const known = patterns.find(([source]) => source.test(text));
  return known && text.replace(known[0], known[place + 1] as string);
}
