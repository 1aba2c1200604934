import { disabledHere, disabledThere } from '../../core/rights/disabled-account.rules';
import type { Phrases, TranslatedLanguage } from './phrases';

/**
 * Why something was refused, in the words of the server functions and of the app's services, which are Portuguese.
 * What the check of a result, an invitation, a new avatar and a change of the roster say stays so in every language.
 */
const sentences: Phrases = {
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
  'O canal ainda não foi preparado para o chat v2.': [
    'This chat is not ready yet. Try again in a moment.',
    'Este chat todavía no está listo. Inténtalo en un momento.',
  ],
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
  'Imagem inválida.': ['This picture cannot be used.', 'Esta imagen no se puede usar.'],
  'Fotografia inválida.': ['This photo cannot be used.', 'Esta fotografía no se puede usar.'],

  // Open games.
  'Não foi possível carregar os jogos amigáveis.': [
    'The open games could not be loaded.',
    'No se pudieron cargar los partidos abiertos.',
  ],
  'Inicia sessão para publicares a imagem.': [
    'Sign in to publish the picture.',
    'Inicia sesión para publicar la imagen.',
  ],
  'Formato inválido.': ['This format does not exist.', 'Este formato no existe.'],
  'Escolhe 4, 8 ou 12 jogadores.': ['Choose 4, 8 or 12 players.', 'Elige 4, 8 o 12 jugadores.'],
  'Escolhe um nível de M1 a M6.': ['Choose a level from M1 to M6.', 'Elige un nivel de M1 a M6.'],
  'Escolhe uma data e hora futuras.': ['Choose a date and time to come.', 'Elige una fecha y hora futuras.'],
  'Este jogo foi cancelado.': ['This match was cancelled.', 'Este partido fue cancelado.'],
  'Este jogo já está completo.': ['This match is already full.', 'Este partido ya está completo.'],
  'Este jogo já não está disponível.': ['This match is no longer available.', 'Este partido ya no está disponible.'],
  'Só quem criou o jogo o pode cancelar.': [
    'Only who created the match can cancel it.',
    'Solo quien creó el partido puede cancelarlo.',
  ],
  'A descrição pode ter no máximo 500 caracteres.': [
    'The description may have up to 500 characters.',
    'La descripción puede tener hasta 500 caracteres.',
  ],
  'Não podes publicar neste canal.': ['You cannot publish in this chat.', 'No puedes publicar en este chat.'],
  'Este canal não permite jogos amigáveis.': [
    'This chat takes no open games.',
    'Este chat no admite partidos abiertos.',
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
  'A integração com o YouTube ainda não está configurada.': [
    'The connection with YouTube is not set up yet.',
    'La integración con YouTube todavía no está configurada.',
  ],
  'Só os membros do clube podem pedir entrada.': [
    'Only members of the club can ask to join.',
    'Solo los miembros del club pueden pedir plaza.',
  ],
  'Já estás inscrito nesta turma.': ['You are in this class already.', 'Ya estás inscrito en esta clase.'],
  'Esta turma já não aceita pedidos.': ['This class takes no more requests.', 'Esta clase ya no acepta solicitudes.'],
  'Esta turma já não existe.': ['This class no longer exists.', 'Esta clase ya no existe.'],
  'A turma já está completa.': ['The class is already full.', 'La clase ya está completa.'],
  'Este jogador não pertence ao clube.': [
    'This player does not belong to the club.',
    'Este jugador no pertenece al club.',
  ],
  'Este treinador já não existe.': ['This coach no longer exists.', 'Este entrenador ya no existe.'],
  'Seleciona um treinador.': ['Choose a coach.', 'Selecciona un entrenador.'],
  'Indica o nome do treinador.': ["Enter the coach's name.", 'Indica el nombre del entrenador.'],
  'Estado do treinador inválido.': ['This status does not exist.', 'Este estado no existe.'],
  'Estado da turma inválido.': ['This status does not exist.', 'Este estado no existe.'],
  'Estado do vídeo inválido.': ['This status does not exist.', 'Este estado no existe.'],
  'Estado da liga inválido.': ['This status does not exist.', 'Este estado no existe.'],
  'Estado do clube inválido.': ['This status does not exist.', 'Este estado no existe.'],
  'A descrição pode ter no máximo 800 caracteres.': [
    'The description may have up to 800 characters.',
    'La descripción puede tener hasta 800 caracteres.',
  ],
  'A descrição pode ter no máximo 1200 caracteres.': [
    'The description may have up to 1200 characters.',
    'La descripción puede tener hasta 1200 caracteres.',
  ],
  'Não existem períodos livres onde caiba uma turma com esta duração.': [
    'No free period is long enough for such a class.',
    'No hay períodos libres donde quepa una clase de esta duración.',
  ],
  'Nível inválido.': ['This level does not exist.', 'Este nivel no existe.'],
  'Seleciona uma duração válida.': ['Choose how long the class is.', 'Selecciona una duración válida.'],
  'A lotação deve estar entre 1 e 30 jogadores.': [
    'A class has between 1 and 30 places.',
    'Una clase tiene entre 1 y 30 plazas.',
  ],
  'Indica uma data de início válida.': ['Enter a valid start date.', 'Indica una fecha de inicio válida.'],
  'Indica uma data de fim válida.': ['Enter a valid end date.', 'Indica una fecha de fin válida.'],
  'A data de fim não pode ser anterior ao início.': [
    'The end cannot come before the start.',
    'El fin no puede ser anterior al inicio.',
  ],
  'Escolhe dias válidos.': ['Choose valid days.', 'Elige días válidos.'],
  'Motivo inválido.': ['This reason cannot be used.', 'Este motivo no se puede usar.'],
  'Preenche uma hora válida em todos os horários.': [
    'Enter a valid time for every weekly slot.',
    'Rellena una hora válida en todos los horarios.',
  ],
  'Define pelo menos um horário semanal para a turma.': [
    'Give the class at least one weekly slot.',
    'Define al menos un horario semanal para la clase.',
  ],
  'A turma contém horários semanais repetidos.': [
    'The class has the same weekly slot twice.',
    'La clase contiene horarios semanales repetidos.',
  ],
  'Indica períodos de disponibilidade válidos.': [
    'Enter valid periods of availability.',
    'Indica períodos de disponibilidad válidos.',
  ],
  'Seleciona pelo menos um período de disponibilidade.': [
    'Choose at least one period of availability.',
    'Selecciona al menos un período de disponibilidad.',
  ],
  'Este vídeo já não existe.': ['This video no longer exists.', 'Este vídeo ya no existe.'],
  'Liga primeiro o canal do YouTube.': ['Link the YouTube channel first.', 'Vincula primero el canal de YouTube.'],
  'Indica o endereço, o @handle ou o ID de um canal do YouTube.': [
    'Enter the address, the @handle or the ID of a YouTube channel.',
    'Indica la dirección, el @handle o el ID de un canal de YouTube.',
  ],
  'A classificação do vídeo não pertence a este clube.': [
    'The league of this video does not belong to the club.',
    'La liga de este vídeo no pertenece al club.',
  ],

  // Joining a club.
  'Convite inválido.': ['This invitation is not valid.', 'Esta invitación no es válida.'],
  'Indica o código do convite.': ['Enter the code of the invitation.', 'Indica el código de la invitación.'],
  'Este convite já não existe.': ['This invitation no longer exists.', 'Esta invitación ya no existe.'],
  'Este convite já não está disponível.': [
    'This invitation is no longer available.',
    'Esta invitación ya no está disponible.',
  ],
  'Este convite não tem um email válido.': [
    'This invitation has no valid email address.',
    'Esta invitación no tiene un email válido.',
  ],
  'Este convite é para outro endereço, ou o teu email ainda não está confirmado.': [
    'This invitation is for another address, or your email is not confirmed yet.',
    'Esta invitación es para otra dirección, o tu email todavía no está confirmado.',
  ],
  'Confirma primeiro o email da tua conta.': [
    'Confirm the email of your account first.',
    'Confirma primero el email de tu cuenta.',
  ],
  'Já pertences a este clube.': ['You belong to this club already.', 'Ya perteneces a este club.'],
  'Este clube não está a aceitar pedidos de entrada.': [
    'This club takes no requests to join.',
    'Este club no acepta solicitudes de entrada.',
  ],
  'Demasiadas tentativas. Tenta mais tarde.': [
    'Too many tries. Try again later.',
    'Demasiados intentos. Inténtalo más tarde.',
  ],
  'Decisão inválida.': ['This answer is not possible.', 'Esta respuesta no es posible.'],
  'Este pedido já foi tratado.': ['This request has already been answered.', 'Esta solicitud ya fue respondida.'],
  'Este pedido já não existe.': ['This request no longer exists.', 'Esta solicitud ya no existe.'],
  'Esta ficha já não existe.': ['This profile no longer exists.', 'Esta ficha ya no existe.'],
  'Reativa primeiro esta ficha.': ['Reactivate this profile first.', 'Reactiva primero esta ficha.'],
  'A conta deste pedido já não existe.': [
    'The account behind this request no longer exists.',
    'La cuenta de esta solicitud ya no existe.',
  ],
  'Esta pessoa ainda não confirmou o email da sua conta.': [
    'This person has not confirmed their email yet.',
    'Esta persona todavía no ha confirmado su email.',
  ],
  'O clube tem duas fichas com este email. Junta-as antes de aceitares o pedido.': [
    'The club has two cards with this email. Merge them before you accept the request.',
    'El club tiene dos fichas con este email. Únelas antes de aceptar la solicitud.',
  ],
  'A ficha desta pessoa está desativada. Reativa-a antes de aceitares o pedido.': [
    "This person's card is turned off. Turn it on before you accept the request.",
    'La ficha de esta persona está desactivada. Reactívala antes de aceptar la solicitud.',
  ],
  'A ficha com este email já está associada a outra conta.': [
    'The card with this email belongs to another account already.',
    'La ficha con este email ya está asociada a otra cuenta.',
  ],
  'Escolhe como aceitar este pedido.': ['Choose how to accept this request.', 'Elige cómo aceptar esta solicitud.'],
  'Esta pessoa já tem uma ficha no clube.': [
    'This person has a card in the club already.',
    'Esta persona ya tiene una ficha en el club.',
  ],
  'Esta ficha não pode ser associada a este pedido.': [
    'This card cannot be linked to this request.',
    'Esta ficha no se puede asociar a esta solicitud.',
  ],

  // Disabled accounts.
  [disabledHere]: [
    'The club has disabled your account. Talk to whoever runs the club.',
    'El club ha desactivado tu cuenta. Habla con quien gestiona el club.',
  ],
  [disabledThere]: [
    "This person's account is disabled in the club. Enable it first.",
    'La cuenta de esta persona está desactivada en el club. Reactívala primero.',
  ],

  // Rosters.
  'Jogador não encontrado.': ['Player not found.', 'Jugador no encontrado.'],

  // Accounts, clubs and leagues.
  'Pedido inválido.': ['This request is not valid.', 'Esta solicitud no es válida.'],
  'Inicia sessão para continuar.': ['Sign in to continue.', 'Inicia sesión para continuar.'],
  'Não tens permissão para esta operação.': ['You have no right to do this.', 'No tienes permiso para esta operación.'],
  'Este clube está suspenso.': ['This club is suspended.', 'Este club está suspendido.'],
  'Este clube já não existe.': ['This club no longer exists.', 'Este club ya no existe.'],
  'Esta liga já não existe.': ['This league no longer exists.', 'Esta liga ya no existe.'],
  'Esta época já não existe.': ['This season no longer exists.', 'Esta temporada ya no existe.'],
  'Esta época já terminou, e outra está a decorrer.': [
    'This season has ended, and another one is running.',
    'Esta temporada ya terminó y hay otra en curso.',
  ],
  'Este jogador já não existe.': ['This player no longer exists.', 'Este jugador ya no existe.'],
  'Esta conta já não existe.': ['This account no longer exists.', 'Esta cuenta ya no existe.'],
  'Género inválido.': ['This gender cannot be used.', 'Este género no se puede usar.'],
  'Indica um email válido.': ['Enter a valid email address.', 'Indica un email válido.'],
  'Demasiados pedidos. Tenta mais tarde.': [
    'Too many requests. Try again later.',
    'Demasiadas solicitudes. Inténtalo más tarde.',
  ],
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
  'Indica o nome do clube.': ['Enter the name of the club.', 'Indica el nombre del club.'],
  'Indica o identificador do clube.': ['Enter the identifier of the club.', 'Indica el identificador del club.'],
  'Indica o nome do responsável.': ['Enter the name of who is in charge.', 'Indica el nombre del responsable.'],
  'Indica o email do responsável.': ['Enter the email of who is in charge.', 'Indica el email del responsable.'],
  'O identificador só pode ter letras, números e hífenes.': [
    'The identifier takes letters, numbers and hyphens only.',
    'El identificador solo puede tener letras, números y guiones.',
  ],
  'Já existe um clube com este identificador.': [
    'There is already a club with this identifier.',
    'Ya existe un club con este identificador.',
  ],
  'O clube precisa de estar suspenso e sem ligas ou jogadores.': [
    'The club must be suspended and without leagues or players.',
    'El club debe estar suspendido y sin ligas ni jugadores.',
  ],
  'O identificador escrito não corresponde ao do clube.': [
    'The typed identifier is not the one of the club.',
    'El identificador escrito no coincide con el del club.',
  ],
  'Indica o motivo do acesso.': ['Say why you need access.', 'Indica el motivo del acceso.'],
  'Esta ligação de suporte já foi utilizada, expirou ou é inválida.': [
    'This support link has been used, has expired or is not valid.',
    'Este enlace de soporte ya se ha usado, ha caducado o no es válido.',
  ],
  'A sessão de suporte não foi encontrada.': [
    'The support session was not found.',
    'No se ha encontrado la sesión de soporte.',
  ],
  'Esta conta não é a que iniciou a sessão de suporte.': [
    'The support session belongs to another account.',
    'La sesión de soporte es de otra cuenta.',
  ],
  'A sessão de suporte já terminou.': ['The support session has ended.', 'La sesión de soporte ya ha terminado.'],
  'A sessão de suporte expirou.': ['The support session has expired.', 'La sesión de soporte ha caducado.'],
};

/** What changes in a sentence, and its forms with `$1` in its place. The first one that fits decides. */
const patterns: readonly (readonly [source: RegExp, enGB: string, esES: string])[] = [
  // What failed stands on the page already, the reason comes in the reader's language.
  [/^Falha ao sincronizar chat em tempo real — [^:]+: (.+?)(?: · .+)?$/s, '$1', '$1'],
  [/^Falha ao (?:carregar|guardar|sincronizar) [^:]+: (.+)$/s, '$1', '$1'],
  [
    /^Já fizeste isto muitas vezes seguidas\. Tenta de novo daqui a (\d+) min\.$/,
    'You have done this many times in a row. Try again in $1 min.',
    'Ya has hecho esto muchas veces seguidas. Inténtalo de nuevo en $1 min.',
  ],
  [/^Pedido inválido: .+$/, 'This request is not valid.', 'Esta solicitud no es válida.'],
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
  [
    /^O horário "(.+)" está fora da disponibilidade do treinador\.$/,
    'The coach is not available at "$1".',
    'El entrenador no está disponible en el horario "$1".',
  ],
  [
    /^A lotação não pode ser inferior aos (\d+) jogadores inscritos\.$/,
    'The class has $1 players already: it needs a place for each.',
    'La clase ya tiene $1 jugadores: necesita una plaza para cada uno.',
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
