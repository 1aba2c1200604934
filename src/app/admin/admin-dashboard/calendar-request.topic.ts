import { signal } from '@angular/core';

/** The players section locks the rosters, the matches section starts the calendar: the wish waits here between them. */
export function calendarRequestTopic(selectSection: (key: string) => void) {
  const calendarInitializationRequestedSignal = signal(false);

  function requestCalendarInitializationAfterRosterLock(): void {
    calendarInitializationRequestedSignal.set(true);
    selectSection('matches');
  }

  return {
    calendarInitializationRequested: calendarInitializationRequestedSignal.asReadonly(),
    requestCalendarInitializationAfterRosterLock,
    handleCalendarInitializationFlowHandled: () => calendarInitializationRequestedSignal.set(false),
  };
}
