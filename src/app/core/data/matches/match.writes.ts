import { CodedError } from '../../connection/failure.rules';
import { collectionNames } from '../collections';
import { fieldDeletion, serverTime, type StoredFields } from '../document';
import type { DocumentStore } from '../document-store';
import { filled, filledOrDeleted, merge, only, type Payload } from '../write-values';
import {
  mapMatch,
  type Match,
  type MatchSchedulingMeta,
  type MatchSubstitution,
  type MatchTeam,
  type MatchWorkflowMeta,
} from './match.record';

export const matchPath = (matchId: string): string => `${collectionNames.matches}/${matchId}`;

interface MatchPayloadOptions {
  readonly deleteEmptySchedule?: boolean;
}

export const matchWrites = (store: DocumentStore) => ({
  /** Fails if the stored match has changed since this one was read. No page calls this. */
  upsertMatch: (match: Match): Promise<void> =>
    store.transaction(async (transaction) => {
      const path = matchPath(match.id);
      const stored = await transaction.read(path);
      if (stored && mapMatch(match.id, stored.fields).updatedAt !== match.updatedAt) throw new CodedError('aborted');
      transaction.apply(merge(path, matchPayload(match)));
    }),
});

/**
 * The fields of a match to write. Missing workflow fields are deleted. A missing date, time or note is deleted only
 * with `deleteEmptySchedule`.
 */
export function matchPayload(
  match: Match,
  { deleteEmptySchedule = false }: MatchPayloadOptions = {},
): Payload<Match, 'playerUserIds'> {
  const { schedulingMeta, rescheduleMeta, substitutions } = match;
  const schedule = deleteEmptySchedule ? filledOrDeleted : filled;
  return {
    ...only(match, 'id', 'seasonId', 'divisionId', 'roundId', 'courtName', 'status', 'score'),
    teamA: teamPayload(match.teamA),
    teamB: teamPayload(match.teamB),
    ...schedule(match, 'scheduledDate', 'scheduledStartTime', 'scheduledEndTime'),
    schedulingMeta: schedulingMeta && schedulingPayload(schedulingMeta, schedule),
    workflowMeta: workflowPayload(match.workflowMeta),
    rescheduleMeta: rescheduleMeta && filledMap(rescheduleMeta),
    substitutions: substitutions?.filter(isComplete).map(substitutionPayload),
    entryCode: match.entryCode?.trim() || fieldDeletion,
    updatedAt: serverTime,
  };
}

/** Deletes missing ids. Otherwise a new player without an id would get the id of the previous player. */
const teamPayload = (team: MatchTeam): Payload<MatchTeam> => ({
  ...only(team, 'player1Name', 'player2Name'),
  ...filledOrDeleted(team, 'player1Id', 'player2Id'),
});

const schedulingPayload = (meta: MatchSchedulingMeta, schedule: typeof filled): Payload<MatchSchedulingMeta> => ({
  ...only(meta, 'mode', 'availabilityConflict', 'manuallyAdjusted'),
  unavailablePlayerNames: meta.unavailablePlayerNames?.length ? meta.unavailablePlayerNames : undefined,
  ...filled(meta, 'manualAdjustedAt', 'manualAdjustedByName'),
  ...schedule(meta, 'note'),
});

const workflowPayload = (meta: MatchWorkflowMeta = {}): Payload<MatchWorkflowMeta> => ({
  ...filledOrDeleted(meta, 'submittedByName', 'submittedByUserId', 'submittedAt'),
  ...filledOrDeleted(meta, 'confirmedByName', 'confirmedByUserId', 'confirmedAt'),
  ...filledOrDeleted(meta, 'finalizedByName', 'finalizedByUserId', 'finalizedAt'),
  ...filledOrDeleted(meta, 'conflictMarkedByName', 'conflictMarkedByUserId', 'conflictMarkedAt', 'conflictReason'),
  ...filledOrDeleted(meta, 'upcomingPublishedAt', 'upcomingPublishedByName', 'upcomingPublishedByUserId'),
  ...filledOrDeleted(meta, 'upcomingPublishedChannelIds', 'resultPublishedChannelIds'),
  ...filledOrDeleted(meta, 'resultPublishedAt', 'resultPublishedByName', 'resultPublishedByUserId'),
  ...filledOrDeleted(meta, 'approvedByUserIds'),
});

/** The filled fields. Undefined if there are none, because an empty map would clear the stored one. */
function filledMap(fields: object): StoredFields | undefined {
  const filledFields = Object.entries(fields).filter(([, value]) => value);
  return filledFields.length > 0 ? Object.fromEntries(filledFields) : undefined;
}

const isComplete = ({ id, replacedPlayerName, requestedAt }: MatchSubstitution): boolean =>
  !!id && !!replacedPlayerName && !!requestedAt;

export const substitutionPayload = (substitution: MatchSubstitution): Payload<MatchSubstitution> => ({
  ...only(substitution, 'id', 'status', 'replacedPlayerName', 'requestedAt', 'scoringMode'),
  ...filled(substitution, 'replacedPlayerId', 'replacedPlayerUserId', 'partnerPlayerName', 'partnerPlayerUserId'),
  ...filled(substitution, 'substitutePlayerId', 'substitutePlayerName', 'substitutePlayerUserId'),
  ...filled(substitution, 'substituteDivisionMemberId'),
  ...filled(substitution, 'substituteDivisionId', 'substituteDivisionName'),
  ...filled(substitution, 'requestedByName', 'requestedByUserId', 'assignedByName', 'assignedByUserId', 'assignedAt'),
  ...filled(substitution, 'sourceChannelId', 'origin', 'displayPlaceholderName'),
});
