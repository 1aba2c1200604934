import { oneAtATime } from '../../../core/connection/one-at-a-time';
import type { ChatNoticesTopic } from '../chat-notices.topic';

/** Returns the function `settle`, which runs one step at a time and shows its error above the messages. */
export function settling(notices: ChatNoticesTopic, failed: () => string) {
  const { busy: isSettling, run } = oneAtATime(notices.showError, notices.conversation);
  return { isSettling, settle: (step: () => Promise<unknown>) => run(step, failed()) };
}
