import type { AdminAuditAction } from '../../core/data/clubs/admin-audit-log.record';
import type { InLanguages } from '../../core/language/app-language';

type Summary = (actor: string, target: string) => string;

const ptPT = {
  eyebrow: 'Rastreabilidade',
  title: 'Auditoria',
  description: 'Consulta as ações administrativas registadas nesta liga.',
  refresh: 'Atualizar',
  refreshing: 'A carregar...',
  loading: 'A carregar auditoria...',
  emptyTitle: 'Ainda não há ações registadas.',
  emptyBody: 'Guarda permissões ou gere admins da liga para criar os primeiros registos.',
  actor: 'Actor',
  target: 'Alvo',
  unknownError: 'Erro desconhecido ao carregar auditoria.',
  actions: {
    'club_invite.created': 'Convite de clube criado',
    'player_invite.revoked': 'Convite revogado',
    'player_invite.accepted': 'Convite aceite',
    'admin_permissions.updated': 'Permissões alteradas',
    'league_admin.promoted': 'Admin da liga promovido',
    'league_admin.demoted': 'Admin da liga removido',
    'league_admin.orphan_removed': 'Acesso órfão removido',
    'player_invite.created': 'Convite criado',
  } satisfies Record<AdminAuditAction, string>,
  permissionsCounted: (actor: string, target: string, count: number) =>
    `${actor} alterou as permissões do Administrador da Liga em ${target}: acesso a ${count} ${count === 1 ? 'secção' : 'secções'}.`,
  summaries: {
    'admin_permissions.updated': (actor, target) =>
      `${actor} alterou as permissões do Administrador da Liga em ${target}.`,
    'league_admin.promoted': (actor, target) => `${actor} atribuiu acesso administrativo a ${target}.`,
    'league_admin.demoted': (actor, target) => `${actor} retirou o acesso administrativo a ${target}.`,
    'league_admin.orphan_removed': (actor, target) =>
      `${actor} removeu um acesso administrativo órfão associado a ${target}.`,
    'player_invite.created': (actor, target) => `${actor} criou um convite de acesso para ${target}.`,
    'player_invite.accepted': (_, target) => `${target} aceitou o convite e ligou a conta à liga.`,
    'player_invite.revoked': (actor, target) => `${actor} revogou o convite de acesso para ${target}.`,
  } as Readonly<Partial<Record<AdminAuditAction, Summary>>>,
};
export type AuditTexts = typeof ptPT;

const enGB: AuditTexts = {
  eyebrow: 'Traceability',
  title: 'Audit',
  description: 'Review administrative actions recorded in this league.',
  refresh: 'Refresh',
  refreshing: 'Loading...',
  loading: 'Loading audit logs...',
  emptyTitle: 'No actions recorded yet.',
  emptyBody: 'Save permissions or manage league admins to create the first records.',
  actor: 'Actor',
  target: 'Target',
  unknownError: 'Unknown error while loading audit logs.',
  actions: {
    'club_invite.created': 'Club invite created',
    'player_invite.revoked': 'Invite revoked',
    'player_invite.accepted': 'Invite accepted',
    'admin_permissions.updated': 'Permissions updated',
    'league_admin.promoted': 'League Admin promoted',
    'league_admin.demoted': 'League Admin removed',
    'league_admin.orphan_removed': 'Orphan access removed',
    'player_invite.created': 'Invite created',
  },
  permissionsCounted: (actor, target, count) =>
    `${actor} changed the League Admin permissions in ${target}: access to ${count} ${count === 1 ? 'section' : 'sections'}.`,
  summaries: {
    'admin_permissions.updated': (actor, target) => `${actor} changed the League Admin permissions in ${target}.`,
    'league_admin.promoted': (actor, target) => `${actor} granted admin access to ${target}.`,
    'league_admin.demoted': (actor, target) => `${actor} removed admin access from ${target}.`,
    'league_admin.orphan_removed': (actor, target) => `${actor} removed an orphan admin access linked to ${target}.`,
    'player_invite.created': (actor, target) => `${actor} created an access invite for ${target}.`,
    'player_invite.accepted': (_, target) => `${target} accepted the invite and linked the account to the league.`,
    'player_invite.revoked': (actor, target) => `${actor} revoked the access invite for ${target}.`,
  },
};

const esES: AuditTexts = {
  eyebrow: 'Trazabilidad',
  title: 'Auditoría',
  description: 'Consulta las acciones administrativas registradas en esta liga.',
  refresh: 'Actualizar',
  refreshing: 'Cargando...',
  loading: 'Cargando auditoría...',
  emptyTitle: 'Todavía no hay acciones registradas.',
  emptyBody: 'Guarda permisos o gestiona admins de la liga para crear los primeros registros.',
  actor: 'Actor',
  target: 'Objetivo',
  unknownError: 'Error desconocido al cargar auditoría.',
  actions: {
    'club_invite.created': 'Invitación de club creada',
    'player_invite.revoked': 'Invitación revocada',
    'player_invite.accepted': 'Invitación aceptada',
    'admin_permissions.updated': 'Permisos modificados',
    'league_admin.promoted': 'Admin de la liga promovido',
    'league_admin.demoted': 'Admin de la liga eliminado',
    'league_admin.orphan_removed': 'Acceso sin jugador eliminado',
    'player_invite.created': 'Invitación creada',
  },
  permissionsCounted: (actor, target, count) =>
    `${actor} cambió los permisos del Administrador de Liga en ${target}: acceso a ${count} ${count === 1 ? 'sección' : 'secciones'}.`,
  summaries: {
    'admin_permissions.updated': (actor, target) =>
      `${actor} cambió los permisos del Administrador de Liga en ${target}.`,
    'league_admin.promoted': (actor, target) => `${actor} dio acceso administrativo a ${target}.`,
    'league_admin.demoted': (actor, target) => `${actor} retiró el acceso administrativo a ${target}.`,
    'league_admin.orphan_removed': (actor, target) =>
      `${actor} eliminó un acceso administrativo huérfano asociado a ${target}.`,
    'player_invite.created': (actor, target) => `${actor} creó una invitación de acceso para ${target}.`,
    'player_invite.accepted': (_, target) => `${target} aceptó la invitación y vinculó la cuenta a la liga.`,
    'player_invite.revoked': (actor, target) => `${actor} revocó la invitación de acceso para ${target}.`,
  },
};

export const auditTexts: InLanguages<AuditTexts> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };
