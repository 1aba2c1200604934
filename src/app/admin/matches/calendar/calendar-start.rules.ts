import { failureText } from '../../../core/connection/failure-text';
import { judgeFailure } from '../../../core/connection/failure.rules';
import { Refusal } from '../../../core/connection/refusal';
import { calendarTexts } from './calendar.texts';

/** Runs a write of the season's start, and explains why it failed. */
export async function runCalendarInitializationStep<T>(action: () => Promise<T>): Promise<T> {
  try {
    return await action();
  } catch (error) {
    switch (judgeFailure(error).kind) {
      case 'rights':
        throw new Refusal(calendarTexts, 'mayNotStore');
      case 'connection':
      case 'late':
        throw new Refusal(calendarTexts, 'notReached');
      default:
        throw new Refusal(calendarTexts, 'notStored', failureText(error));
    }
  }
}
