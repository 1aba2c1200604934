import type {
  Match,
  MatchRescheduleMeta,
  MatchSubstitution,
  MatchWorkflowMeta,
} from '../../core/data/matches/match.record';
import { substitutionOf } from '../../core/names/match-player-name.rules';
import { playersOf, withPlayers, type MatchPlayer } from '../../core/names/match-seats.rules';
import { addMinutesToTime, timeToMinutes } from '../../core/tools/calendar.rules';
import { isPendingMatchReschedule } from './match-list.rules';
import { reasonGivenByChat } from './reschedule-reason.texts';

export interface MatchReference {
  readonly divisionId: string;
  readonly matchId: string;
}

export interface SubstituteSearch extends MatchReference {
  readonly replacedPlayerId: string;
  readonly replacedPlayerName: string;
  readonly replacedPlayerUserId?: string;
  readonly partnerPlayerName?: string;
  readonly partnerPlayerUserId?: string;
  readonly requestedByName?: string;
  readonly requestedByUserId?: string;
  readonly requestedAt?: string;
  readonly sourceChannelId?: string;
  readonly origin?: MatchSubstitution['origin'];
  readonly displayPlaceholderName?: string;
}

export interface SubstituteAssignment extends MatchReference {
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
  readonly assignedAt?: string;
  readonly sourceChannelId?: string;
}

/** The substitution that a user wants to withdraw or undo, as shown. Another user may have changed it since. */
export interface SeenSubstitution extends MatchReference {
  readonly seen: MatchSubstitution;
}

export interface PlayerReplacement {
  readonly divisionId: string;
  readonly replacedPlayerId: string;
  readonly replacement: MatchPlayer;
}

export interface ScheduleChangeRequest extends MatchReference {
  readonly scheduledDate: string;
  readonly scheduledStartTime: string;
  readonly reason?: string;
  readonly requestedByName?: string;
  readonly requestedByUserId?: string;
  readonly requestedAt?: string;
}

