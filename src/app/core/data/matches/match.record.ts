/*
 * Reads a stored match into the `Match` type. `mapMatch` rejects no document: it replaces missing
 * or unknown values with defaults and hands each nested part to its own mapper, which returns
 * undefined if the part holds nothing usable. The constant lists of field names serve twice, as
 * the source of the types and as the fields that `pickTexts` copies. What is not named here is
 * therefore lost on reading, which matters to code that writes a match back.
 */
import type { StoredFields } from '../document';
import { mostSets } from '../leagues/league-settings';
import {
  fieldsOf,
  instant,
  mapped,
  number,
  oneOf,
  optionalFlag,
  optionalList,
  optionalText,
  pickTexts,
  someTexts,
  text,
  optionalTexts,
  trimmedText,
  type OptionalTexts,
} from '../stored-values';

/** Only "final" matches count in the standings. */
const matchStatuses = ['scheduled', 'submitted', 'confirmed', 'conflict', 'final'] as const;
/**
 * Derived from the list that `oneOf` checks against, so that the type and the accepted values
 * can't drift apart.
 */
export type MatchStatus = (typeof matchStatuses)[number];

export interface MatchTeam {
  readonly player1Name: string;
  readonly player2Name: string;
  /** The id from `personIdOf`. Older matches can name people whom the club does not know. */
  readonly player1Id?: string;
  readonly player2Id?: string;
}

export interface MatchSetScore {
  readonly teamA: number;
  readonly teamB: number;
}

const matchSubstitutionStatuses = ['requested', 'assigned', 'cancelled'] as const;
type MatchSubstitutionStatus = (typeof matchSubstitutionStatuses)[number];

const matchSubstitutionOrigins = ['season_withdrawal', 'player_request'] as const;
type MatchSubstitutionOrigin = (typeof matchSubstitutionOrigins)[number];

/**
 * The optional texts of a substitution. A name added here becomes a property of
 * `MatchSubstitution` and is read by `mapMatchSubstitution`, with no other change in this module.
 * They are trimmed on reading, unlike the texts of the workflow and the reschedule.
 */
const matchSubstitutionDetails = [
  'replacedPlayerId',
  'replacedPlayerUserId',
  'partnerPlayerName',
  'partnerPlayerUserId',
  'substitutePlayerId',
  'substitutePlayerName',
  'substitutePlayerUserId',
  'substituteDivisionMemberId',
  'substituteDivisionId',
  'substituteDivisionName',
  'requestedByName',
  'requestedByUserId',
  'assignedByName',
  'assignedByUserId',
  'sourceChannelId',
  'displayPlaceholderName',
] as const;

export interface MatchSubstitution extends OptionalTexts<typeof matchSubstitutionDetails> {
  readonly id: string;
  readonly status: MatchSubstitutionStatus;
  readonly replacedPlayerName: string;
  readonly requestedAt: string;
  readonly assignedAt?: string;
  readonly origin?: MatchSubstitutionOrigin;
  /**
   * There is one mode only. The mapper sets it without looking at the stored value.
   */
  readonly scoringMode: 'replaced_player_zero_points';
}

/**
 * The times in this list are read as plain texts, just like the names. A timestamp object of the
 * server in `submittedAt` is left out, whereas `instant` converts it in `updatedAt` or
 * `requestedAt`.
 */
const matchWorkflowTexts = [
  'submittedByName',
  'submittedByUserId',
  'submittedAt',
  'confirmedByName',
  'confirmedByUserId',
  'confirmedAt',
  'finalizedByName',
  'finalizedByUserId',
  'finalizedAt',
  'conflictMarkedByName',
  'conflictMarkedByUserId',
  'conflictMarkedAt',
  'conflictReason',
  'upcomingPublishedAt',
  'upcomingPublishedByName',
  'upcomingPublishedByUserId',
  'resultPublishedAt',
  'resultPublishedByName',
  'resultPublishedByUserId',
] as const;

/** Stored instead of a user id when the approvals of the players make a result final. */
export const playerApprovalsUserId = 'automatic-player-approvals';

export interface MatchWorkflowMeta extends OptionalTexts<typeof matchWorkflowTexts> {
  readonly upcomingPublishedChannelIds?: readonly string[];
  readonly resultPublishedChannelIds?: readonly string[];
  /** The players who have accepted the current result. */
  readonly approvedByUserIds?: readonly string[];
}

const matchRescheduleStatuses = ['requested', 'waiting_new_date', 'scheduled', 'rejected'] as const;
export type MatchRescheduleStatus = (typeof matchRescheduleStatuses)[number];

const matchRescheduleDetails = [
  'requestedByName',
  'requestedByUserId',
  'requestedAt',
  'reason',
  'originalScheduledDate',
  'originalScheduledStartTime',
  'originalScheduledEndTime',
  'originalCourtName',
  'proposedScheduledDate',
  'proposedScheduledStartTime',
  'proposedScheduledEndTime',
  'resolvedByName',
  'resolvedByUserId',
  'resolvedAt',
  'resolutionNote',
] as const;

