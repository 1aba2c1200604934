import type { AdminAuditLog } from '../../core/data/clubs/admin-audit-log.record';
import { fieldsOf } from '../../core/data/stored-values';
import type { AppLanguage } from '../../core/language/app-language';
import { dateFormat } from '../../core/language/date-format';
import { auditTexts } from './audit.texts';

/** What the list says of one action. */
export interface AdminAuditLogListItem {
  readonly id: string;
  readonly actionLabel: string;
  readonly dateLabel: string;
  readonly summary: string;
  readonly actorLabel: string;
  readonly targetLabel: string;
}

export function auditItems(logs: readonly AdminAuditLog[], language: AppLanguage): AdminAuditLogListItem[] {
  const texts = auditTexts[language];
  const dates = dateFormat(language, {
    day: '2-digit',
    month: 'short',
    year: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });
  return logs.map((log) => {
    const actorLabel = log.actorName || log.actorUserId;
    const targetLabel = log.targetUserName || log.entityLabel || log.targetUserId || log.entityId;
    const time = Date.parse(log.createdAt);
    const sections = log.action === 'admin_permissions.updated' ? fieldsOf(log.after?.['sections']) : undefined;
    const open = sections && Object.values(sections).filter((isOpen) => isOpen === true).length;
    return {
      id: log.id,
      actionLabel: texts.actions[log.action],
      dateLabel: Number.isNaN(time) ? log.createdAt : dates.format(time),
      summary:
        open === undefined
          ? (texts.summaries[log.action]?.(actorLabel, targetLabel) ?? log.action)
          : texts.permissionsCounted(actorLabel, targetLabel, open),
      actorLabel,
      targetLabel,
    };
  });
}
