import { oneAtATime } from '../core/connection/one-at-a-time';
import { signOutOperation } from '../shared/sign-out';
import type { ProfileSceneTopic } from './profile-scene.topic';

export function signOutTopic({ perUser, texts }: ProfileSceneTopic) {
  const leaveAccount = signOutOperation();
  const signOutMessage = perUser((): string | null => null);
  const signOutError = perUser((): string | null => null);
  const { busy: signingOut, run } = oneAtATime(signOutError);

  async function signOut(): Promise<void> {
    await run(async () => {
      signOutMessage.set(null);
      if (await leaveAccount()) signOutMessage.set(texts().signOutSuccess);
    }, texts().signOutError);
  }

  return { signingOut, signOutMessage, signOutError, signOut };
}
