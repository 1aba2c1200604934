import { computed, effect, inject, linkedSignal, signal, untracked, type Signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import { oneAtATime } from '../../core/connection/one-at-a-time';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { nowText } from '../../core/tools/time';
import { DialogsService } from '../../shared/dialogs.service';
import { keptForm } from '../../shared/kept-form';
import { AdminAuditService } from '../shared/admin-audit.service';
import {
  isActionPermission,
  isSectionPermission,
  normalizeLeagueAdminActionPermissionRecord,
  normalizeLeagueAdminActionPermissions,
  normalizeLeagueAdminSectionPermissionRecord,
} from '../../core/rights/admin-permissions.rules';
import { missingFor, withActionToggled, withSectionToggled, type PermissionDraft } from './permission-edits.rules';
import type { RolesTexts } from './roles.texts';

export type PermissionsTopic = ReturnType<typeof permissionsTopic>;

/** Edits what the club's league admins may open and do. */
export function permissionsTopic(texts: Signal<RolesTexts>) {
  const access = inject(GlobalAdminAccessService);
  const { selectedClub } = inject(ClubContextService);
  const { selectedLeague } = inject(LeagueContextService);
  const { currentUser } = inject(CurrentUserService);
  const audit = inject(AdminAuditService);
  const dialogs = inject(DialogsService);

  const clubId = computed(() => selectedClub()?.id ?? '');
  /** The club whose permissions are loaded. Until then, the draft has the defaults, which must not be saved. */
  const readClubId = signal<string | undefined>(undefined);
  const isRead = computed(() => readClubId() === clubId() || access.settings() !== null);
  const form = keptForm(
    (): PermissionDraft => {
      const stored = access.settings();
      const sections = normalizeLeagueAdminSectionPermissionRecord(stored?.sections);
      return { sections, actions: normalizeLeagueAdminActionPermissionRecord(stored?.actions, sections) };
    },
    () => `permissions ${clubId()}`,
    isRead,
  );
  const draft = form.value;
  /** The time of the edit. It stays the same when a save is retried, so that the audit log has only one entry. */
  const decidedAt = linkedSignal({ source: draft, computation: () => nowText() });

  const error = linkedSignal<string, string | null>({ source: clubId, computation: () => null });
  const { busy: saving, run } = oneAtATime(error, clubId);

  async function readLeagueAdminPermissions(): Promise<void> {
    const id = clubId();
    error.set(null);
    try {
      await access.loadSettings();
      readClubId.set(id);
    } catch (failure) {
      if (clubId() === id) error.set(failureText(failure, texts().notRead));
    }
  }
  effect(() => {
    clubId();
    untracked(() => void readLeagueAdminPermissions());
  });

  function toggleLeagueAdminPermission(key: string): void {
    if (isRead() && isSectionPermission(key) && key in texts().sections) form.edit(withSectionToggled(draft(), key));
  }

  /** Why an action can't be enabled yet; "" if it can. */
  function getDashboardActionPermissionDependencyLabel(key: string): string {
    const missing = missingFor(draft(), key);
    return missing ? texts()[missing] : '';
  }
  const canConfigureLeagueAdminActionPermission = (key: string): boolean =>
    getDashboardActionPermissionDependencyLabel(key) === '';

  async function presentPermissionDependencyAlert(key: string): Promise<void> {
    const message = getDashboardActionPermissionDependencyLabel(key);
    await dialogs.confirm({ heading: texts().blockedTitle, message, confirm: texts().understood });
  }

  function toggleLeagueAdminActionPermission(key: string): void {
    if (isRead() && isActionPermission(key)) form.edit(withActionToggled(draft(), key));
  }

  async function onLeagueAdminActionPermissionClick(key: string): Promise<void> {
    if (canConfigureLeagueAdminActionPermission(key)) toggleLeagueAdminActionPermission(key);
    else await presentPermissionDependencyAlert(key);
  }

  async function store(leagueId: string, userId: string): Promise<void> {
    const club = selectedClub();
    const { sections } = draft();
    const actions = normalizeLeagueAdminActionPermissions(draft().actions, sections);
    const entry = audit.entryOf({
      action: 'admin_permissions.updated',
      entityType: 'adminDashboardSettings',
      entityId: club?.id ?? leagueId,
      entityLabel: club?.name ?? selectedLeague()?.name,
      before: null,
      after: { sections, actions },
      metadata: { clubId: club?.id ?? '', source: 'roles_permissions_section', scope: 'club' },
    });
    await access.saveSettings({ sections, actions, updatedAt: decidedAt(), updatedByUserId: userId }, entry);
  }

  async function saveLeagueAdminPermissions(): Promise<void> {
    const [league, user] = [selectedLeague(), currentUser()];
    if (!league || !user || access.role() !== 'super_admin' || !clubId() || !isRead()) return;
    await run(() => form.save(() => store(league.id, user.id)), texts().notSaved);
  }

  return {
    isRead,
    readLeagueAdminPermissions,
    draft,
    saving,
    error: error.asReadonly(),
    hasEdits: form.hasEdits,
    discard: form.discard,
    canSavePermissions: computed(() => !saving() && access.role() === 'super_admin'),
    getDashboardActionPermissionDependencyLabel,
    toggleLeagueAdminPermission,
    onLeagueAdminActionPermissionClick,
    saveLeagueAdminPermissions,
  };
}
