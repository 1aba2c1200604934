import { refusalTexts, type RefusalReason } from '../../core/connection/refusals.texts';
import type { Phrases, TranslatedLanguage } from './phrases';

/** What the server functions refuse with, and services of the app that do the same without them. */
const alsoRefusedHere = [
  'channelNotReady',
  'youTubeNotSetUp',
  'disabledHere',
  'disabledThere',
] as const satisfies RefusalReason[];

/**
 * Why something was refused, in the words of the app's own services, which are Portuguese. The server functions have
 * theirs in `core/connection/refusals.texts.ts`.
 * What the check of a result, an invitation, a new avatar and a change of the roster say stays so in every language.
 */
const sentences: Phrases = {
  ...Object.fromEntries(
    alsoRefusedHere.map((reason) => [
      refusalTexts['pt-PT'][reason],
      [refusalTexts['en-GB'][reason], refusalTexts['es-ES'][reason]],
    ]),
  ),
  // Results.
  'Jogo não encontrado.': ['Match not found.', 'Partido no encontrado.'],
  'Jogador de origem e substituto são obrigatórios.': [
    'Choose the player and who replaces them.',
    'Elige al jugador y a quien lo sustituye.',
  ],
  'A alteração de data não tem uma nova data/hora válida.': [
    'The change has no valid new date and time.',
    'El cambio no tiene una nueva fecha y hora válidas.',
  ],
  'Este jogo já está finalizado.': ['This match is already final.', 'Este partido ya está finalizado.'],

  // Conversations.
  'Canal de chat não encontrado.': ['This chat was not found.', 'No se ha encontrado este chat.'],
  'Canal de chat não encontrado no Firestore.': ['This chat was not found.', 'No se ha encontrado este chat.'],
  'O canal indicado não é um canal de jogo.': ['This chat belongs to no match.', 'Este chat no es de un partido.'],
  'Este canal ainda não está preparado para o Chat v2.': [
    'This chat is not ready yet. Try again in a moment.',
    'Este chat todavía no está listo. Inténtalo en un momento.',
  ],
  'Este canal está arquivado.': ['This chat is archived.', 'Este chat está archivado.'],
  'Erro ao guardar mensagem do chat.': ['The message could not be sent.', 'No se pudo enviar el mensaje.'],
  'A menção @todos não pode ser combinada com menções individuais.': [
    'Mention either everyone or single people.',
    'Menciona a todos o a personas concretas, no ambas cosas.',
  ],
  'Apenas administradores do canal podem usar @todos.': [
    'Only administrators of this chat can mention everyone.',
    'Solo los administradores de este chat pueden mencionar a todos.',
  ],
  'Mensagem não encontrada.': ['Message not found.', 'Mensaje no encontrado.'],
  'Não é possível reagir a uma mensagem removida.': [
    'You cannot react to a removed message.',
    'No puedes reaccionar a un mensaje eliminado.',
  ],
  'Esta mensagem não aceita reações.': ['This message takes no reactions.', 'Este mensaje no admite reacciones.'],
  'As mensagens de sistema não podem ser apagadas.': [
    'System messages cannot be deleted.',
    'Los mensajes del sistema no se pueden borrar.',
  ],
  'Só podes apagar mensagens enviadas por ti.': [
    'You can only delete your own messages.',
    'Solo puedes borrar tus propios mensajes.',
  ],
  'Utilizador não identificado.': ['Sign in to continue.', 'Inicia sesión para continuar.'],
  'Não foi possível identificar o utilizador.': ['Sign in to continue.', 'Inicia sesión para continuar.'],
  'Não foi possível carregar os participantes.': [
    'The people in this chat could not be loaded.',
    'No se pudieron cargar los participantes.',
  ],
  'Não foi possível guardar as notificações deste canal.': [
    'The notifications of this chat could not be saved.',
    'No se pudieron guardar las notificaciones de este chat.',
  ],

  // Pictures and files.
  'Os anexos estão desativados para esta liga.': [
    'Attachments are turned off in this league.',
    'Los archivos adjuntos están desactivados en esta liga.',
  ],
  'Este tipo de ficheiro não é permitido.': [
    'This type of file is not allowed.',
    'Este tipo de archivo no está permitido.',
  ],
  'O ficheiro selecionado não contém uma imagem válida.': [
    'This file holds no valid picture.',
    'Este archivo no contiene una imagen válida.',
  ],
  'Não foi possível determinar as dimensões da imagem.': [
    'The size of this picture could not be read.',
    'No se pudo leer el tamaño de esta imagen.',
  ],
  'A imagem tem uma resolução demasiado elevada para ser processada em segurança.': [
    'This picture is too large. Choose a smaller one.',
    'Esta imagen es demasiado grande. Elige una más pequeña.',
  ],
  'Escolhe uma imagem PNG, JPG ou WebP.': ['Choose a PNG, JPG or WebP picture.', 'Elige una imagen PNG, JPG o WebP.'],
  'Escolhe uma imagem JPG, PNG ou WEBP até 5 MB.': [
    'Choose a JPG, PNG or WebP picture of up to 5 MB.',
    'Elige una imagen JPG, PNG o WebP de hasta 5 MB.',
  ],
  'Escolhe uma fotografia JPG, PNG ou WebP.': [
    'Choose a JPG, PNG or WebP photo.',
    'Elige una fotografía JPG, PNG o WebP.',
  ],
  'A imagem da liga deve ter 512 KB ou menos.': [
    'The picture of the league may have up to 512 KB.',
    'La imagen de la liga puede tener hasta 512 KB.',
  ],
  'A fotografia do treinador deve ter no máximo 5 MB.': [
    'The photo of a coach may have up to 5 MB.',
    'La fotografía del entrenador puede tener hasta 5 MB.',
  ],
  'A imagem do canal deve ser PNG, JPG/JPEG ou WebP.': [
    'Choose a PNG, JPG or WebP picture.',
    'Elige una imagen PNG, JPG o WebP.',
  ],
  'A imagem do canal deve ter no máximo 512 KB.': [
    'The picture of a chat may have up to 512 KB.',
    'La imagen de un chat puede tener hasta 512 KB.',
  ],

  // Open games.
  'Não foi possível carregar os jogos amigáveis.': [
    'The open games could not be loaded.',
    'No se pudieron cargar los partidos abiertos.',
  ],
  'Inicia sessão para publicares a imagem.': [
    'Sign in to publish the picture.',
    'Inicia sesión para publicar la imagen.',
  ],

  // Training and broadcasts.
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

  // Joining a club.
  'Convite inválido.': ['This invitation is not valid.', 'Esta invitación no es válida.'],

  // Rosters.
  'Jogador não encontrado.': ['Player not found.', 'Jugador no encontrado.'],

  // Accounts, clubs and leagues.
  'O utilizador autenticado não tem email.': [
    'Your account has no email address.',
    'Tu cuenta no tiene un email asociado.',
  ],
  'Erro ao sincronizar dados da liga.': [
    'The league could not be loaded.',
    'No se pudieron cargar los datos de la liga.',
  ],
  'O clube da sessão de suporte já não existe.': [
    'The club of this support session no longer exists.',
    'El club de la sesión de soporte ya no existe.',
  ],
  'Seleciona um clube antes de guardar as permissões.': [
    'Choose a club before you save the permissions.',
    'Selecciona un club antes de guardar los permisos.',
  ],
  'O clube tem demasiadas ligas para atualizar numa única operação.': [
    'The club has too many leagues to change them all at once.',
    'El club tiene demasiadas ligas para actualizarlas de una vez.',
  ],
};

