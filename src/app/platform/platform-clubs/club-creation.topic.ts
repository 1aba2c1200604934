import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import { emailKey } from '../../core/names/text-keys';
import { PlatformAdminService, type CreatePlatformClubResult } from '../../core/rights/platform-admin.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { uniqueId } from '../../core/tools/unique-id';
import { typedText } from '../shared/typed-text';
import type { ClubListTopic } from './club-list.topic';
import { appOrigin, isCompleteClub, slugify } from './clubs.rules';

export type ClubCreationTopic = ReturnType<typeof clubCreationTopic>;

const getAppLoginUrl = (): string => `${appOrigin(location)}/auth/login`;

/** Creates a club, and mails its owner a link to set the first password. Can send that mail again. */
export function clubCreationTopic(list: ClubListTopic) {
  const platform = inject(PlatformAdminService);
  const auth = inject(FirebaseAuthService);
  const createOpen = signal(false);
  const clubName = signal('');
  const clubSlug = signal('');
  const ownerName = signal('');
  const ownerEmail = signal('');
  /** Whether the user has typed an identifier. Until then, it is derived from the name. */
  const slugEdited = signal(false);
  const resending = oneAtATime(list.error);
  let requestId = uniqueId();

  const canCreate = computed(
    () =>
      !list.saving() &&
      isCompleteClub({ name: clubName(), slug: clubSlug(), ownerName: ownerName(), ownerEmail: ownerEmail() }),
  );

  function openCreate(): void {
    for (const field of [clubName, clubSlug, ownerName, ownerEmail]) field.set('');
    slugEdited.set(false);
    requestId = uniqueId();
    list.clearNotices();
    createOpen.set(true);
  }

  function closeCreate(): void {
    if (!list.saving()) createOpen.set(false);
  }

  function onClubNameInput(event: Event): void {
    clubName.set(typedText(event));
    if (!slugEdited()) clubSlug.set(slugify(clubName()));
  }

  function onClubSlugInput(event: Event): void {
    slugEdited.set(true);
    clubSlug.set(slugify(typedText(event)));
  }

  async function createClub(): Promise<void> {
    if (!canCreate()) return;
    list.clearNotices();
    await list.save(async () => {
      const created = await platform.createClub({
        requestId,
        name: clubName().trim(),
        slug: clubSlug(),
        ownerDisplayName: ownerName().trim(),
        ownerEmail: emailKey(ownerEmail()),
      });
      const mailed = await sendFirstPasswordEmailIfNeeded(created);
      createOpen.set(false);
      if (!created.ownerNeedsPasswordSetup) list.tell(list.texts.createdForKnownOwner());
      else list.tell(mailed ? list.texts.created() : list.texts.createdWithoutMail());
    }, list.texts.createFailed());
  }

  /** Best effort: the club exists even if the mail fails, and the list of clubs has a button to send the mail again. */
  async function sendFirstPasswordEmailIfNeeded(created: CreatePlatformClubResult): Promise<boolean> {
    if (!created.ownerNeedsPasswordSetup) return false;
    try {
      await auth.sendResetPassword(created.ownerEmail, getAppLoginUrl());
      return true;
    } catch {
      return false;
    }
  }

  async function resendOwnerInvite(club: { readonly id: string; readonly ownerEmail: string }): Promise<void> {
    if (!club.ownerEmail || resending.busy()) return;
    list.clearNotices();
    const send = () => auth.sendResetPassword(club.ownerEmail, getAppLoginUrl());
    const isSent = await resending.run(send, list.explained(list.texts.resendFailed()), club.id);
    if (isSent) list.tell(list.texts.resent(club.ownerEmail));
  }

  return {
    createOpen: createOpen.asReadonly(),
    clubName: clubName.asReadonly(),
    clubSlug: clubSlug.asReadonly(),
    ownerName: ownerName.asReadonly(),
    ownerEmail: ownerEmail.asReadonly(),
    resendClubId: resending.busyWith,
    canCreate,
    openCreate,
    closeCreate,
    onClubNameInput,
    onClubSlugInput,
    onOwnerNameInput: (event: Event) => ownerName.set(typedText(event)),
    onOwnerEmailInput: (event: Event) => ownerEmail.set(typedText(event)),
    createClub,
    resendOwnerInvite,
  };
}
