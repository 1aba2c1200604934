import { signal } from '@angular/core';

/** Remembers that the calendar dialog should open, after the players section has locked the rosters. */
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
