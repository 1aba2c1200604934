import { linkedSignal, type Signal } from '@angular/core';

export type ProfileFeedbackTopic = ReturnType<typeof profileFeedbackTopic>;

/** How saving the profile or a preference ended. */
export function profileFeedbackTopic(userId: Signal<string | undefined>) {
  const profileMessage = linkedSignal<string | undefined, string | null>({ source: userId, computation: () => null });
  const profileError = linkedSignal<string | undefined, string | null>({ source: userId, computation: () => null });

  function clearProfileFeedback(): void {
    profileMessage.set(null);
    profileError.set(null);
  }

  return { profileMessage, profileError, clearProfileFeedback };
}
