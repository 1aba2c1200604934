/*
 * Computes how a stored match changes when a substitute is sought or chosen, a player is replaced,
 * a date is requested or moved, or a publication is recorded. The functions don't modify the match
 * they get: they return a new match or just the changed fields, and an empty object means that
 * nothing has to change. Callers pass the time in as `now`, so a repeated run gives the same
 * result. Functions that undo something compare the request or choice the user saw with the stored
 * one, and refuse if it has moved on. Substitutions are kept sorted by request time, and
 * `hasSubstitute` relies on that order.
 */
import { Refusal } from '../../core/connection/refusal';
import { leagueRefusals } from '../../core/data/leagues/league-refusals.texts';
import type {
  Match,
  MatchRescheduleMeta,
  MatchSubstitution,
  MatchWorkflowMeta,
} from '../../core/data/matches/match.record';
import { substitutionOf } from '../../core/names/match-player-name.rules';
import { playersOf, withPlayers, type MatchPlayer } from '../../core/names/match-seats.rules';
import { addMinutesToTime, timeToMinutes } from '../../core/tools/calendar.rules';
import { isOpenToResult, isPendingMatchReschedule } from './match-list.rules';
import { matchRefusals } from './match-refusal.texts';
import type { DivisionMatchSettings } from './match-settings.rules';
import { reasonGivenByChat } from './reschedule-reason.texts';

export interface MatchReference {
  readonly divisionId: string;
  readonly matchId: string;
}

/**
 * Returns the fields to change in the stored match. Runs in a transaction, perhaps several times. If the change is no
 * longer possible, it throws: see `refuseOvertaken`.
 */
export type MatchRule = (stored: Match, now: string, settings: DivisionMatchSettings) => Partial<Match>;

/**
 * Input of `withSubstituteRequest`. Most optional fields that are missing or blank fall back to
 * those of the known request, so a repeated request can add details without erasing earlier ones.
 */
export interface SubstituteSearch {
  readonly replacedPlayerId: string;
  readonly replacedPlayerName: string;
  readonly replacedPlayerUserId?: string;
  readonly partnerPlayerName?: string;
  readonly partnerPlayerUserId?: string;
  readonly requestedByName?: string;
  readonly requestedByUserId?: string;
  /**
   * Counts for a first request only. A known request keeps its own time, which also decides its
   * place in the list.
   */
  readonly requestedAt?: string;
  readonly sourceChannelId?: string;
  readonly origin?: MatchSubstitution['origin'];
  readonly displayPlaceholderName?: string;
}

/**
 * Input of `withAssignedSubstitute`. The details of the replaced player and the partner can fall
 * back to the known request, but those of the substitute are taken from here as they are.
 */
export interface SubstituteAssignment {
  readonly replacedPlayerId: string;
  readonly replacedPlayerName: string;
  readonly replacedPlayerUserId?: string;
  readonly partnerPlayerName?: string;
  readonly partnerPlayerUserId?: string;
  readonly substitutePlayerId: string;
  readonly substitutePlayerName: string;
  readonly substitutePlayerUserId?: string;
  readonly substituteDivisionMemberId?: string;
  readonly substituteDivisionId?: string;
  readonly substituteDivisionName?: string;
  readonly assignedByName?: string;
  readonly assignedByUserId?: string;
  /**
   * Identifies this choice later: `withoutSubstitute` compares it to find out whether another
   * choice has been made since. If it is missing, `now` is stored.
   */
  readonly assignedAt?: string;
  readonly sourceChannelId?: string;
}

export interface PlayerReplacement {
  readonly divisionId: string;
  readonly replacedPlayerId: string;
  readonly replacement: MatchPlayer;
}

/**
 * Input of `withScheduleChangeRequest`. It has no end time, because the end follows from the
 * length of the match.
 */
