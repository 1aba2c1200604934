import { isAccessRefused } from '../connection/failure.rules';
import { Refusal } from '../connection/refusal';
import type { FirebaseReadService } from '../data/firebase-read.service';
import { fileRefusals } from '../files/file-refusals.texts';
import { minutesToTime } from '../tools/calendar.rules';
import { clock } from '../tools/clock';

/**
 * The server pauses users who send far too much. If this is why it has refused a text or a file, returns an error that says
 * so, otherwise the same error.
 */
export async function orPause(
  error: unknown,
  refused: 'text' | 'file',
  userId: string,
  read: FirebaseReadService,
): Promise<unknown> {
  const pause = isAccessRefused(error) ? await read.getPause(userId).catch(() => undefined) : undefined;
  const { end = '', isForFiles = false } = pause ?? {};
  if (!(Date.parse(end) > clock.now().getTime()) || (isForFiles && refused === 'text')) return error;
  const nextMinute = new Date(Date.parse(end) + 60_000);
  const time = minutesToTime(nextMinute.getHours() * 60 + nextMinute.getMinutes());
  return new Refusal(fileRefusals, isForFiles ? 'tooManyFiles' : 'tooManyMessages', time);
}
