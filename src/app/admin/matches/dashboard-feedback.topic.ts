import type { AdminDashboardContext } from '../shared/admin-dashboard-context';
import type { DecisionOutcome } from '../shared/matches/result-decisions';

export type DashboardFeedbackTopic = ReturnType<typeof dashboardFeedbackTopic>;

/** Shows the result of an action in the dashboard's toast. */
export function dashboardFeedbackTopic(context: () => AdminDashboardContext | undefined) {
  const showResult = ({ message, error }: Partial<DecisionOutcome> = {}): void => {
    context()?.playerMoveMessageSignal.set(message ?? null);
    context()?.playerMoveErrorSignal.set(error ?? null);
  };
  return {
    showResult,
    clearMatchFeedback: () => showResult(),
    setMatchMessage: (message: string) => showResult({ message }),
    setMatchError: (error: string) => showResult({ error }),
  };
}
