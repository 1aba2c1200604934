import type { AppLanguage } from '../../../core/language/app-language';

const ptPT = {
  typeEvent: 'Evento',
  typeFriendly: 'Amigável',
  cancelledStatus: 'Cancelado',
  closedStatus: 'Fechado',
  openStatus: 'Aberto',
  leave: 'Desisto',
  join: 'Jogo',
  createMatch: 'Criar jogo',
  removeMatch: 'Apagar jogo',
  place: (number: number) => `Lugar ${number}`,
  loadingMatch: 'A carregar jogo amigável…',
  matchGone: 'Este jogo amigável já não está disponível.',
  retryMatch: 'Não foi possível atualizar este jogo. Tentar novamente',
  enlargeImage: (type: string) => `Ampliar imagem do ${type}`,
  closeImage: 'Fechar imagem ampliada',
  tomorrow: 'Amanhã',
  matchFailed: 'Não foi possível atualizar o jogo amigável.',

  cancelMatchTitle: 'Cancelar jogo?',
  cancelMatchBody: 'O card ficará na conversa como cancelado e mais ninguém poderá entrar no jogo.',
  keepMatch: 'Manter jogo',
  cancelMatch: 'Cancelar jogo',
};

const enGB: typeof ptPT = {
  typeEvent: 'Event',
  typeFriendly: 'Friendly',
  cancelledStatus: 'Cancelled',
  closedStatus: 'Full',
  openStatus: 'Open',
  leave: 'Leave',
  join: 'Play',
  createMatch: 'Create match',
  removeMatch: 'Cancel match',
  place: (number: number) => `Slot ${number}`,
  loadingMatch: 'Loading friendly match…',
  matchGone: 'This friendly match is no longer available.',
  retryMatch: 'Could not update this match. Try again',
  enlargeImage: (type: string) => `Enlarge ${type} image`,
  closeImage: 'Close enlarged image',
  tomorrow: 'Tomorrow',
  matchFailed: 'Could not update the friendly match.',

  cancelMatchTitle: 'Cancel match?',
  cancelMatchBody: 'The card will remain in the conversation as cancelled and no one else will be able to join.',
  keepMatch: 'Keep match',
  cancelMatch: 'Cancel match',
};

const esES: typeof ptPT = {
  typeEvent: 'Evento',
  typeFriendly: 'Amistoso',
  cancelledStatus: 'Cancelado',
  closedStatus: 'Completo',
  openStatus: 'Abierto',
  leave: 'Me retiro',
  join: 'Juego',
  createMatch: 'Crear partido',
  removeMatch: 'Cancelar partido',
  place: (number: number) => `Plaza ${number}`,
  loadingMatch: 'Cargando partido amistoso…',
  matchGone: 'Este partido amistoso ya no está disponible.',
  retryMatch: 'No se pudo actualizar este partido. Reintentar',
  enlargeImage: (type: string) => `Ampliar imagen del ${type}`,
  closeImage: 'Cerrar imagen ampliada',
  tomorrow: 'Mañana',
  matchFailed: 'No se pudo actualizar el partido amistoso.',

  cancelMatchTitle: '¿Cancelar partido?',
  cancelMatchBody: 'La tarjeta permanecerá en la conversación como cancelada y nadie más podrá unirse.',
  keepMatch: 'Mantener partido',
  cancelMatch: 'Cancelar partido',
};

export const friendlyMatchTexts: Readonly<Record<AppLanguage, typeof ptPT>> = {
  'pt-PT': ptPT,
  'en-GB': enGB,
  'es-ES': esES,
};
