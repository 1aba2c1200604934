import { appLanguages, normalizeAppLanguage, type AppLanguage } from '../../src/app/core/language/app-language';
import { mapChatMessage, type ChatMessage } from '../../src/app/core/data/chat/chat-message.record';
import { mapToldStep, type ToldStep } from '../../src/app/core/data/chat/told-step.record';
import { compareChatMessages } from '../../src/app/core/data/chat/chat-order';
import { mapMatch, type Match, type MatchSubstitution } from '../../src/app/core/data/matches/match.record';
import { onCourtLabel } from '../../src/app/core/names/match-player-name.rules';
import { playersOf } from '../../src/app/core/names/match-seats.rules';
import { isCalendarDate } from '../../src/app/core/tools/calendar.rules';
import * as said from '../../src/app/domain/match-workflow/messages/match-workflow';
import { toldReplacements, type MatchScene } from '../../src/app/domain/match-workflow/requests/match-scene.rules';
import { scheduleRequests } from '../../src/app/domain/match-workflow/requests/schedule-requests.rules';
import { matchHasStarted } from '../../src/app/domain/matches/match-changes.rules';
import { withNamesOfNow } from '../../src/app/domain/matches/match-players.rules';
import { idOf, type Draft } from '../documents/documents';
import { Having } from '../documents/search';
import { text, texts, type Fields } from '../documents/values';
import { clubIdOf, isLeagueAdmin } from '../rules/roles';
import { membersIn, peopleOf } from './match-players';
import { channelPathOf } from './match-requests';
import { completeMessage } from './older-messages';

/** What the server knows about a step, apart from the text of its message. */
interface Facts {
  readonly match: Match;
  readonly userId: string;
  /** The player whom the sender is in the match. */
  readonly playerId: string | undefined;
  /** The step as stored with the message. Only its ids count, because its other values can be as wrong as the text. */
  readonly told?: ToldStep;
  /** The names of the sender, who has taken the step. */
  readonly names: readonly string[];
  /** The current name of a player or substitute. */
  readonly nameOf: (playerId: string | undefined) => string;
  /** The messages about steps in the match's channel, before and after this one. */
  readonly steps: () => { readonly before: MatchScene; readonly after: MatchScene };
}
type Says = (language: AppLanguage, facts: Facts) => readonly said.WorkflowMessage[];

const byEach =
  (message: (language: AppLanguage, name: string) => said.WorkflowMessage): Says =>
  (language, { names }) =>
    names.map((name) => message(language, name));

const onlyIf =
  (isShown: (facts: Facts) => boolean, says: Says): Says =>
  (language, facts) =>
    isShown(facts) ? says(language, facts) : [];

/**
 * The players' steps. Admins take the others. A step counts only if the stored match shows it. It can be undone before
 * the server reads its message, so the conditions also hold for what is left of it then.
 */
const steps: Partial<Record<ToldStep['happened'], Says>> = {
  result_submitted(language, { match: stored, names }) {
    const { score = [], workflowMeta: { submittedAt, submittedByName = '' } = {} } = stored;
    const match = { ...stored, workflowMeta: {} };
    return [submittedByName, ...names].flatMap((name) => {
      const writers = [{ writer: 'chats', name, score } as const, { writer: 'match', name, match } as const];
      return submittedAt ? writers.map((result) => said.resultSubmittedMessage(language, result)) : [];
    });
  },
  result_approved: onlyIf(({ match }) => matchHasStarted(match), byEach(said.resultApprovedMessage)),
  result_approved_by_all: (language, { match }) =>
    (match.workflowMeta?.approvedByUserIds ?? []).length >= said.playerApprovals.count
      ? [said.resultApprovedByAllMessage(language)]
      : [],
  result_final: (language, { match }) =>
    match.status === 'final'
      ? [said.resultValidatedMessage(language, match.score ?? []), said.matchFinalizedMessage(language, match)]
      : [],
  schedule_requested(language, { match, names }) {
    const { proposedScheduledDate: date = '', proposedScheduledStartTime: time = '' } = match.rescheduleMeta ?? {};
    if (!isCalendarDate(date) || !/^\d\d:\d\d$/.test(time)) return [];
    return names.map((name) => said.scheduleRequestedMessage(language, { name, date, time }));
  },
  schedule_approved: onlyIf(({ match }) => !!match.rescheduleMeta, byEach(said.scheduleApprovedMessage)),
  schedule_approved_by_all: onlyIf(haveAcceptedDate, (language) => [said.scheduleApprovedByAllMessage(language)]),
  schedule_rejected: (language, facts) => [
    ...(facts.match.rescheduleMeta?.requestedByUserId === facts.userId
      ? byEach(said.scheduleWithdrawnMessage)(language, facts)
      : []),
    ...(facts.match.rescheduleMeta && matchHasStarted(facts.match) ? [said.scheduleOvertakenMessage(language)] : []),
  ],
  substitute_requested: onlyIf(hasAsked, byEach(said.substituteRequestedMessage)),
  substitute_assigned: (language, facts) =>
    assignmentsIn(facts).flatMap((names) =>
      [true, false].map((hasAccount) => said.substituteAssignedMessage(language, { ...names, hasAccount })),
    ),
  substitute_withdrawn: onlyIf(
    hasAsked,
    byEach((language, name) => said.substituteWithdrawnMessage(language, name)),
  ),
  substitute_released: (language, facts) =>
    releasesIn(facts).map((names) => said.substituteReleasedMessage(language, names)),
};

