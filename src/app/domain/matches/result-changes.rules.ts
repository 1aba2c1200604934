import type { Match, MatchSetScore, MatchWorkflowMeta } from '../../core/data/matches/match.record';
import { playersOf } from '../../core/names/match-seats.rules';
import { refuseOvertaken, textOr, withRequestOvertakenByResult } from './match-changes.rules';
import { isOpenToResult } from './match-list.rules';
import { validScore } from './match-score.rules';
import type { DivisionMatchSettings } from './match-settings.rules';

export interface ResultSubmission {
  /** The match as the user saw it. If it has changed since, the result is refused. */
  readonly seen?: Match;
  readonly score: readonly MatchSetScore[];
  readonly submittedByName?: string;
  readonly submittedByUserId?: string;
  readonly submittedAt?: string;
  /** Asked before each write, because the user can withdraw the result during an attempt to send it. */
  readonly isWithdrawn?: () => boolean;
}

export interface ResultValidation {
  /** The score that becomes final. Default: the submitted one. */
  readonly score?: readonly MatchSetScore[];
  readonly validatedByName?: string;
  readonly validatedByUserId?: string;
  readonly validatedAt?: string;
}

const noConflict = {
  conflictMarkedByName: undefined,
  conflictMarkedByUserId: undefined,
  conflictMarkedAt: undefined,
  conflictReason: undefined,
} satisfies Partial<MatchWorkflowMeta>;

const noDecision = {
  confirmedByName: undefined,
  confirmedByUserId: undefined,
  confirmedAt: undefined,
  finalizedByName: undefined,
  finalizedByUserId: undefined,
  finalizedAt: undefined,
  approvedByUserIds: undefined,
} satisfies Partial<MatchWorkflowMeta>;

/** Throws if the match already has another result, or has changed since the user saw it. */
export function withSubmittedResult(
  match: Match,
  submission: ResultSubmission,
  now: string,
  settings: DivisionMatchSettings,
): Partial<Match> {
  const { seen, isWithdrawn, submittedByUserId, submittedAt = now } = submission;
  const score = validScore(submission.score, settings);
  if (isSubmittedAs(match, score, submission, now)) return {};
  if (isWithdrawn?.()) refuseOvertaken();
  if (!isOpenToResult(match)) refuseOvertaken(match);
  if (seen && !isStillMeant(seen, match)) refuseOvertaken();
  const submittedByName = textOr(submission.submittedByName, 'Jogador');
  const by = { resolvedByName: submittedByName, resolvedByUserId: submittedByUserId, resolvedAt: submittedAt };
  return {
    ...match,
    ...withRequestOvertakenByResult(match, by, now),
    score,
    status: 'submitted',
    workflowMeta: {
      ...match.workflowMeta,
      ...noDecision,
      ...noConflict,
      submittedByName,
      submittedByUserId,
      submittedAt,
    },
  };
}

/** Whether the submitted result has ended an open reschedule request. */
export const hasEndedRequest = ({ rescheduleMeta, workflowMeta }: Match): boolean =>
  rescheduleMeta?.status === 'rejected' && rescheduleMeta.resolvedAt === workflowMeta?.submittedAt;

export function withFinalResult(
  match: Match,
  score: Match['score'],
  validation: Pick<ResultValidation, 'validatedByName' | 'validatedByUserId' | 'validatedAt'>,
  now: string,
): Match {
  const name = textOr(validation.validatedByName, 'Admin');
  const userId = validation.validatedByUserId;
  const at = validation.validatedAt ?? now;
  return {
    ...match,
    score,
    status: 'final',
    workflowMeta: {
      ...match.workflowMeta,
      ...noConflict,
      confirmedByName: name,
      confirmedByUserId: userId,
      confirmedAt: at,
      finalizedByName: name,
      finalizedByUserId: userId,
      finalizedAt: at,
    },
  };
}

export interface Decider {
  readonly name: string;
  readonly userId: string;
}

/** Makes a confirmed result final. Keeps who confirmed it. */
export const withClosedResult = (match: Match, score: Match['score'], by: Decider, now: string): Match => ({
  ...match,
  score,
  status: 'final',
  workflowMeta: {
    ...match.workflowMeta,
    finalizedByName: by.name,
    finalizedByUserId: by.userId,
    finalizedAt: now,
  },
});

/** Rejects the result of a match: the players must enter it again. */
export const withRejectedResult = (match: Match, reason: string, by: Decider, now: string): Match => ({
  ...match,
  status: 'conflict',
  workflowMeta: {
    ...match.workflowMeta,
    ...noDecision,
    conflictMarkedByName: by.name,
    conflictMarkedByUserId: by.userId,
    conflictMarkedAt: now,
    conflictReason: reason,
  },
});

/** Records that an account has accepted the result. Idempotent: each account counts once. */
export const withApproval = (match: Match, userId: string): Match => ({
  ...match,
  workflowMeta: {
    ...match.workflowMeta,
    approvedByUserIds: [...new Set([...(match.workflowMeta?.approvedByUserIds ?? []), userId])],
  },
});

export const isSameScore = (a: Match['score'] = [], b: Match['score'] = []): boolean =>
  a.length === b.length && a.every(({ teamA, teamB }, set) => teamA === b[set]?.teamA && teamB === b[set]?.teamB);

/** Whether an earlier attempt, whose response was lost, has already stored this result. */
function isSubmittedAs(
  { status, score: stored, workflowMeta }: Match,
  score: Match['score'],
  { submittedByUserId, submittedAt }: Pick<ResultSubmission, 'submittedByUserId' | 'submittedAt'>,
  now: string,
): boolean {
  if (!submittedByUserId || workflowMeta?.submittedByUserId !== submittedByUserId) return false;
  return (
    workflowMeta.submittedAt === (submittedAt ?? now) || (!isOpenToResult({ status }) && isSameScore(score, stored))
  );
}

/** Whether a result that was typed for `seen` still fits: the match has the same players, day and earlier result. */
const isStillMeant = (seen: Match, stored: Match): boolean =>
  isSameResult(seen, stored) &&
  seen.scheduledDate === stored.scheduledDate &&
  playersOf(seen).every(({ id }, place) => id === playersOf(stored)[place]?.id);

/** Whether the stored result is still the one that the user saw. */
export function isSameResult(seen: Match, stored: Match): boolean {
  const [before, now] = [seen.workflowMeta, stored.workflowMeta];
  return (
    seen.status === stored.status &&
    before?.submittedAt === now?.submittedAt &&
    before?.conflictMarkedAt === now?.conflictMarkedAt &&
    before?.finalizedAt === now?.finalizedAt &&
    isSameScore(seen.score, stored.score)
  );
}

/** Whether an earlier attempt of this user, whose response was lost, has already stored this decision. */
export function isDecidedAs(
  { status, score, workflowMeta = {} }: Match,
  wanted: { readonly note: string } | { readonly score: Match['score'] },
  { userId }: Decider,
): boolean {
  return 'note' in wanted
    ? status === 'conflict' &&
        workflowMeta.conflictMarkedByUserId === userId &&
        workflowMeta.conflictReason === wanted.note
    : status === 'final' && workflowMeta.finalizedByUserId === userId && isSameScore(score, wanted.score);
}
