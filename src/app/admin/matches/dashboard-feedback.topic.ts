/*
 * Passes outcomes to the shared message service: a success text as message, a failure as error,
 * and a call without arguments to leave no feedback showing.
 */
import { inject } from '@angular/core';

import { ActionMessagesService } from '../shared/action-messages.service';

export type DashboardFeedbackTopic = ReturnType<typeof dashboardFeedbackTopic>;

/** Shows the result of an action in the dashboard's toast. */
export function dashboardFeedbackTopic() {
  const { showResult } = inject(ActionMessagesService);
  return {
    showResult,
    clearMatchFeedback: () => showResult(),
    setMatchMessage: (message: string) => showResult({ message }),
    setMatchError: (error: string) => showResult({ error }),
  };
}
