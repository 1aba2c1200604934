import { computed, effect, inject, linkedSignal, signal, untracked, type Signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { leagueBelongsToClub } from '../../core/selection/league-club.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { sameContent } from '../../core/tools/lists';
import { nowText } from '../../core/tools/time';
import { DialogsService } from '../../shared/dialogs.service';
import { AdminAuditService } from '../shared/admin-audit.service';
import {
  isActionPermission,
  isSectionPermission,
  normalizeLeagueAdminActionPermissionRecord,
  normalizeLeagueAdminActionPermissions,
  normalizeLeagueAdminSectionPermissionRecord,
} from '../../core/rights/admin-permissions.rules';
import { olderAdminSettings } from '../../core/rights/older-admin-settings';
import { missingFor, withActionToggled, withSectionToggled, type PermissionDraft } from './permission-edits.rules';
import type { RolesTexts } from './roles.texts';

export type PermissionsTopic = ReturnType<typeof permissionsTopic>;

/** Edits what the club's league admins may open and do. */
export function permissionsTopic(texts: Signal<RolesTexts>) {
  const access = inject(GlobalAdminAccessService);
  const { selectedClub } = inject(ClubContextService);
  const { selectedLeague, availableLeagues } = inject(LeagueContextService);
  const { currentUser } = inject(CurrentUserService);
  const audit = inject(AdminAuditService);
  const dialogs = inject(DialogsService);

  const clubId = computed(() => selectedClub()?.id ?? '');
  const stored = computed(
    () =>
      access.settings() ??
      olderAdminSettings(availableLeagues().filter((league) => leagueBelongsToClub(league, clubId()))),
  );
  /** Identifies the stored permissions. Unsaved edits are only lost when this key changes. */
  const loadedKey = computed(() => {
    const settings = stored();
    // The backend may return the same flags in another order.
    const maps = [settings?.sections ?? {}, settings?.actions ?? {}].map((map) => Object.entries(map).sort().join());
    return [clubId(), settings?.updatedAt ?? 'default', ...maps].join(':');
  });
  const loaded = computed((): PermissionDraft => {
    loadedKey();
    const settings = untracked(stored);
    const sections = normalizeLeagueAdminSectionPermissionRecord(settings?.sections);
    return { sections, actions: normalizeLeagueAdminActionPermissionRecord(settings?.actions, sections) };
  });
  const draft = linkedSignal(loaded);
  /** The time of the edit. It stays the same when a save is retried, so that the audit log has only one entry. */
  const decidedAt = linkedSignal({ source: draft, computation: () => nowText() });

  const saving = signal(false);
  const error = linkedSignal<string, string | null>({ source: clubId, computation: () => null });

  /** The club whose permissions are loaded. Until then, the draft has the defaults, which must not be saved. */
  const readClubId = signal<string | undefined>(undefined);
  const isRead = computed(() => readClubId() === clubId() || access.settings() !== null);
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
    if (isSectionPermission(key) && key in texts().sections) draft.update((edited) => withSectionToggled(edited, key));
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
    if (isActionPermission(key)) draft.update((edited) => withActionToggled(edited, key));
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
    if (!league || !user || access.role() !== 'super_admin' || !clubId() || !isRead() || saving()) return;
    const id = clubId();
    saving.set(true);
    error.set(null);
    try {
      await store(league.id, user.id);
    } catch (failure) {
      if (clubId() === id) error.set(failureText(failure, texts().notSaved));
    } finally {
      saving.set(false);
    }
  }

  return {
    isRead,
    readLeagueAdminPermissions,
    draft: draft.asReadonly(),
    saving: saving.asReadonly(),
    error: error.asReadonly(),
    hasEdits: computed(() => !sameContent(draft(), loaded())),
    discard: (): void => draft.set(loaded()),
    canSavePermissions: computed(() => !saving() && access.role() === 'super_admin'),
    getDashboardActionPermissionDependencyLabel,
    toggleLeagueAdminPermission,
    onLeagueAdminActionPermissionClick,
    saveLeagueAdminPermissions,
  };
}
