import type { AdminDashboardContext } from '../shared/admin-dashboard-context';
import type { DecisionOutcome } from '../shared/matches/result-decisions';

export type DashboardFeedbackTopic = ReturnType<typeof dashboardFeedbackTopic>;

/** How an action ended, told in the dashboard's one place for it. */
export function dashboardFeedbackTopic(context: () => AdminDashboardContext | undefined) {
  const tell = ({ message, error }: Partial<DecisionOutcome> = {}): void => {
    context()?.playerMoveMessageSignal.set(message ?? null);
    context()?.playerMoveErrorSignal.set(error ?? null);
  };
  return {
    tell,
    clearMatchFeedback: () => tell(),
    setMatchMessage: (message: string) => tell({ message }),
    setMatchError: (error: string) => tell({ error }),
  };
}