export interface ScheduleChange extends MatchReference {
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

export const textOr = (text: string | undefined, otherwise: string): string => text?.trim() || otherwise;

/** This id becomes part of message ids, so it has no special characters. */
const buildSubstitutionId = (match: Match, playerId: string): string =>
  `${match.id}__substitution__${playerId.replace(/[^A-Za-z0-9-]+/g, '-')}`;

const upsertMatchSubstitution = (match: Match, substitution: MatchSubstitution): Match => ({
  ...match,
  substitutions: [...(match.substitutions ?? []).filter(({ id }) => id !== substitution.id), substitution].sort(
    (a, b) => (a.requestedAt < b.requestedAt ? -1 : Number(a.requestedAt > b.requestedAt)),
  ),
});

/** The name that the match stores for the player, or else the given name. */
const nameInMatch = (match: Match, { id, name }: MatchPlayer): string =>
  playersOf(match).find((player) => player.id === id)?.name ?? name.trim();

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

export function withAssignedSubstitute(match: Match, assignment: SubstituteAssignment, now: string): Match {
  const { replacedPlayerId } = assignment;
  const known = substitutionOf(match, replacedPlayerId);
  const assignedAt = assignment.assignedAt ?? now;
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

/** What is already decided about the substitute of a player; undefined if there is no request, or if it is open. */
export function decidedOnPlace(
  { substitutions = [] }: Match,
  { replacedPlayerId, substitutePlayerId }: Pick<SubstituteAssignment, 'replacedPlayerId' | 'substitutePlayerId'>,
): { readonly is: 'withdrawn' | 'chosen' | 'done'; readonly substitution: MatchSubstitution } | undefined {
  const substitution = substitutions.filter((one) => one.replacedPlayerId === replacedPlayerId).at(-1);
  if (!substitution || substitution.status === 'requested') return undefined;
  if (substitution.status === 'cancelled') return { is: 'withdrawn', substitution };
  return { is: substitution.substitutePlayerId === substitutePlayerId ? 'done' : 'chosen', substitution };
}

const changesSubstitution = (match: Match, changed: MatchSubstitution): Partial<Match> => ({
  substitutions: match.substitutions?.map((known) => (known.id === changed.id ? changed : known)),
});

/**
 * Returns the change that withdraws a substitute request. Undefined if a substitute has been chosen, or if there is a
 * newer request.
 */
export function withoutSubstituteRequest(match: Match, seen: MatchSubstitution): Partial<Match> | undefined {
  const known = match.substitutions?.find(({ id }) => id === seen.id);
  if (known?.requestedAt !== seen.requestedAt || known.status === 'assigned') return undefined;
  return known.status === 'cancelled' ? {} : changesSubstitution(match, { ...known, status: 'cancelled' });
}

/**
 * Returns the change that undoes the choice of a substitute: the request is open again. Undefined if another substitute
 * has been chosen since.
 */
export function withoutSubstitute(match: Match, seen: MatchSubstitution): Partial<Match> | undefined {
  const known = match.substitutions?.find(({ id }) => id === seen.id);
  if (known?.status === 'requested') return {};
  if (known?.status !== 'assigned' || known.assignedAt !== seen.assignedAt) return undefined;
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

export const matchHasStarted = ({ status, score }: Pick<Match, 'status' | 'score'>): boolean =>
  status !== 'scheduled' || (score?.length ?? 0) > 0;

/** The match with another player instead of `playerId`. Undefined if that player is not in it, or if it has started. */
export function withReplacedPlayer(match: Match, playerId: string, replacement: MatchPlayer): Match | undefined {
  const isReplaced = ({ id }: MatchPlayer) => id === playerId;
  if (matchHasStarted(match) || !playersOf(match).some(isReplaced)) return undefined;
  return withPlayers(match, (player) => (isReplaced(player) ? replacement : player));
}

type Times = Pick<Match, 'scheduledStartTime' | 'scheduledEndTime'>;

/** The length of a match: `usualMinutes`, the usual length in its league, if the match has no start or end. */
export function getCurrentMatchDurationMinutes(match: Times, usualMinutes: number): number {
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
  const minutes = getCurrentMatchDurationMinutes(match, usualMinutes);
  return start && minutes ? addMinutesToTime(start, minutes) : undefined;
}

export function withScheduleChangeRequest(
  match: Match,
  request: ScheduleChangeRequest,
  usualMinutes: number,
  now: string,
): Match {
  const known = match.rescheduleMeta;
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
      proposedScheduledEndTime: buildRescheduledEndTime(match, scheduledStartTime, usualMinutes),
    },
  };
}

/**
 * Returns the change that withdraws a reschedule request. Undefined if the request has been decided, or if there is a
 * newer one.
 */
export function withoutScheduleRequest(
  match: Match,
  seen: MatchRescheduleMeta,
  by: { readonly name: string; readonly userId: string },
  now: string,
): Partial<Match> | undefined {
  const { rescheduleMeta: known } = match;
  if (known?.requestedAt !== seen.requestedAt) return undefined;
  if (known?.status === 'rejected' && known.resolvedByUserId === by.userId) return {};
  if (known?.status !== 'requested') return undefined;
  const decision = { resolvedByName: by.name, resolvedByUserId: by.userId, resolvedAt: now };
  return { rescheduleMeta: { ...known, ...decision, status: 'rejected', resolutionNote: 'Withdrawn.' } };
}

/**
 * The match with a new date and time: from the change, or else from the player's request. Undefined if the match would
 * still lack a date or a time.
 */
export function withScheduleChange(
  match: Match,
  change: ScheduleChange,
  usualMinutes: number,
  now: string,
): Match | undefined {
  const proposed: Partial<MatchRescheduleMeta> = match.rescheduleMeta ?? {};
  const date = change.scheduledDate || proposed.proposedScheduledDate || match.scheduledDate;
  const start = change.scheduledStartTime || proposed.proposedScheduledStartTime || match.scheduledStartTime;
  if (!date || !start) return undefined;
  // The proposed end is only valid with the proposed start.
  const proposedEnd = start === proposed.proposedScheduledStartTime ? proposed.proposedScheduledEndTime : undefined;
  const end = change.scheduledEndTime || proposedEnd || buildRescheduledEndTime(match, start, usualMinutes);
  const resolvedByName = textOr(change.resolvedByName, 'Admin');
  const resolvedAt = change.resolvedAt ?? now;
  const note = 'Alteração de data validada pelo chat.';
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
export function withRequestOvertakenByResult(
  match: Match,
  change: Omit<ScheduleChange, keyof MatchReference>,
  now: string,
): Partial<Match> {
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
  return { ...match, workflowMeta: { ...match.workflowMeta, ...stamp } };
}
