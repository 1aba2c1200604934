import type { ProfileSceneTopic } from './profile-scene.topic';

export type ProfileFeedbackTopic = ReturnType<typeof profileFeedbackTopic>;

/** The outcome of saving the profile or a preference. */
export function profileFeedbackTopic({ perUser }: ProfileSceneTopic) {
  const profileMessage = perUser((): string | null => null);
  const profileError = perUser((): string | null => null);

  function clearProfileFeedback(): void {
    profileMessage.set(null);
    profileError.set(null);
  }

  return { profileMessage, profileError, clearProfileFeedback };
}