export interface MatchRescheduleMeta extends OptionalTexts<typeof matchRescheduleDetails> {
  readonly status: MatchRescheduleStatus;
}

/** How the calendar chose the time: the division's common slot, one that suits the players, or the league's default. */
const matchSchedulingModes = ['division_shared', 'availability_matched', 'fallback_default'] as const;
type MatchSchedulingMode = (typeof matchSchedulingModes)[number];

export interface MatchSchedulingMeta {
  readonly mode: MatchSchedulingMode;
  readonly note?: string;
  readonly availabilityConflict?: boolean;
  readonly unavailablePlayerNames?: readonly string[];
  readonly manuallyAdjusted?: boolean;
  readonly manualAdjustedAt?: string;
  readonly manualAdjustedByName?: string;
}

/**
 * Optional fields are undefined if nothing usable is stored, but a mapped match still has their
 * keys. Code that compares or lists keys must allow for that.
 */
export interface Match {
  readonly id: string;
  readonly seasonId: string;
  readonly divisionId: string;
  readonly roundId: string;
  readonly courtName: string;
  /** The code for the door of the court. */
  readonly entryCode?: string;
  readonly scheduledDate?: string;
  readonly scheduledStartTime?: string;
  readonly scheduledEndTime?: string;
  readonly schedulingMeta?: MatchSchedulingMeta;
  readonly teamA: MatchTeam;
  readonly teamB: MatchTeam;
  /**
   * An empty list and undefined differ: the first means that a list without sets is stored, the
   * second that no list is stored.
   */
  readonly score?: readonly MatchSetScore[];
  readonly status: MatchStatus;
  readonly workflowMeta?: MatchWorkflowMeta;
  readonly rescheduleMeta?: MatchRescheduleMeta;
  /**
   * Never an empty list after mapping: without a readable substitution it is undefined.
   */
  readonly substitutions?: readonly MatchSubstitution[];
  /** The accounts of the four players and their substitutes. Maintained by the server. */
  readonly playerUserIds?: readonly string[];
  /** When the server last stored a change. Of two copies of a match, the one with the later time is valid. */
  readonly updatedAt?: string;
}

/** The id that the server added to an older match with names only. It stores "name:…" where it found no player. */
function playerIdAt(playerIds: unknown, index: number): string | undefined {
  // The list holds the four players in order: 0 and 1 are team A, 2 and 3 are team B. If it isn't
  // an array or is too short, the id is undefined, just as for a "name:" entry.
  const id = Array.isArray(playerIds) ? trimmedText(playerIds[index]) : undefined;
  return id?.startsWith('name:') ? undefined : id;
}

/**
 * The `satisfies` clause makes the compiler demand a line for each key of `Match`, even for
 * optional ones, so a new field can't be forgotten here. An unknown status becomes "scheduled",
 * which keeps the match out of the standings. For team B the index is shifted by 2, so its second
 * player is looked up at 1 + 2 = 3.
 */
export const mapMatch = (id: string, stored: StoredFields): Match =>
  ({
    id,
    seasonId: text(stored['seasonId']),
    divisionId: text(stored['divisionId']),
    roundId: text(stored['roundId']),
    courtName: text(stored['courtName'], 'Court'),
    entryCode: optionalText(stored['entryCode']),
    scheduledDate: optionalText(stored['scheduledDate']),
    scheduledStartTime: optionalText(stored['scheduledStartTime']),
    scheduledEndTime: optionalText(stored['scheduledEndTime']),
    schedulingMeta: mapMatchSchedulingMeta(stored['schedulingMeta']),
    teamA: mapMatchTeam(stored['teamA'], (index) => playerIdAt(stored['playerIds'], index)),
    teamB: mapMatchTeam(stored['teamB'], (index) => playerIdAt(stored['playerIds'], index + 2)),
    score: mapMatchScore(stored['score']),
    status: oneOf(matchStatuses, stored['status'], 'scheduled'),
    workflowMeta: mapMatchWorkflowMeta(stored['workflowMeta']),
    rescheduleMeta: mapMatchRescheduleMeta(stored['rescheduleMeta']),
    substitutions: mapMatchSubstitutions(stored['substitutions']),
    playerUserIds: someTexts(stored['playerUserIds']),
    updatedAt: instant(stored['updatedAt']),
  }) satisfies Record<keyof Match, unknown>;

/**
 * An id stored with the team wins; `idAt` is asked only if there is none. If the team itself is
 * missing, both names get their defaults, so callers can rely on two names.
 */
