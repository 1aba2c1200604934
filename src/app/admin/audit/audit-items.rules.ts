import type { AdminAuditLog } from '../../core/data/clubs/admin-audit-log.record';
import { fieldsOf } from '../../core/data/stored-values';
import type { AppLanguage } from '../../core/language/app-language';
import { formatTimestamp } from '../shared/timestamps.rules';
import { auditTexts } from './audit.texts';

export interface AdminAuditLogListItem {
  readonly id: string;
  readonly actionLabel: string;
  readonly dateLabel: string;
  /** Describes the action. Empty if this text would only repeat the heading. */
  readonly summary: string;
  readonly actorLabel: string;
  readonly targetLabel: string;
}

export function auditItems(logs: readonly AdminAuditLog[], language: AppLanguage): AdminAuditLogListItem[] {
  const texts = auditTexts[language];
  return logs.map((log) => {
    const actorLabel = log.actorName || log.actorUserId;
    const targetLabel = log.targetUserName || log.entityLabel || log.targetUserId || log.entityId;
    const sections = log.action === 'admin_permissions.updated' ? fieldsOf(log.after?.['sections']) : undefined;
    const open = sections && Object.values(sections).filter((isOpen) => isOpen === true).length;
    return {
      id: log.id,
      actionLabel: texts.actions[log.action],
      dateLabel: formatTimestamp(log.createdAt, language) || log.createdAt,
      summary:
        open === undefined
          ? (texts.summaries[log.action]?.(actorLabel, targetLabel) ?? '')
          : texts.permissionsCounted(actorLabel, targetLabel, open),
      actorLabel,
      targetLabel,
    };
  });
}
