import { computed, inject, signal } from '@angular/core';

import { PlatformAdminService, type PlatformClubSummary } from '../../core/rights/platform-admin.service';
import { typedText } from '../shared/typed-text';
import type { ClubListTopic } from './club-list.topic';
import { mayDelete } from './clubs.rules';

export type ClubStatusTopic = ReturnType<typeof clubStatusTopic>;

/** Suspends, reactivates or deletes a club, each after a confirmation. */
export function clubStatusTopic(list: ClubListTopic) {
  const platform = inject(PlatformAdminService);
  const statusClub = signal<PlatformClubSummary | null>(null);
  const deleteClub = signal<PlatformClubSummary | null>(null);
  const deleteConfirmation = signal('');

  const canDeleteClub = computed(() => {
    const club = deleteClub();
    return club !== null && !list.saving() && mayDelete(club, deleteConfirmation());
  });

  function requestStatusChange(club: PlatformClubSummary): void {
    list.clearNotices();
    statusClub.set(club);
  }

  function closeStatusChange(): void {
    if (!list.saving()) statusClub.set(null);
  }

  async function confirmStatusChange(): Promise<void> {
    const club = statusClub();
    if (!club) return;
    const reactivating = club.status === 'suspended';
    await list.save(async () => {
      await platform.setClubStatus(club.id, reactivating ? 'active' : 'suspended');
      statusClub.set(null);
      list.tell(reactivating ? list.texts.reactivated(club.name) : list.texts.suspended(club.name));
    }, list.texts.statusFailed());
  }

  function requestDelete(club: PlatformClubSummary): void {
    list.clearNotices();
    deleteConfirmation.set('');
    deleteClub.set(club);
  }

  function closeDelete(): void {
    if (list.saving()) return;
    deleteClub.set(null);
    deleteConfirmation.set('');
  }

  function onDeleteConfirmationInput(event: Event): void {
    deleteConfirmation.set(typedText(event).trim());
    list.clearError();
  }

  async function confirmDeleteClub(): Promise<void> {
    const club = deleteClub();
    if (!club || !canDeleteClub()) return;
    await list.save(async () => {
      await platform.deleteEmptyClub({ clubId: club.id, confirmation: deleteConfirmation() });
      deleteClub.set(null);
      deleteConfirmation.set('');
      list.tell(list.texts.deleted(club.name));
    }, list.texts.deleteFailed());
  }

  return {
    statusClub: statusClub.asReadonly(),
    deleteClub: deleteClub.asReadonly(),
    deleteConfirmation: deleteConfirmation.asReadonly(),
    canDeleteClub,
    requestStatusChange,
    closeStatusChange,
    confirmStatusChange,
    requestDelete,
    closeDelete,
    onDeleteConfirmationInput,
    confirmDeleteClub,
  };
}
