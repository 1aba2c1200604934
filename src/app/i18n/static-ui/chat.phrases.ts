import type { Phrases } from './phrases';

export const chatPhrases = {
  'Emojis da app': ['App emojis', 'Emojis de la app'],
  'Emojis adicionados': ['Added emojis', 'Emojis añadidos'],
  'Sem emojis adicionados.': ['No emojis added.', 'No hay emojis añadidos.'],
  'Emojis adicionados manualmente': ['Manually added emojis', 'Emojis añadidos manualmente'],
  'Fechar detalhes da denúncia': ['Close report details', 'Cerrar detalles de la denuncia'],
  'Fechar detalhes da mensagem apagada': ['Close deleted message details', 'Cerrar detalles del mensaje eliminado'],
  ON: ['ON', 'ACT.'],
  OFF: ['OFF', 'DES.'],
  'Chat e canais': ['Chat and channels', 'Chat y canales'],
  'Filtros de canais': ['Channel filters', 'Filtros de canales'],
  'Moderação do chat': ['Chat moderation', 'Moderación del chat'],
} satisfies Phrases;