export interface ScheduleChangeRequest {
  readonly scheduledDate: string;
  readonly scheduledStartTime: string;
  readonly reason?: string;
  readonly requestedByName?: string;
  readonly requestedByUserId?: string;
  readonly requestedAt?: string;
}

/**
 * Input of `withScheduleChange`. A missing or empty date or start falls back to the player's
 * proposal and then to the match, so accepting a proposal needs no date here.
 */
export interface ScheduleChange {
  readonly scheduledDate?: string;
  readonly scheduledStartTime?: string;
  readonly scheduledEndTime?: string;
  readonly resolvedByName?: string;
  readonly resolvedByUserId?: string;
  readonly resolvedAt?: string;
}

export interface ChatPublication extends MatchReference {
  readonly kind: 'upcoming' | 'result';
  readonly channelIds: readonly string[];
  readonly publishedByName: string;
  readonly publishedByUserId?: string;
}

/** Throws an error that says who has changed the match and how, because a change is no longer possible. */
export function refuseOvertaken(stored?: Match): never {
  // The return type `never` lets callers write `return refuseOvertaken(match)` whatever their own
  // return type is, and lets TypeScript narrow the stored values after the check.
  throw new Refusal(matchRefusals, 'movedOn', stored);
}

/**
 * Blank text counts as missing: `' '` gives `otherwise`, and `' Rita '` gives `'Rita'`.
 */
export const textOr = (text: string | undefined, otherwise: string): string => text?.trim() || otherwise;

/** This id becomes part of message ids, so it has no special characters. */
const buildSubstitutionId = (match: Match, playerId: string): string =>
  `${match.id}__substitution__${playerId.replace(/[^A-Za-z0-9-]+/g, '-')}`;

/**
 * Replaces the substitution with the same id, or adds it if there is none. The sort works on a new
 * array, so the list of the given match keeps its order. It compares the times as text, which
 * needs one common format such as ISO in UTC. With equal times, the changed substitution comes
 * last.
 */
const upsertMatchSubstitution = (match: Match, substitution: MatchSubstitution): Match => ({
  ...match,
  substitutions: [...(match.substitutions ?? []).filter(({ id }) => id !== substitution.id), substitution].sort(
    (a, b) => (a.requestedAt < b.requestedAt ? -1 : Number(a.requestedAt > b.requestedAt)),
  ),
});

/** The name that the match stores for the player, or else the given name. */
const nameInMatch = (match: Match, { id, name }: MatchPlayer): string =>
  playersOf(match).find((player) => player.id === id)?.name ?? name.trim();

/**
 * Merges a request into the known substitution of the same player, or starts a new one. An
 * assigned substitution stays assigned, so a late or repeated request doesn't undo the choice of a
 * substitute; with another status it becomes `requested`. The id and the first request time are
 * kept, so repeating a request leaves one entry.
 */
export function withSubstituteRequest(match: Match, request: SubstituteSearch, now: string): Match {
  const { replacedPlayerId } = request;
  const known = substitutionOf(match, replacedPlayerId);
  return upsertMatchSubstitution(match, {
    ...known,
    id: known?.id ?? buildSubstitutionId(match, replacedPlayerId),
    status: known?.status === 'assigned' ? 'assigned' : 'requested',
    replacedPlayerId,
    replacedPlayerName: nameInMatch(match, { id: replacedPlayerId, name: request.replacedPlayerName }),
    replacedPlayerUserId: request.replacedPlayerUserId || known?.replacedPlayerUserId,
    partnerPlayerName: request.partnerPlayerName?.trim() || known?.partnerPlayerName,
    partnerPlayerUserId: request.partnerPlayerUserId || known?.partnerPlayerUserId,
    requestedByName: request.requestedByName?.trim() || known?.requestedByName,
    requestedByUserId: request.requestedByUserId || known?.requestedByUserId,
    requestedAt: known?.requestedAt ?? request.requestedAt ?? now,
    sourceChannelId: request.sourceChannelId || known?.sourceChannelId,
    origin: request.origin ?? known?.origin ?? 'player_request',
    displayPlaceholderName: request.displayPlaceholderName || known?.displayPlaceholderName,
    scoringMode: 'replaced_player_zero_points',
  });
}

