import { mapMatchScore, type MatchSetScore } from '../matches/match.record';
import { fieldsOf, oneOf, pickTexts, trimmedText, type OptionalTexts } from '../stored-values';

const toldSteps = [
  'chat_begun',
  'result_submitted',
  'result_approved',
  'result_approved_by_all',
  'result_rejected',
  'result_final',
  'schedule_requested',
  'schedule_approved',
  'schedule_approved_by_all',
  'schedule_set',
  'schedule_rejected',
  'substitute_requested',
  'substitute_assigned',
  'substitute_withdrawn',
  'substitute_released',
  'absence_reported',
] as const;

const stepTexts = [
  /**
   * The time at which the reported result or request was sent, as stored in the match. A report of an absence only has it
   * if it has created the request.
   */
  'about',
  /** The language in which the app words the step. Without it, a message has its own text. */
  'language',
  /** "match" for a result from the page of the match, where the message has other words. */
  'page',
  /** The player whose result or request it is, or who is absent. The sender of the message may be another user. */
  'playerId',
  'playerName',
  'playerUserId',
  /** The proposed date. */
  'date',
  'startTime',
  'endTime',
  'substituteId',
  'substituteName',
  'substituteUserId',
] as const;

/** The step of a match that a system message reports, so that the app doesn't have to parse its text. */
export interface ToldStep extends OptionalTexts<typeof stepTexts> {
  readonly happened: (typeof toldSteps)[number];
  readonly score?: readonly MatchSetScore[];
}

export function mapToldStep(value: unknown): ToldStep | undefined {
  const stored = fieldsOf(value);
  const happened = oneOf(toldSteps, stored?.['happened']);
  if (!stored || !happened) return undefined;
  return { ...pickTexts(stored, stepTexts, trimmedText), happened, score: mapMatchScore(stored['score']) };
}
