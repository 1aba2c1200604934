import type { AdminDashboardContext } from '../shared/admin-dashboard-context';

export type MatchFeedbackTopic = ReturnType<typeof matchFeedbackTopic>;

/** How an action ended, told in the dashboard's one place for it. */
export function matchFeedbackTopic(context: () => AdminDashboardContext | undefined) {
  const tell = (message: string | null, error: string | null): void => {
    context()?.playerMoveMessageSignal.set(message);
    context()?.playerMoveErrorSignal.set(error);
  };
  return {
    clearMatchFeedback: () => tell(null, null),
    setMatchMessage: (message: string) => tell(message, null),
    setMatchError: (error: string) => tell(null, error),
  };
}
