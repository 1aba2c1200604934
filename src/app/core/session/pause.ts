import { isAccessRefused } from '../connection/failure.rules';
import { Refusal } from '../connection/refusal';
import type { FirebaseReadService } from '../data/firebase-read.service';
import { fileRefusals } from '../files/file-refusals.texts';
import { minutesToTime } from '../tools/calendar.rules';
import { clock } from '../tools/clock';

/**
 * The server pauses users who send far too much. If this is why it has refused a message or a file, returns an error that
 * says so, otherwise the same error.
 */
export async function orPause(error: unknown, userId: string, read: FirebaseReadService): Promise<unknown> {
  const end = isAccessRefused(error) ? await read.getEndOfPause(userId).catch(() => undefined) : undefined;
  if (!end || Date.parse(end) <= clock.now().getTime()) return error;
  const nextMinute = new Date(Date.parse(end) + 60_000);
  return new Refusal(fileRefusals, 'paused', minutesToTime(nextMinute.getHours() * 60 + nextMinute.getMinutes()));
}