/**
 * Messages of players that are no step of a match. An absence needs no request for a substitute, because earlier apps
 * report it before they create the request.
 */
const others: Says = (language, { match, names }) => [
  said.matchChatCreatedMessage(language, onCourtLabel(match), said.slotLabel(language, match)),
  ...names.flatMap((name) => [true, false].map((isNew) => said.absenceReportedMessage(language, name, isNew))),
];

/** Messages in the channel of the division. */
const broadcasts: Says = (language, facts) => {
  const { match, names } = facts;
  const about = said.matchNameInChannel(language, match, '');
  const partners = ['', said.anAdmin(language), ...playersOf(match).map(({ name }) => name)];
  return [
    ...(hasAsked(facts) ? names : []).flatMap((name) => [
      ...partners.map((partner) => said.substituteRequestBroadcast(language, { name, partner, match: about })),
      said.substituteWithdrawnMessage(language, name, about),
    ]),
    ...assignmentsIn(facts).map((known) => said.substituteAssignedBroadcast(language, { ...known, match: about })),
    ...releasesIn(facts).map((known) => said.substituteReleasedMessage(language, known, about)),
  ];
};

function hasAsked({ match, playerId }: Facts): boolean {
  return (match.substitutions ?? []).some(({ replacedPlayerId }) => replacedPlayerId === playerId);
}

/** Whether all players have accepted the latest request for another date. They do so in messages only. */
function haveAcceptedDate({ match, steps }: Facts): boolean {
  const latest = match.rescheduleMeta && scheduleRequests(steps().before).at(-1);
  return !!latest && latest.approvals >= latest.required;
}

/**
 * The names in a message about a chosen substitute. If the choice was undone since, the match no longer has them, but a
 * later message says so. Older apps don't store whom the message is about.
 */
function assignmentsIn({ match, told, names, nameOf, steps }: Facts) {
  const { substitutions = [] } = match;
  const isTold = (one: MatchSubstitution) =>
    isRequestOf(told, one) && [one.substitutePlayerId, one.substitutePlayerUserId].includes(told?.substituteId);
  const isUndone = () =>
    told?.happened === 'substitute_assigned' &&
    substitutions.some((one) => isRequestOf(told, one)) &&
    steps().after.messages.some(
      ({ step }) => step?.happened === 'substitute_released' && hasSameSubstitute(step, told),
    );
  const stored = substitutions
    .filter((one) => (told?.substituteId ? isTold(one) : one.substitutePlayerId))
    .map((one) => ({ substituteId: one.substitutePlayerId, playerId: one.replacedPlayerId }));
  const choices = stored.length === 0 && told && isUndone() ? [told] : stored;
  return choices.flatMap(({ substituteId, playerId }) =>
    names.map((name) => ({ name, substitute: nameOf(substituteId), replaced: nameOf(playerId) })),
  );
}

/** The names in a message about an undone choice. Only the earlier message about the choice still has them. */
function releasesIn({ match, told, names, nameOf, steps }: Facts) {
  if (told?.happened !== 'substitute_released') return [];
  const request = match.substitutions?.find((one) => isRequestOf(told, one));
  const isReleased =
    request &&
    request.substitutePlayerId !== told.substituteId &&
    toldReplacements(steps().before).some((one) => hasSameSubstitute(one, told));
  return isReleased
    ? names.map((name) => ({ name, substitute: nameOf(told.substituteId), replaced: nameOf(told.playerId) }))
    : [];
}

/** A step can name a player by their account, which the server replaces in the match by the id of their card. */
const isRequestOf = (told: ToldStep | undefined, request: MatchSubstitution): boolean =>
  !!told?.playerId && [request.replacedPlayerId, request.replacedPlayerUserId].includes(told.playerId);