/**
 * Records the chosen substitute, with or without an earlier request. `hasSubstitute` runs first:
 * it throws on a conflicting choice, and if the same choice is already stored, the result is empty
 * and the original `assignedAt` survives a repeated call.
 */
export function withAssignedSubstitute(match: Match, assignment: SubstituteAssignment, now: string): Partial<Match> {
  if (hasSubstitute(match, assignment)) return {};
  const { replacedPlayerId } = assignment;
  const known = substitutionOf(match, replacedPlayerId);
  const assignedAt = assignment.assignedAt ?? now;
  // The substitute's fields replace the known ones even when they are undefined, so the details of
  // two people can't mix. The stored user id of the replaced player wins here, while in
  // `withSubstituteRequest` the new one wins. Without an earlier request, the time of the choice
  // also serves as `requestedAt`, which the sort needs.
  return upsertMatchSubstitution(match, {
    ...known,
    id: known?.id ?? buildSubstitutionId(match, replacedPlayerId),
    status: 'assigned',
    replacedPlayerId,
    replacedPlayerName: nameInMatch(match, { id: replacedPlayerId, name: assignment.replacedPlayerName }),
    replacedPlayerUserId: known?.replacedPlayerUserId || assignment.replacedPlayerUserId,
    partnerPlayerName: assignment.partnerPlayerName?.trim() || known?.partnerPlayerName,
    partnerPlayerUserId: assignment.partnerPlayerUserId || known?.partnerPlayerUserId,
    substitutePlayerId: assignment.substitutePlayerId,
    substitutePlayerName: assignment.substitutePlayerName.trim(),
    substitutePlayerUserId: assignment.substitutePlayerUserId,
    substituteDivisionMemberId: assignment.substituteDivisionMemberId,
    substituteDivisionId: assignment.substituteDivisionId,
    substituteDivisionName: assignment.substituteDivisionName,
    requestedAt: known?.requestedAt ?? assignedAt,
    assignedByName: assignment.assignedByName?.trim(),
    assignedByUserId: assignment.assignedByUserId,
    assignedAt,
    sourceChannelId: assignment.sourceChannelId || known?.sourceChannelId,
    // Don't add an origin to an existing request: players may only add their choice to it.
    origin: known ? known.origin : 'player_request',
    scoringMode: 'replaced_player_zero_points',
  });
}

/**
 * Whether this substitute is already chosen. Throws if the request was withdrawn, if another substitute was chosen, or if
 * this one replaces another player of the match.
 */
export function hasSubstitute(
  { substitutions = [] }: Match,
  { replacedPlayerId, substitutePlayerId }: Pick<SubstituteAssignment, 'replacedPlayerId' | 'substitutePlayerId'>,
): boolean {
  // A player may have several entries. The last one is the newest, because
  // `upsertMatchSubstitution` sorts by request time.
  const known = substitutions.filter((one) => one.replacedPlayerId === replacedPlayerId).at(-1);
  if (known?.status === 'cancelled') throw new Refusal(matchRefusals, 'withdrawn', known.replacedPlayerName);
  const hasChosen = (one: MatchSubstitution) =>
    one.status === 'assigned' && one.substitutePlayerId === substitutePlayerId;
  if (known && hasChosen(known)) return true;
  // Two conflicts end here: this player already has another substitute, or this substitute already
  // stands in for someone else. If Zita replaces Ana and is now chosen for Bruno, Bruno has no
  // entry, so the search finds Ana's and the refusal names who chose Zita.
  const chosen = known?.status === 'assigned' ? known : substitutions.find(hasChosen);
  if (!chosen) return false;
  const { assignedByName = '', substitutePlayerName = '' } = chosen;
  throw new Refusal(matchRefusals, 'chosen', assignedByName.trim(), substitutePlayerName);
}

