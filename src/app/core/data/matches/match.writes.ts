import { collectionNames } from '../collections';
import { fieldDeletion, serverTime, type StoredFields } from '../document';
import type { DocumentStore } from '../document-store';
import { filled, filledOrDeleted, only } from '../write-values';
import type { Match, MatchSchedulingMeta, MatchSubstitution, MatchWorkflowMeta } from './match.record';

export const matchWrites = (store: DocumentStore) => ({
  /**
   * Takes the whole match: what its workflow lacks is deleted. A date, times or a note that it lacks stay stored,
   * unless the caller has let people empty them.
   */
  upsertMatch: (match: Match, { deleteEmptySchedule = false } = {}): Promise<void> => {
    const { schedulingMeta, rescheduleMeta, substitutions } = match;
    const schedule = deleteEmptySchedule ? filledOrDeleted : filled;
    return store.write(`${collectionNames.matches}/${match.id}`, {
      ...only(match, 'id', 'seasonId', 'divisionId', 'roundId', 'courtName', 'teamA', 'teamB', 'status', 'score'),
      ...schedule(match, 'scheduledDate', 'scheduledStartTime', 'scheduledEndTime'),
      schedulingMeta: schedulingMeta && { ...schedulingPayload(schedulingMeta), ...schedule(schedulingMeta, 'note') },
      workflowMeta: workflowPayload(match.workflowMeta),
      rescheduleMeta: rescheduleMeta && filledMap(rescheduleMeta),
      substitutions: substitutions?.filter(isComplete).map(substitutionPayload),
      entryCode: match.entryCode?.trim() || fieldDeletion,
      updatedAt: serverTime,
    });
  },
});

const schedulingPayload = (meta: MatchSchedulingMeta): StoredFields => ({
  ...only(meta, 'mode', 'availabilityConflict', 'manuallyAdjusted'),
  unavailablePlayerNames: meta.unavailablePlayerNames?.length ? meta.unavailablePlayerNames : undefined,
  ...filled(meta, 'manualAdjustedAt', 'manualAdjustedByName'),
});

const workflowPayload = (meta: MatchWorkflowMeta = {}): StoredFields => ({
  ...filledOrDeleted(meta, 'submittedByName', 'submittedByUserId', 'submittedAt'),
  ...filledOrDeleted(meta, 'confirmedByName', 'confirmedByUserId', 'confirmedAt'),
  ...filledOrDeleted(meta, 'finalizedByName', 'finalizedByUserId', 'finalizedAt'),
  ...filledOrDeleted(meta, 'conflictMarkedByName', 'conflictMarkedByUserId', 'conflictMarkedAt', 'conflictReason'),
  ...filledOrDeleted(meta, 'upcomingPublishedAt', 'upcomingPublishedByName', 'upcomingPublishedByUserId'),
  ...filledOrDeleted(meta, 'upcomingPublishedChannelIds', 'resultPublishedChannelIds'),
  ...filledOrDeleted(meta, 'resultPublishedAt', 'resultPublishedByName', 'resultPublishedByUserId'),
});

/** An empty map would wipe the stored one. */
function filledMap(fields: object): StoredFields | undefined {
  const filledFields = Object.entries(fields).filter(([, value]) => value);
  return filledFields.length > 0 ? Object.fromEntries(filledFields) : undefined;
}

const isComplete = ({ id, replacedPlayerName, requestedAt }: MatchSubstitution): boolean =>
  !!id && !!replacedPlayerName && !!requestedAt;

const substitutionPayload = (substitution: MatchSubstitution): StoredFields => ({
  ...only(substitution, 'id', 'status', 'replacedPlayerName', 'requestedAt', 'scoringMode'),
  ...filled(substitution, 'replacedPlayerUserId', 'partnerPlayerName', 'partnerPlayerUserId'),
  ...filled(substitution, 'substitutePlayerName', 'substitutePlayerUserId', 'substituteDivisionMemberId'),
  ...filled(substitution, 'substituteDivisionId', 'substituteDivisionName'),
  ...filled(substitution, 'requestedByName', 'requestedByUserId', 'assignedByName', 'assignedByUserId', 'assignedAt'),
  ...filled(substitution, 'sourceChannelId', 'origin', 'displayPlaceholderName'),
});
