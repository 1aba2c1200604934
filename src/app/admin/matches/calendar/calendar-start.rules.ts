import { failureText } from '../../../core/connection/failure-text';
import { judgeFailure } from '../../../core/connection/failure.rules';
import { Refusal } from '../../../core/connection/refusal';
import { calendarTexts } from './calendar.texts';

/** Runs a write that starts the season. If it fails, throws an error that explains why the matches are not stored. */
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
