import { signal } from '@angular/core';

/** Opens the matches section with its calendar dialog, once the players section has locked the rosters. */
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
