import { nowText } from '../../tools/time';
import type { StoredFields } from '../document';
import { fieldsOf, oneOf, optionalText, text } from '../stored-values';

const adminAuditActions = [
  'admin_permissions.updated',
  'league_admin.promoted',
  'league_admin.demoted',
  'league_admin.orphan_removed',
  'club_invite.created',
  'player_invite.created',
  'player_invite.accepted',
  'player_invite.revoked',
] as const;
export type AdminAuditAction = (typeof adminAuditActions)[number];

const adminAuditEntityTypes = [
  'user',
  'league',
  'leagueMember',
  'leagueMemberAccess',
  'divisionMember',
  'adminDashboardSettings',
  'playerInvite',
] as const;
type AdminAuditEntityType = (typeof adminAuditEntityTypes)[number];

export interface AdminAuditLog {
  readonly id: string;
  readonly leagueId: string;
  readonly actorUserId: string;
  readonly actorName?: string;
  readonly action: AdminAuditAction;
  readonly entityType: AdminAuditEntityType;
  readonly entityId: string;
  readonly entityLabel?: string;
  readonly targetUserId?: string;
  readonly targetUserName?: string;
  readonly before: StoredFields | null;
  readonly after: StoredFields | null;
  readonly metadata?: StoredFields;
  readonly createdAt: string;
}

export const mapAdminAuditLog = (id: string, stored: StoredFields): AdminAuditLog => ({
  id,
  leagueId: text(stored['leagueId']),
  actorUserId: text(stored['actorUserId']),
  actorName: optionalText(stored['actorName']),
  action: oneOf(adminAuditActions, stored['action'], 'admin_permissions.updated'),
  entityType: oneOf(adminAuditEntityTypes, stored['entityType'], 'league'),
  entityId: text(stored['entityId'], id),
  entityLabel: optionalText(stored['entityLabel']),
  targetUserId: optionalText(stored['targetUserId']),
  targetUserName: optionalText(stored['targetUserName']),
  before: fieldsOf(stored['before']) ?? null,
  after: fieldsOf(stored['after']) ?? null,
  metadata: fieldsOf(stored['metadata']),
  createdAt: optionalText(stored['createdAt']) ?? nowText(),
});
