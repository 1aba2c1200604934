import type { InLanguages } from '../../../core/language/app-language';

const ptPT = {
  tabs: {
    open_reports: 'Denúncias',
    resolved_reports: 'Tratadas',
    deleted_messages: 'Apagadas',
  },
  refresh: 'Atualizar logs',
  loading: 'A carregar...',
  loadFailed: 'Não foi possível carregar os logs de moderação.',
  empty: {
    open_reports: {
      title: 'Sem denúncias pendentes',
      body: 'Quando um jogador reportar uma mensagem, a denúncia aparece aqui.',
    },
    resolved_reports: {
      title: 'Ainda sem denúncias tratadas',
      body: 'As denúncias ignoradas, revistas ou com ação tomada ficam registadas aqui.',
    },
    deleted_messages: {
      title: 'Sem mensagens apagadas',
      body: 'Quando um admin apagar uma mensagem, o registo aparece aqui.',
    },
  },
  noText: 'Sem texto guardado.',
  reportedBy: 'Reportada por',
  deletedBy: 'Apagada por',
  detail: {
    reports: 'Denúncias de mensagens',
    report: 'Mensagem reportada',
    sender: 'Autor original',
    channel: 'Canal',
    reason: 'Motivo',
    status: 'Estado',
    reviewedBy: 'Revista por',
    dismiss: 'Ignorar',
    markReviewed: 'Marcar revista',
    actionTaken: 'Ação tomada',
    updating: 'A atualizar...',
    deletesNothing: 'Nenhuma destas opções apaga a mensagem. Só a podes apagar no chat.',
    openMessage: 'Ver mensagem no chat',
    deletions: 'Histórico de mensagens apagadas',
    deletion: 'Mensagem apagada',
    attachment: 'Anexo',
  },
  statuses: {
    open: 'Pendente',
    reviewed: 'Revista',
    dismissed: 'Ignorada',
    action_taken: 'Ação tomada',
  },
  reportedByPlayer: 'Mensagem reportada pelo jogador',
  decided: {
    open: 'Denúncia marcada como revista.',
    reviewed: 'Denúncia marcada como revista.',
    dismissed: 'Denúncia ignorada.',
    action_taken: 'Denúncia marcada com ação tomada.',
  },
  updateFailed: 'Não foi possível atualizar a denúncia.',
};

export type ModerationTexts = typeof ptPT;

const enGB: ModerationTexts = {
  tabs: {
    open_reports: 'Reports',
    resolved_reports: 'Resolved',
    deleted_messages: 'Deleted',
  },
  refresh: 'Refresh logs',
  loading: 'Loading...',
  loadFailed: 'Could not load moderation logs.',
  empty: {
    open_reports: {
      title: 'No pending reports',
      body: 'When a player reports a message, it will appear here.',
    },
    resolved_reports: {
      title: 'No resolved reports yet',
      body: 'Dismissed, reviewed, or actioned reports stay recorded here.',
    },
    deleted_messages: {
      title: 'No deleted messages',
      body: 'When an admin deletes a message, the record will appear here.',
    },
  },
  noText: 'No saved text.',
  reportedBy: 'Reported by',
  deletedBy: 'Deleted by',
  detail: {
    reports: 'Message reports',
    report: 'Reported message',
    sender: 'Original sender',
    channel: 'Channel',
    reason: 'Reason',
    status: 'Status',
    reviewedBy: 'Reviewed by',
    dismiss: 'Dismiss',
    markReviewed: 'Mark reviewed',
    actionTaken: 'Action taken',
    updating: 'Updating...',
    deletesNothing: 'None of these options deletes the message. You can only delete it in the chat.',
    openMessage: 'View message in the chat',
    deletions: 'Deleted message history',
    deletion: 'Deleted message',
    attachment: 'Attachment',
  },
  statuses: {
    open: 'Pending',
    reviewed: 'Reviewed',
    dismissed: 'Dismissed',
    action_taken: 'Action taken',
  },
  reportedByPlayer: 'Reported by player',
  decided: {
    open: 'Report marked as reviewed.',
    reviewed: 'Report marked as reviewed.',
    dismissed: 'Report dismissed.',
    action_taken: 'Report marked as action taken.',
  },
  updateFailed: 'Could not update the report.',
};

const esES: ModerationTexts = {
  tabs: {
    open_reports: 'Denuncias',
    resolved_reports: 'Tratadas',
    deleted_messages: 'Eliminadas',
  },
  refresh: 'Actualizar logs',
  loading: 'Cargando...',
  loadFailed: 'No fue posible cargar los logs de moderación.',
  empty: {
    open_reports: {
      title: 'Sin reportes pendientes',
      body: 'Cuando un jugador reporte un mensaje, aparecerá aquí.',
    },
    resolved_reports: {
      title: 'Aún sin reportes resueltos',
      body: 'Los reportes ignorados, revisados o con acción tomada quedarán registrados aquí.',
    },
    deleted_messages: {
      title: 'Sin mensajes eliminados',
      body: 'Cuando un admin elimine un mensaje, el registro aparecerá aquí.',
    },
  },
  noText: 'Sin texto guardado.',
  reportedBy: 'Reportada por',
  deletedBy: 'Eliminada por',
  detail: {
    reports: 'Reportes de mensajes',
    report: 'Mensaje reportado',
    sender: 'Autor original',
    channel: 'Canal',
    reason: 'Motivo',
    status: 'Estado',
    reviewedBy: 'Revisada por',
    dismiss: 'Ignorar',
    markReviewed: 'Marcar revisada',
    actionTaken: 'Acción tomada',
    updating: 'Actualizando...',
    deletesNothing: 'Ninguna de estas opciones elimina el mensaje. Solo puedes eliminarlo en el chat.',
    openMessage: 'Ver mensaje en el chat',
    deletions: 'Historial de mensajes eliminados',
    deletion: 'Mensaje eliminado',
    attachment: 'Adjunto',
  },
  statuses: {
    open: 'Pendiente',
    reviewed: 'Revisada',
    dismissed: 'Ignorada',
    action_taken: 'Acción tomada',
  },
  reportedByPlayer: 'Mensaje reportado por el jugador',
  decided: {
    open: 'Reporte marcado como revisado.',
    reviewed: 'Reporte marcado como revisado.',
    dismissed: 'Reporte ignorado.',
    action_taken: 'Reporte marcado con acción tomada.',
  },
  updateFailed: 'No fue posible actualizar el reporte.',
};

export const moderationTexts: InLanguages<ModerationTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
