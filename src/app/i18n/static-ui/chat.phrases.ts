import type { Phrases } from './phrases';

export const chatPhrases: Phrases = {
  'Smiles da app': ['App emojis', 'Emojis de la app'],
  'Smiles adicionados': ['Added emojis', 'Emojis añadidos'],
  'Sem smiles adicionados.': ['No emojis added.', 'No hay emojis añadidos.'],
  'Smiles adicionados manualmente': ['Manually added emojis', 'Emojis añadidos manualmente'],
  'Fechar detalhes da denúncia': ['Close report details', 'Cerrar detalles de la denuncia'],
  'Fechar detalhes da mensagem apagada': ['Close deleted message details', 'Cerrar detalles del mensaje eliminado'],
  ON: ['ON', 'ACT.'],
  OFF: ['OFF', 'DES.'],
  'Chat e canais': ['Chat and channels', 'Chat y canales'],
  'Filtros de canais': ['Channel filters', 'Filtros de canales'],
  'Moderação do chat': ['Chat moderation', 'Moderación del chat'],
};
