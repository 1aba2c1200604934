import type { AppLanguage } from '../../language/app-language';

const ptPT = {
  channelMissing: 'Canal de chat não encontrado.',
  channelNotStored: 'Canal de chat não encontrado.',
  channelNotOfMatch: 'O canal indicado não é um canal de jogo.',
  channelNotReady: 'O canal ainda não foi preparado para o chat v2.',
  noChannelChosen: 'Seleciona pelo menos um canal autorizado.',
  archived: 'Este canal está arquivado.',
  mentionsMixed: 'A menção @todos não pode ser combinada com menções individuais.',
  mentionAllForAdmins: 'Apenas administradores do canal podem usar @todos.',
  messageMissing: 'Mensagem não encontrada.',
  messageRemoved: 'Não é possível reagir a uma mensagem removida.',
  messageGone: 'Esta mensagem já foi removida.',
  noReactions: 'Esta mensagem não aceita reações.',
  systemMessage: 'As mensagens de sistema não podem ser apagadas.',
  messageOfAnother: 'Só podes apagar mensagens enviadas por ti.',
  nobodySignedIn: 'Utilizador não identificado.',
  nobodyDeletes: 'Não foi possível identificar o utilizador.',
  notificationsNotSaved: 'Não foi possível guardar as notificações deste canal.',
};

const enGB: typeof ptPT = {
  channelMissing: 'This chat was not found.',
  channelNotStored: 'This chat was not found.',
  channelNotOfMatch: 'This chat does not belong to a match.',
  channelNotReady: 'This chat is not ready yet. Try again in a moment.',
  noChannelChosen: 'Select at least one channel.',
  archived: 'This chat is archived.',
  mentionsMixed: 'Mention either everyone or individual people, not both.',
  mentionAllForAdmins: 'Only administrators of this chat can mention everyone.',
  messageMissing: 'Message not found.',
  messageRemoved: 'You cannot react to a removed message.',
  messageGone: 'This message has already been removed.',
  noReactions: 'You cannot react to this message.',
  systemMessage: 'System messages cannot be deleted.',
  messageOfAnother: 'You can only delete your own messages.',
  nobodySignedIn: 'Sign in to continue.',
  nobodyDeletes: 'Sign in to continue.',
  notificationsNotSaved: 'The notifications of this chat could not be saved.',
};

const esES: typeof ptPT = {
  channelMissing: 'No se ha encontrado este chat.',
  channelNotStored: 'No se ha encontrado este chat.',
  channelNotOfMatch: 'Este chat no es de un partido.',
  channelNotReady: 'Este chat todavía no está listo. Inténtalo en un momento.',
  noChannelChosen: 'Selecciona al menos un canal.',
  archived: 'Este chat está archivado.',
  mentionsMixed: 'Menciona a todos o a personas concretas, no ambas cosas.',
  mentionAllForAdmins: 'Solo los administradores de este chat pueden mencionar a todos.',
  messageMissing: 'Mensaje no encontrado.',
  messageRemoved: 'No puedes reaccionar a un mensaje eliminado.',
  messageGone: 'Este mensaje ya fue eliminado.',
  noReactions: 'Este mensaje no admite reacciones.',
  systemMessage: 'Los mensajes del sistema no se pueden borrar.',
  messageOfAnother: 'Solo puedes borrar tus propios mensajes.',
  nobodySignedIn: 'Inicia sesión para continuar.',
  nobodyDeletes: 'Inicia sesión para continuar.',
  notificationsNotSaved: 'No se pudieron guardar las notificaciones de este chat.',
};

export const chatRefusals: Readonly<Record<AppLanguage, typeof ptPT>> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
