import type { InLanguages } from '../../core/language/app-language';

const ptPT = {
  open: 'Abrir notificações',
  close: 'Fechar notificações',
  title: 'Notificações',
  unreadCount: (count: number) => (count === 1 ? '1 notificação não lida' : `${count} notificações não lidas`),
  unread: 'Não lidas',
  read: 'Lidas',
  noneUnread: 'Sem notificações por ler',
  noneRead: 'Sem notificações lidas',
  whatComes: 'Quando houver algo importante, aparece aqui.',
  remove: 'Apagar notificação',
};

export type NotificationPanelTexts = typeof ptPT;

const enGB: NotificationPanelTexts = {
  open: 'Open notifications',
  close: 'Close notifications',
  title: 'Notifications',
  unreadCount: (count) => (count === 1 ? '1 unread notification' : `${count} unread notifications`),
  unread: 'Unread',
  read: 'Read',
  noneUnread: 'No unread notifications',
  noneRead: 'No read notifications',
  whatComes: 'Important updates will appear here.',
  remove: 'Delete notification',
};

const esES: NotificationPanelTexts = {
  open: 'Abrir notificaciones',
  close: 'Cerrar notificaciones',
  title: 'Notificaciones',
  unreadCount: (count) => (count === 1 ? '1 notificación sin leer' : `${count} notificaciones sin leer`),
  unread: 'No leídas',
  read: 'Leídas',
  noneUnread: 'Sin notificaciones sin leer',
  noneRead: 'Sin notificaciones leídas',
  whatComes: 'Cuando haya algo importante, aparecerá aquí.',
  remove: 'Eliminar notificación',
};

export const notificationPanelTexts: InLanguages<NotificationPanelTexts> = {
  'pt-PT': ptPT,
  'en-GB': enGB,
  'es-ES': esES,
};
