import type { AppLanguage } from '../../../core/language/app-language';

const ptPT = {
  loadingOlder: 'A carregar mensagens anteriores…',
  searchMessages: 'Pesquisar nesta conversa',
  closeSearch: 'Fechar pesquisa',
  noSearchResult: 'Sem resultados',
  typeToSearch: 'Escreve para pesquisar',
  unknownDate: 'Data desconhecida',
  noticeTitle: 'Aviso de utilização',
  noticeBody:
    'O conteúdo das mensagens é da responsabilidade de quem o envia. Evita dados sensíveis, linguagem ofensiva ou conteúdo ilegal.',
  chooseChatTitle: 'Escolhe uma conversa',
  chooseChatBody: 'Seleciona um canal para veres mensagens e começares a conversar.',
  lostChatTitle: 'Já não tens acesso a esta conversa',
  lostChatBody: (title: string) => `Já não fazes parte de “${title}”, ou a conversa foi apagada. Escolhe outra.`,
  unsent: 'Ficou por enviar:',
  noMessages: 'Ainda não há mensagens neste chat.',
  noMessagesArchived: 'Este chat está arquivado e não tem mensagens.',

  react: 'Reagir',
  reply: 'Responder',
  copy: 'Copiar',
  copied: 'Copiado',
  replyingTo: (senderName: string) => `A responder a ${senderName}`,
  delete: 'Apagar',
  deleting: 'A apagar...',
  deleteTitle: 'Apagar mensagem?',
  deleteOwnBody: 'Esta mensagem será removida da conversa permanentemente e não poderá ser recuperada.',
  deleteOtherBody:
    'Esta mensagem será removida da conversa. Esta ação deve ser usada apenas para moderação de conteúdo inadequado, sensível ou fora das regras da liga.',
  deleteFailed: 'Não foi possível apagar a mensagem.',
  report: 'Denunciar',
  reporting: 'A reportar...',
  reportTitle: 'Denunciar mensagem?',
  reportBody:
    'Esta mensagem será enviada para revisão da administração. Usa esta opção apenas para conteúdo ofensivo, sensível, ilegal ou fora das regras da liga.',
  reported: 'Mensagem reportada. A administração irá rever.',
  reportFailed: 'Não foi possível reportar a mensagem.',
  cancel: 'Cancelar',
};

const enGB: typeof ptPT = {
  loadingOlder: 'Loading older messages…',
  searchMessages: 'Search in chat',
  closeSearch: 'Close search',
  noSearchResult: 'No results',
  typeToSearch: 'Type to search',
  unknownDate: 'Unknown date',
  noticeTitle: 'Usage notice',
  noticeBody:
    'Message content is the responsibility of the sender. Avoid sensitive data, offensive language, or illegal content.',
  chooseChatTitle: 'Choose a chat',
  chooseChatBody: 'Select a channel to view messages and start chatting.',
  lostChatTitle: 'You no longer have access to this chat',
  lostChatBody: (title) => `You are no longer part of “${title}”, or the chat was deleted. Choose another one.`,
  unsent: 'Not sent:',
  noMessages: 'There are no messages in this chat yet.',
  noMessagesArchived: 'This chat is archived and has no messages.',

  react: 'React',
  reply: 'Reply',
  copy: 'Copy',
  copied: 'Copied',
  replyingTo: (senderName: string) => `Replying to ${senderName}`,
  delete: 'Delete',
  deleting: 'Deleting...',
  deleteTitle: 'Delete message?',
  deleteOwnBody: 'This message will be permanently removed from the conversation and cannot be recovered.',
  deleteOtherBody:
    'This message will be removed from the conversation. This action should only be used to moderate inappropriate, sensitive, or rule-breaking content.',
  deleteFailed: 'Could not delete the message.',
  report: 'Report',
  reporting: 'Reporting...',
  reportTitle: 'Report message?',
  reportBody:
    'This message will be sent to admins for review. Use this only for offensive, sensitive, illegal, or rule-breaking content.',
  reported: 'Message reported. Admins will review it.',
  reportFailed: 'Could not report the message.',
  cancel: 'Cancel',
};

const esES: typeof ptPT = {
  loadingOlder: 'Cargando mensajes anteriores…',
  searchMessages: 'Buscar en esta conversación',
  closeSearch: 'Cerrar búsqueda',
  noSearchResult: 'Sin resultados',
  typeToSearch: 'Escribe para buscar',
  unknownDate: 'Fecha desconocida',
  noticeTitle: 'Aviso de uso',
  noticeBody:
    'El contenido de los mensajes es responsabilidad de quien los envía. Evita datos sensibles, lenguaje ofensivo o contenido ilegal.',
  chooseChatTitle: 'Elige una conversación',
  chooseChatBody: 'Selecciona un canal para ver mensajes y empezar a conversar.',
  lostChatTitle: 'Ya no tienes acceso a esta conversación',
  lostChatBody: (title) => `Ya no formas parte de “${title}”, o la conversación fue eliminada. Elige otra.`,
  unsent: 'Quedó sin enviar:',
  noMessages: 'Todavía no hay mensajes en este chat.',
  noMessagesArchived: 'Este chat está archivado y no tiene mensajes.',

  react: 'Reaccionar',
  reply: 'Responder',
  copy: 'Copiar',
  copied: 'Copiado',
  replyingTo: (senderName: string) => `Respondiendo a ${senderName}`,
  delete: 'Eliminar',
  deleting: 'Eliminando...',
  deleteTitle: '¿Eliminar mensaje?',
  deleteOwnBody: 'Este mensaje se eliminará permanentemente de la conversación y no se podrá recuperar.',
  deleteOtherBody:
    'Este mensaje será eliminado de la conversación. Esta acción debe usarse solo para moderar contenido inadecuado, sensible o fuera de las reglas de la liga.',
  deleteFailed: 'No fue posible eliminar el mensaje.',
  report: 'Denunciar',
  reporting: 'Reportando...',
  reportTitle: '¿Denunciar mensaje?',
  reportBody:
    'Este mensaje será enviado para revisión de la administración. Usa esta opción solo para contenido ofensivo, sensible, ilegal o fuera de las reglas de la liga.',
  reported: 'Mensaje reportado. La administración lo revisará.',
  reportFailed: 'No fue posible reportar el mensaje.',
  cancel: 'Cancelar',
};

export const messageTexts: Readonly<Record<AppLanguage, typeof ptPT>> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
