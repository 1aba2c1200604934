import { signal } from '@angular/core';

import { failureText } from '../core/connection/failure-text';
import { signOutOperation } from '../shared/sign-out';
import type { ProfileSceneTopic } from './profile-scene.topic';

export function signOutTopic({ perUser, texts }: ProfileSceneTopic) {
  const leaveAccount = signOutOperation();
  const signingOut = signal(false);
  const signOutMessage = perUser((): string | null => null);
  const signOutError = perUser((): string | null => null);

  async function signOut(): Promise<void> {
    if (signingOut()) return;
    signingOut.set(true);
    signOutMessage.set(null);
    signOutError.set(null);
    try {
      await leaveAccount();
      signOutMessage.set(texts().signOutSuccess);
    } catch (failure) {
      signOutError.set(failureText(failure, texts().signOutError));
    } finally {
      signingOut.set(false);
    }
  }

  return { signingOut, signOutMessage, signOutError, signOut };
}
