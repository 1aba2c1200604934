import { mapAdminAuditLog } from '../../core/data/clubs/admin-audit-log.record';
import type { StoredFields } from '../../core/data/document';
import { auditItems } from './audit-items.rules';

const itemOf = (stored: StoredFields) => {
  const log = mapAdminAuditLog('log', { actorUserId: 'olga', actorName: 'Olga Dias', entityId: 'clube', ...stored });
  return auditItems([log], 'pt-PT')[0];
};
const saved = (sections: unknown) => ({
  action: 'admin_permissions.updated',
  entityLabel: 'Clube Marlume',
  after: { sections },
});

describe('audit log', () => {
  it.each<[StoredFields, string]>([
    [saved({ players: true, matches: true, roles: false }), 'Clube Marlume: acesso a 2 secções.'],
    [saved({ players: true }), 'acesso a 1 secção.'],
    [saved({}), 'acesso a 0 secções.'],
    [saved(undefined), 'Administrador da Liga em Clube Marlume.'],
    [
      { action: 'league_admin.promoted', targetUserName: 'Rita Melo' },
      'Olga Dias atribuiu acesso administrativo a Rita Melo.',
    ],
    [{ action: 'league_admin.demoted', actorName: '' }, 'olga retirou o acesso administrativo a clube.'],
  ])('%o reads "… %s"', (stored, summary) => expect(itemOf(stored)?.summary.endsWith(summary)).toBe(true));

  it('omits a summary that repeats the heading', () => {
    expect(itemOf({ action: 'club_invite.created' })?.summary).toBe('');
  });

  it('shows an invalid date unchanged', () => {
    expect(itemOf({ createdAt: 'ontem' })?.dateLabel).toBe('ontem');
  });
});