/**
 * Swaps the entry in place, so the order stays as it was. This is enough because the callers don't
 * change `requestedAt`.
 */
const changesSubstitution = (match: Match, changed: MatchSubstitution): Partial<Match> => ({
  substitutions: match.substitutions?.map((known) => (known.id === changed.id ? changed : known)),
});

/** Withdraws a substitute request. Throws if a substitute has been chosen, or if there is a newer request. */
export function withoutSubstituteRequest(match: Match, seen: MatchSubstitution): Partial<Match> {
  // The id alone can't tell whether the request is still the one the user saw, so its time is
  // compared too. A request that is gone has no time and is refused as well.
  const known = match.substitutions?.find(({ id }) => id === seen.id);
  if (known?.requestedAt !== seen.requestedAt || known.status === 'assigned') return refuseOvertaken(match);
  // Withdrawing twice changes nothing. The entry stays in the list as cancelled, which is how
  // `hasSubstitute` can refuse a later choice for it.
  return known.status === 'cancelled' ? {} : changesSubstitution(match, { ...known, status: 'cancelled' });
}

/**
 * Undoes the choice of a substitute: the request is open again. Throws if the match already has a result, or if another
 * substitute has been chosen since.
 */
export function withoutSubstitute(match: Match, seen: MatchSubstitution): Partial<Match> {
  if (!isOpenToResult(match)) refuseOvertaken(match);
  const known = match.substitutions?.find(({ id }) => id === seen.id);
  // The request is already open, so a repeated undo ends without an error. This comes before the
  // next check, which would refuse it.
  if (known?.status === 'requested') return {};
  if (known?.status !== 'assigned' || known.assignedAt !== seen.assignedAt) return refuseOvertaken(match);
  // The fields are set to undefined one by one, because the spread of `known` would otherwise keep
  // them. The details of the request itself remain.
  return changesSubstitution(match, {
    ...known,
    status: 'requested',
    substitutePlayerId: undefined,
    substitutePlayerName: undefined,
    substitutePlayerUserId: undefined,
    substituteDivisionMemberId: undefined,
    substituteDivisionId: undefined,
    substituteDivisionName: undefined,
    assignedByName: undefined,
    assignedByUserId: undefined,
    assignedAt: undefined,
  });
}

/**
 * Any status but `scheduled` counts, and so does a scheduled match with at least one set. An empty
 * score doesn't.
 */
export const matchHasStarted = ({ status, score }: Pick<Match, 'status' | 'score'>): boolean =>
  status !== 'scheduled' || (score?.length ?? 0) > 0;

/** The match with another player instead of `playerId`. Undefined if that player is not in it, or if it has started. */
export function withReplacedPlayer(match: Match, playerId: string, replacement: MatchPlayer): Match | undefined {
  // Compares ids and not names, because two players of a match can have the same name.
  const isReplaced = ({ id }: MatchPlayer) => id === playerId;
  if (matchHasStarted(match) || !playersOf(match).some(isReplaced)) return undefined;
  return withPlayers(match, (player) => (isReplaced(player) ? replacement : player));
}

type Times = Pick<Match, 'scheduledStartTime' | 'scheduledEndTime'>;

/** The length of a match: `usualMinutes`, the usual length in its league, if the match has no start or end. */
export function getCurrentMatchDurationMinutes(match: Times, usualMinutes: number): number {
  // An end that isn't after the start belongs to the next day. From 23:30 to 01:00 gives 60 - 1410
  // = -1350, and adding the 1440 minutes of a day gives 90. An equal start and end therefore means
  // a whole day, not zero minutes.
  const { scheduledStartTime: start, scheduledEndTime: end } = match;
  if (!start || !end) return usualMinutes;
  const minutes = timeToMinutes(end) - timeToMinutes(start);
  return minutes > 0 ? minutes : minutes + 1440;
}

