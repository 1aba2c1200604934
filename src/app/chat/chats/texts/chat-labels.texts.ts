import type { InLanguages } from '../../../core/language/app-language';

const ptPT = {
  messageActions: 'Ações da mensagem',
  closeActions: 'Fechar menu de ações',
  closeEmoji: 'Fechar emojis',
  emoji: 'Emojis',
  closeAttachments: 'Fechar anexos',
  closeGameActions: 'Fechar ações do jogo',
  gameActions: 'Ações do jogo',
  closeReactions: 'Fechar reações',
  reactions: 'Reações',
  messageReactions: 'Reações da mensagem',
  conversations: 'Conversas',
  emptyTitle: 'As tuas conversas vão aparecer aqui.',
  emptyBody:
    'Assim que criares uma liga, vais poder falar diretamente com jogadores, divisões e equipas. Os canais de jogo serão criados só quando forem necessários.',
  createLeague: 'Criar liga',
  clubChatsLoadError: 'Não foi possível carregar os chats deste clube.',
};

const enGB: typeof ptPT = {
  messageActions: 'Message actions',
  closeActions: 'Close actions menu',
  closeEmoji: 'Close emojis',
  emoji: 'Emojis',
  closeAttachments: 'Close attachments',
  closeGameActions: 'Close match actions',
  gameActions: 'Match actions',
  closeReactions: 'Close reactions',
  reactions: 'Reactions',
  messageReactions: 'Message reactions',
  conversations: 'Conversations',
  emptyTitle: 'Your conversations will appear here.',
  emptyBody:
    'Once you create a league, you can talk directly with players, divisions and teams. Match channels will only be created when needed.',
  createLeague: 'Create league',
  clubChatsLoadError: 'Could not load this club’s chats.',
};

const esES: typeof ptPT = {
  messageActions: 'Acciones del mensaje',
  closeActions: 'Cerrar menú de acciones',
  closeEmoji: 'Cerrar emojis',
  emoji: 'Emojis',
  closeAttachments: 'Cerrar adjuntos',
  closeGameActions: 'Cerrar acciones del partido',
  gameActions: 'Acciones del partido',
  closeReactions: 'Cerrar reacciones',
  reactions: 'Reacciones',
  messageReactions: 'Reacciones del mensaje',
  conversations: 'Conversaciones',
  emptyTitle: 'Tus conversaciones aparecerán aquí.',
  emptyBody:
    'Cuando crees una liga, podrás hablar directamente con jugadores, divisiones y equipos. Los canales de partido solo se crearán cuando sean necesarios.',
  createLeague: 'Crear liga',
  clubChatsLoadError: 'No se pudieron cargar los chats de este club.',
};

export const chatLabels: InLanguages<typeof ptPT> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