function mapMatchTeam(value: unknown, idAt: (index: 0 | 1) => string | undefined): MatchTeam {
  const stored = fieldsOf(value);
  return {
    player1Name: text(stored?.['player1Name'], 'Jogador A'),
    player2Name: text(stored?.['player2Name'], 'Jogador B'),
    player1Id: trimmedText(stored?.['player1Id']) ?? idAt(0),
    player2Id: trimmedText(stored?.['player2Id']) ?? idAt(1),
  };
}

/**
 * The list is cut before its items are read, so an invalid set among the first `mostSets` still
 * takes up a place, and a later one doesn't move up.
 */
export const mapMatchScore = (value: unknown): MatchSetScore[] | undefined =>
  optionalList(value)
    ?.slice(0, mostSets)
    .map((item) => {
      // An item that isn't an object, such as null, counts as 0:0 instead of being dropped, which
      // would shift the sets after it. A number stored as text, such as "6", also counts as 0.
      const stored = fieldsOf(item);
      return { teamA: games(stored?.['teamA']), teamB: games(stored?.['teamB']) };
    });

/** The games that a team won in a set. Limited to 0 to 99, because invalid values would distort the standings. */
const games = (value: unknown): number => Math.min(Math.max(Math.trunc(number(value)), 0), 99);

/**
 * `mapped` leaves out the substitutions that can't be read. If none remains, the match looks the
 * same as one that never had any.
 */
function mapMatchSubstitutions(value: unknown): MatchSubstitution[] | undefined {
  const substitutions = mapped(value, mapMatchSubstitution);
  return substitutions.length > 0 ? substitutions : undefined;
}

/**
 * Also used on single stored requests when a match is changed. There, undefined marks a request
 * that can't be read and must be written back as it was, so a stricter check here moves more
 * requests into that group.
 */
export function mapMatchSubstitution(stored: StoredFields): MatchSubstitution | undefined {
  const id = trimmedText(stored['id']);
  const replacedPlayerName = trimmedText(stored['replacedPlayerName']);
  const requestedAt = instant(stored['requestedAt']);
  // The id identifies the request, and the name and time have no sensible default. An unknown
  // status, in contrast, becomes "requested", and an unknown origin is left undefined.
  if (!id || !replacedPlayerName || !requestedAt) return undefined;
  return {
    ...pickTexts(stored, matchSubstitutionDetails, trimmedText),
    id,
    status: oneOf(matchSubstitutionStatuses, stored['status'], 'requested'),
    replacedPlayerName,
    requestedAt,
    assignedAt: instant(stored['assignedAt']),
    origin: oneOf(matchSubstitutionOrigins, stored['origin']),
    scoringMode: 'replaced_player_zero_points',
  };
}

/**
 * Gives undefined both for a missing object and for one with nothing in it, so callers need to
 * check only for undefined.
 */
function mapMatchWorkflowMeta(value: unknown): MatchWorkflowMeta | undefined {
  const stored = fieldsOf(value);
  if (!stored) return undefined;
  // For long lists of matches, `Object.assign` is much faster than a spread.
  const workflow: MatchWorkflowMeta = Object.assign(pickTexts(stored, matchWorkflowTexts), {
    upcomingPublishedChannelIds: someTexts(stored['upcomingPublishedChannelIds']),
    resultPublishedChannelIds: someTexts(stored['resultPublishedChannelIds']),
    approvedByUserIds: someTexts(stored['approvedByUserIds']),
  });
  // The length works for texts and lists alike. With an empty `submittedByName` and an empty list
  // of channels, no detail has a length above 0, and the result is undefined.
  return Object.values(workflow).some((detail) => detail?.length) ? workflow : undefined;
}

/**
 * Everything hangs on the status: if it is missing or unknown, the reason and the dates are
 * dropped with it.
 */
function mapMatchRescheduleMeta(value: unknown): MatchRescheduleMeta | undefined {
  const stored = fieldsOf(value);
  const status = oneOf(matchRescheduleStatuses, stored?.['status']);
  return stored && status && { ...pickTexts(stored, matchRescheduleDetails), status };
}

/**
 * As with the reschedule, an unknown mode discards the whole object, including `manuallyAdjusted`.
 */
function mapMatchSchedulingMeta(value: unknown): MatchSchedulingMeta | undefined {
  const stored = fieldsOf(value);
  const mode = oneOf(matchSchedulingModes, stored?.['mode']);
  return (
    stored &&
    mode && {
      mode,
      note: optionalText(stored['note']),
      availabilityConflict: optionalFlag(stored['availabilityConflict']),
      unavailablePlayerNames: optionalTexts(stored['unavailablePlayerNames']),
      manuallyAdjusted: optionalFlag(stored['manuallyAdjusted']),
      manualAdjustedAt: optionalText(stored['manualAdjustedAt']),
      manualAdjustedByName: optionalText(stored['manualAdjustedByName']),
    }
  );
}