/** The end of a match that begins at `start` and keeps its length. */
export function buildRescheduledEndTime(
  match: Times,
  start: string | undefined,
  usualMinutes: number,
): string | undefined {
  // Gives undefined without a start or with a length of zero. The end may pass midnight: 23:30
  // plus 90 minutes is 01:00.
  const minutes = getCurrentMatchDurationMinutes(match, usualMinutes);
  return start && minutes ? addMinutesToTime(start, minutes) : undefined;
}

/**
 * Stores the proposal beside the current date: the match keeps its own date and time until
 * `withScheduleChange` applies the new ones.
 */
export function withScheduleChangeRequest(
  match: Match,
  request: ScheduleChangeRequest,
  now: string,
  { matchDurationMinutes }: DivisionMatchSettings,
): Match {
  const known = match.rescheduleMeta;
  // The original date is taken over from a request that is still open, so asking again doesn't
  // lose what the first request recorded. After a decision, the current date of the match is the
  // original one. The name, user id and reason fall back to the previous request in both cases.
  const pending = isPendingMatchReschedule(match) ? known : undefined;
  const { scheduledDate, scheduledStartTime } = request;
  return {
    ...match,
    rescheduleMeta: {
      status: 'requested',
      requestedByName: request.requestedByName?.trim() || known?.requestedByName,
      requestedByUserId: request.requestedByUserId || known?.requestedByUserId,
      requestedAt: request.requestedAt ?? now,
      reason: request.reason?.trim() || known?.reason || reasonGivenByChat['pt-PT'],
      originalScheduledDate: pending?.originalScheduledDate ?? match.scheduledDate,
      originalScheduledStartTime: pending?.originalScheduledStartTime ?? match.scheduledStartTime,
      originalScheduledEndTime: pending?.originalScheduledEndTime ?? match.scheduledEndTime,
      originalCourtName: pending?.originalCourtName ?? match.courtName,
      proposedScheduledDate: scheduledDate,
      proposedScheduledStartTime: scheduledStartTime,
      proposedScheduledEndTime: buildRescheduledEndTime(match, scheduledStartTime, matchDurationMinutes),
    },
  };
}

/** Withdraws a reschedule request. Throws if the request has been decided, or if there is a newer one. */
export function withoutScheduleRequest(
  match: Match,
  seen: MatchRescheduleMeta,
  by: { readonly name: string; readonly userId: string },
  now: string,
): Partial<Match> {
  const { rescheduleMeta: known } = match;
  // The request time tells one request from the next, as each new request replaces the metadata of
  // the last.
  if (known?.requestedAt !== seen.requestedAt) return refuseOvertaken(match);
  // If this user's withdrawal is already stored, a second run changes nothing. A rejection by
  // somebody else falls through and is refused.
  if (known?.status === 'rejected' && known.resolvedByUserId === by.userId) return {};
  if (known?.status !== 'requested') return refuseOvertaken(match);
  const decision = { resolvedByName: by.name, resolvedByUserId: by.userId, resolvedAt: now };
  return { rescheduleMeta: { ...known, ...decision, status: 'rejected', resolutionNote: 'Withdrawn.' } };
}

/**
 * Sets a new date and time: from the change, or else from the player's request. If a match with such a request already
 * has a result, rejects the request instead.
 */
