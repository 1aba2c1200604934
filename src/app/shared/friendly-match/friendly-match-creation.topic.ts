import { inject, signal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import { KeptInputService } from '../../core/session/kept-input';
import { clock } from '../../core/tools/clock';
import {
  FriendlyMatchService,
  type FriendlyMatchAnnouncement,
  type FriendlyMatchCreateInput,
} from '../../domain/friendly-matches/friendly-match.service';
import { enteredMatchName } from './friendly-match-create-modal.rules';

/** One press of the device's back button may arrive more than once within this time. */
const backWindowMs = 800;

interface Host {
  readonly canCreate: () => boolean;
  /** The message if the backend gives no reason. */
  readonly failureText: () => string;
  /** Called when the user submits the form. Its result is called when the match exists. */
  readonly submitted: () => (announcement: FriendlyMatchAnnouncement, isHere: () => boolean) => unknown;
}

export type FriendlyMatchCreationTopic = ReturnType<typeof friendlyMatchCreationTopic>;

/** The state of the form for a friendly match on the page that shows it. */
export function friendlyMatchCreationTopic({ canCreate, failureText: whatFailed, submitted }: Host) {
  const friendlyMatches = inject(FriendlyMatchService);
  const inputs = inject(KeptInputService);
  const friendlyMatchModalOpen = signal(false);
  const friendlyMatchError = signal<string | null>(null);
  const submitting = oneAtATime(friendlyMatchError);
  let friendlyMatchBackConsumedUntil = 0;

  function show(open: boolean): void {
    friendlyMatchModalOpen.set(open);
    friendlyMatchError.set(null);
  }

  /** Closes the form, but not while the match is being created. */
  function closeFriendlyMatchCreateModal(): void {
    if (!submitting.busy()) show(false);
  }

  async function submitFriendlyMatch(match: FriendlyMatchCreateInput): Promise<void> {
    await submitting.run(async (isHere) => {
      const created = submitted();
      const announcement = await friendlyMatches.createFriendlyMatch(match);
      inputs.inputNamed(enteredMatchName(match.leagueId)).set(undefined);
      show(false);
      await created(announcement, isHere);
    }, whatFailed());
  }

  return {
    friendlyMatchModalOpen: friendlyMatchModalOpen.asReadonly(),
    friendlyMatchSubmitting: submitting.busy,
    friendlyMatchError: friendlyMatchError.asReadonly(),
    openFriendlyMatchCreateModal: (): void => {
      if (canCreate()) show(true);
    },
    closeFriendlyMatchCreateModal,
    submitFriendlyMatch,
    shouldConsumeFriendlyMatchBack: (): boolean =>
      friendlyMatchModalOpen() || clock.now().getTime() < friendlyMatchBackConsumedUntil,
    consumeFriendlyMatchBack: (): void => {
      friendlyMatchBackConsumedUntil = clock.now().getTime() + backWindowMs;
      closeFriendlyMatchCreateModal();
    },
    /** Closes the form even while the match is being created. */
    reset: (): void => {
      friendlyMatchBackConsumedUntil = 0;
      show(false);
    },
  };
}
