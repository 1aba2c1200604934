import { computed, DestroyRef, inject, linkedSignal } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import { whereabouts } from '../../core/tools/whereabouts';
import { DialogsService } from '../../shared/dialogs.service';
import type { MatchSceneTopic } from './match-scene.topic';

const successShownForMs = 2000;

/** Whether an open card or dialog of the page shows success or error messages at the moment. */
export interface FeedbackPlaces {
  readonly showsSuccess: () => boolean;
  readonly showsError: () => boolean;
  /** Whether the note about the match's status is in sight, at the top of the page. */
  readonly showsNote: () => boolean;
  /** Closes the dialogs that have shown a success. */
  readonly closeSaved: () => void;
}

export type MatchFeedbackTopic = ReturnType<typeof matchFeedbackTopic>;

/** The page's success and error messages. If no card or dialog shows them, they appear as toasts. */
export function matchFeedbackTopic(scene: MatchSceneTopic, places: FeedbackPlaces) {
  const dialogs = inject(DialogsService);
  // A new submission clears the messages about the previous one.
  const submission = computed(() => scene.match()?.workflowMeta?.submittedAt);
  const saveMessage = linkedSignal<string | undefined, string | null>({ source: submission, computation: () => null });
  const saveError = linkedSignal<string | undefined, string | null>({ source: submission, computation: () => null });
  let closing: ReturnType<typeof setTimeout> | undefined;
  inject(DestroyRef).onDestroy(() => clearTimeout(closing));

  function clearSaveFeedback(): void {
    clearTimeout(closing);
    saveMessage.set(null);
    saveError.set(null);
  }

  /** `isNoted` if the note about the match's status says the same. */
  function succeed(message: string, isNoted = false): void {
    saveError.set(null);
    saveMessage.set(message);
    if (!places.showsSuccess() && !(isNoted && places.showsNote())) void dialogs.toast(message);
  }

  function fail(message: string): void {
    saveMessage.set(null);
    saveError.set(message);
    if (!places.showsError()) void dialogs.toast(message);
  }

  const showError = (error: string | null): void => (error === null ? clearSaveFeedback() : fail(error));
  const { busy: saving, run } = oneAtATime(showError);

  function closeSuccessModalsAfterDelay(): void {
    clearTimeout(closing);
    const isHere = whereabouts();
    closing = setTimeout(() => {
      if (isHere()) places.closeSaved();
      saveMessage.set(null);
    }, successShownForMs);
  }

  return {
    saving,
    saveMessage: saveMessage.asReadonly(),
    saveError: saveError.asReadonly(),
    clearSaveFeedback,
    succeed,
    fail,
    showError,
    run,
    closeSuccessModalsAfterDelay,
  };
}