/** What changes in a sentence, and its forms with `$1` in its place. The first one that fits decides. */
const patterns: readonly (readonly [source: RegExp, enGB: string, esES: string])[] = [
  // What failed stands on the page already, the reason comes in the reader's language.
  [/^Falha ao sincronizar chat em tempo real — [^:]+: (.+?)(?: · .+)?$/s, '$1', '$1'],
  [/^Falha ao (?:carregar|guardar|sincronizar) [^:]+: (.+)$/s, '$1', '$1'],
  [/^Erro ao carregar .+\.$/, 'This could not be loaded.', 'No se pudo cargar.'],
  [
    /^Tipo de ficheiro não permitido\. Tipos aceites: (.+)\.$/,
    'This type of file is not allowed. Choose one of these: $1.',
    'Tipo de archivo no permitido. Tipos admitidos: $1.',
  ],
  [
    /^O ficheiro excede o limite de (\S+) MB\.$/,
    'The file is larger than $1 MB.',
    'El archivo supera el límite de $1 MB.',
  ],
];

/** Undefined for a text that is no known refusal. */
export function translateRefusal(text: string, language: TranslatedLanguage): string | undefined {
  const place = language === 'en-GB' ? 0 : 1;
  const sentence = Object.hasOwn(sentences, text) ? sentences[text] : undefined;
  if (sentence) return sentence[place];
  const known = patterns.find(([source]) => source.test(text));
  return known && text.replace(known[0], known[place + 1] as string);
}