export function withScheduleChange(
  match: Match,
  change: ScheduleChange,
  now: string,
  { matchDurationMinutes }: DivisionMatchSettings,
): Partial<Match> {
  // Comes before the new date is worked out, so that a played match keeps its date and a missing
  // new date doesn't raise an error here.
  if (match.rescheduleMeta && matchHasStarted(match)) return withRequestOvertakenByResult(match, change, now);
  const proposed: Partial<MatchRescheduleMeta> = match.rescheduleMeta ?? {};
  // `||` also skips empty strings. Date and start are chosen separately, so a change with just a
  // new start keeps the proposed date, or else the current one.
  const date = change.scheduledDate || proposed.proposedScheduledDate || match.scheduledDate;
  const start = change.scheduledStartTime || proposed.proposedScheduledStartTime || match.scheduledStartTime;
  if (!date || !start) throw new Refusal(leagueRefusals, 'newDateMissing');
  // The proposed end is only valid with the proposed start.
  const proposedEnd = start === proposed.proposedScheduledStartTime ? proposed.proposedScheduledEndTime : undefined;
  // For a match from 20:00 to 21:30 that moves to 10:00, the stored proposal still starts at
  // 20:00. Its end is ignored, and the length of 90 minutes gives 11:30.
  const end = change.scheduledEndTime || proposedEnd || buildRescheduledEndTime(match, start, matchDurationMinutes);
  const resolvedByName = textOr(change.resolvedByName, 'Admin');
  const resolvedAt = change.resolvedAt ?? now;
  const note = 'Alteração de data validada pelo chat.';
  // The proposal is overwritten with the final values, so a later change doesn't fall back to an
  // older one. In `schedulingMeta`, `mode` stands before the spread and is just a default, while
  // the fields after it replace the stored ones.
  return {
    ...match,
    scheduledDate: date,
    scheduledStartTime: start,
    scheduledEndTime: end,
    rescheduleMeta: {
      ...match.rescheduleMeta,
      status: 'scheduled',
      proposedScheduledDate: date,
      proposedScheduledStartTime: start,
      proposedScheduledEndTime: end,
      resolvedByName,
      resolvedByUserId: change.resolvedByUserId,
      resolvedAt,
      resolutionNote: note,
    },
    schedulingMeta: {
      mode: 'fallback_default',
      ...match.schedulingMeta,
      note,
      manuallyAdjusted: true,
      manualAdjustedAt: resolvedAt,
      manualAdjustedByName: resolvedByName,
    },
  };
}

/** Returns the change that rejects an open reschedule request, because a match with a result keeps its date. */
export function withRequestOvertakenByResult(match: Match, change: ScheduleChange, now: string): Partial<Match> {
  // Without an open request there is nothing to reject, so earlier decisions stay as they are.
  const { rescheduleMeta } = match;
  if (!rescheduleMeta || !isPendingMatchReschedule(match)) return {};
  return {
    rescheduleMeta: {
      ...rescheduleMeta,
      status: 'rejected',
      resolvedByName: textOr(change.resolvedByName, 'Admin'),
      resolvedByUserId: change.resolvedByUserId,
      resolvedAt: change.resolvedAt ?? now,
      resolutionNote: 'The match has a result.',
    },
  };
}

export function withChatPublication(match: Match, publication: ChatPublication, now: string): Match {
  const { kind, publishedByName, publishedByUserId } = publication;
  // Removes repeated and empty ids but keeps the order: `a, b, a` and an empty id become `a, b`.
  const channelIds = [...new Set(publication.channelIds)].filter((id) => id !== '');
  const stamp: MatchWorkflowMeta =
    kind === 'result'
      ? {
          resultPublishedAt: now,
          resultPublishedByName: publishedByName,
          resultPublishedByUserId: publishedByUserId,
          resultPublishedChannelIds: channelIds,
        }
      : {
          upcomingPublishedAt: now,
          upcomingPublishedByName: publishedByName,
          upcomingPublishedByUserId: publishedByUserId,
          upcomingPublishedChannelIds: channelIds,
        };
  // The stamp has the fields of one kind, so publishing a result leaves the record of the upcoming
  // post and the rest of the metadata alone. A second post of the same kind replaces the time and
  // the channels instead of adding to them.
  return { ...match, workflowMeta: { ...match.workflowMeta, ...stamp } };
}
