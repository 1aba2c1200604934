import { computed, DestroyRef, inject, linkedSignal, signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import { DialogsService } from '../../shared/dialogs.service';
import type { MatchSceneTopic } from './match-scene.topic';

const successShownForMs = 2000;

/** Where an outcome can be read at this moment. */
export interface FeedbackPlaces {
  readonly showsSuccess: () => boolean;
  readonly showsError: () => boolean;
  /** Closes what has said that all went well. */
  readonly closeSaved: () => void;
}

export type MatchFeedbackTopic = ReturnType<typeof matchFeedbackTopic>;

/** The page's one success line and one error line. What has no place on the page goes by as a toast. */
export function matchFeedbackTopic(scene: MatchSceneTopic, places: FeedbackPlaces) {
  const dialogs = inject(DialogsService);
  const saving = signal(false);
  // What was said about one result says nothing about the next.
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

  function succeed(message: string): void {
    saveError.set(null);
    saveMessage.set(message);
    if (!places.showsSuccess()) void dialogs.toast(message);
  }

  function fail(message: string): void {
    saveMessage.set(null);
    saveError.set(message);
    if (!places.showsError()) void dialogs.toast(message);
  }

  /** One operation at a time; whatever it throws is told in its own words. */
  async function run(work: () => Promise<void>, fallback: string): Promise<void> {
    if (saving()) return;
    clearSaveFeedback();
    saving.set(true);
    try {
      await work();
    } catch (error) {
      fail(failureText(error, fallback));
    } finally {
      saving.set(false);
    }
  }

  function closeSuccessModalsAfterDelay(): void {
    clearTimeout(closing);
    closing = setTimeout(() => {
      places.closeSaved();
      saveMessage.set(null);
    }, successShownForMs);
  }

  return {
    saving: saving.asReadonly(),
    saveMessage: saveMessage.asReadonly(),
    saveError: saveError.asReadonly(),
    clearSaveFeedback,
    succeed,
    fail,
    run,
    closeSuccessModalsAfterDelay,
  };
}