type Substitute = Pick<ToldStep, 'substituteId' | 'substituteUserId'>;
const hasSameSubstitute = (some: Substitute, other: Substitute): boolean =>
  some.substituteId === other.substituteId ||
  (!!some.substituteUserId && some.substituteUserId === other.substituteUserId);

function factsOf(
  draft: Draft,
  matchId: string,
  { id, senderUserId: userId = '', toldByName = '' }: ChatMessage,
  told?: ToldStep,
): Facts[] {
  const stored = matchId ? draft.get(`matches/${matchId}`) : undefined;
  if (!stored) return [];
  const match = mapMatch(matchId, stored.fields);
  const members = membersIn(draft, match.divisionId);
  const now = withNamesOfNow(match, members);
  const clubId = clubIdOf(draft, stored.fields);
  const nameOf = (playerId = '') => {
    const player = playersOf(now).find(({ id }) => id === playerId);
    if (player) return player.name;
    // The id comes from the sender. A slash would change the document path.
    const card = playerId && !playerId.includes('/') ? draft.get(`clubPlayers/${playerId}`) : undefined;
    return card?.fields['clubId'] === clubId ? text(card?.fields['displayName']) : '';
  };
  const names = [...new Set([toldByName, ...texts(draft.get(`rights/${userId}`)?.fields['names'])])].filter(Boolean);
  const steps = () => {
    const messages = stepsIn(draft, idOf(channelPathOf(stored)));
    const place = messages.findIndex((one) => one.id === id);
    const scene = { match: now, members };
    return {
      before: { ...scene, messages: place < 0 ? messages : messages.slice(0, place) },
      after: { ...scene, messages: place < 0 ? [] : messages.slice(place + 1) },
    };
  };
  const { playerId } = peopleOf(stored.fields).get(userId) ?? {};
  return [{ match: now, userId, playerId, told, names, nameOf, steps }];
}

/** The system messages in a match's channel, oldest first. */
const stepsIn = (draft: Draft, channelId: string): ChatMessage[] =>
  draft
    .find('messages', { channelId, kind: 'system' })
    .filter(({ fields }) => !fields['deletedAt'])
    .map(({ id, fields }) => mapChatMessage(id, { ...fields, ...completeMessage(fields) }))
    .sort(compareChatMessages);

/** Returns the facts of each match that a system message can be about. */
function factsFor(draft: Draft, message: ChatMessage): Facts[] {
  const { id, channelId, divisionId, senderUserId = '', step } = message;
  const [, matchId] = channelId.split('__match__');
  if (matchId !== undefined) return factsOf(draft, matchId, message, step);
  // The id ends with that of the message about the same step in the match's channel. Older apps use another id.
  const [, idInMatch = ''] = id.split(`${channelId}__`);
  if (idInMatch) {
    const told = mapToldStep(draft.get(`messages/${idInMatch}`)?.fields['step']);
    return factsOf(draft, idInMatch.split('__match__')[1]?.split('__')[0] ?? '', { ...message, id: idInMatch }, told);
  }
  const played = draft.find('matches', { playerUserIds: new Having([senderUserId]) });
  const here = played.filter(({ fields }) => fields['divisionId'] === divisionId);
  return here.flatMap((match) => factsOf(draft, match.id, message));
}

/**
 * Corrects a system message of a player that doesn't say what the app would say. Players can write to the database past
 * the app, and such a message looks official. Returns undefined if the app has nothing to say there.
 */
export function saidByApp(draft: Draft, id: string, stored: Fields): Fields | undefined {
  const message = mapChatMessage(id, stored);
  const { kind, friendlyMatchId, channelId, senderUserId = '', text: written, systemKind, step } = message;
  const isInMatch = channelId.includes('__match__');
  // In other channels, the access rules only let admins send system messages.
  if (kind !== 'system' || friendlyMatchId || !(isInMatch || systemKind?.endsWith('_broadcast'))) return stored;
  if (isLeagueAdmin(draft, channelId.split('__')[0] ?? '', senderUserId)) return stored;
  const facts = factsFor(draft, message);
  const says = !isInMatch ? broadcasts : step ? steps[step.happened] : others;
  const say = (language: AppLanguage) => facts.flatMap((known) => says?.(language, known) ?? []);
  const all = appLanguages.flatMap(say);
  if (all.some((one) => one.text === written && one.kind === systemKind)) return stored;
  const titleOf = (words: string) => words.split('\n')[0];
  const own = normalizeAppLanguage(text(draft.get(`users/${senderUserId}`)?.fields['language']));
  const meant = all.find((one) => titleOf(one.text) === titleOf(written)) ?? (step && say(own)[0]);
  return meant && { ...stored, text: meant.text, systemKind: meant.kind };
}
