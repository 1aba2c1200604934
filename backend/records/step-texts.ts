import { appLanguages, normalizeAppLanguage, type AppLanguage } from '../../src/app/core/language/app-language';
import { mapChatMessage, type ChatMessage } from '../../src/app/core/data/chat/chat-message.record';
import { mapToldStep, type ToldStep } from '../../src/app/core/data/chat/told-step.record';
import { mapDivisionMember } from '../../src/app/core/data/competition/division-member.record';
import { mapMatch, type Match } from '../../src/app/core/data/matches/match.record';
import { onCourtLabel } from '../../src/app/core/names/match-player-name.rules';
import { playersOf } from '../../src/app/core/names/match-seats.rules';
import { isCalendarDate } from '../../src/app/core/tools/calendar.rules';
import * as said from '../../src/app/domain/match-workflow/messages/match-workflow';
import { withNamesOfNow } from '../../src/app/domain/matches/match-players.rules';
import type { Draft } from '../documents/documents';
import { Having } from '../documents/search';
import { text, texts, type Fields } from '../documents/values';
import { clubIdOf, isLeagueAdmin } from '../rules/roles';
import { peopleOf } from './match-players';

/** What the server knows about a step, apart from the text of its message. */
interface Facts {
  readonly match: Match;
  /** The player whom the sender is in the match. */
  readonly playerId: string | undefined;
  /** The step as stored with the message. Only its ids count, because its other values can be as wrong as the text. */
  readonly told?: ToldStep;
  /** The names of the sender, who has taken the step. */
  readonly names: readonly string[];
  /** The current name of a player or substitute. */
  readonly nameOf: (playerId: string | undefined) => string;
}
type Says = (language: AppLanguage, facts: Facts) => readonly said.WorkflowMessage[];

const byEach =
  (message: (language: AppLanguage, name: string) => said.WorkflowMessage): Says =>
  (language, { names }) =>
    names.map((name) => message(language, name));

/** The players' steps. Admins take the others. */
const steps: Partial<Record<ToldStep['happened'], Says>> = {
  result_submitted(language, { match: stored, names }) {
    const { score = [], workflowMeta: { submittedAt, submittedByName = '' } = {} } = stored;
    const match = { ...stored, workflowMeta: {} };
    return [submittedByName, ...names].flatMap((name) => {
      const writers = [{ writer: 'chats', name, score } as const, { writer: 'match', name, match } as const];
      return submittedAt ? writers.map((result) => said.resultSubmittedMessage(language, result)) : [];
    });
  },
  result_approved: byEach(said.resultApprovedMessage),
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
  schedule_approved: byEach(said.scheduleApprovedMessage),
  schedule_approved_by_all: (language) => [said.scheduleApprovedByAllMessage(language)],
  schedule_rejected: (language, facts) => [
    ...byEach(said.scheduleWithdrawnMessage)(language, facts),
    said.scheduleOvertakenMessage(language),
  ],
  substitute_requested: (language, facts) =>
    hasAsked(facts) ? byEach(said.substituteRequestedMessage)(language, facts) : [],
  substitute_assigned: (language, facts) =>
    assignmentsIn(facts).flatMap((names) =>
      [true, false].map((hasAccount) => said.substituteAssignedMessage(language, { ...names, hasAccount })),
    ),
  substitute_withdrawn: byEach((language, name) => said.substituteWithdrawnMessage(language, name)),
  substitute_released: (language, facts) =>
    releasesIn(facts).map((names) => said.substituteReleasedMessage(language, names)),
};

/** Messages of players that are no step of a match. */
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

const hasAsked = ({ match, playerId }: Facts): boolean =>
  (match.substitutions ?? []).some(({ replacedPlayerId }) => replacedPlayerId === playerId);

/** The names in a message about a substitute. The match may have changed since, so the ids of the step come first. */
function assignmentsIn({ match, told, names, nameOf }: Facts) {
  const isTold = told?.happened === 'substitute_assigned' && told.substituteId;
  const stored = (match.substitutions ?? []).map((known) => [known.substitutePlayerId, known.replacedPlayerId]);
  return (isTold ? [[told.substituteId, told.playerId]] : stored).flatMap(([substituteId, playerId]) =>
    substituteId ? names.map((name) => ({ name, substitute: nameOf(substituteId), replaced: nameOf(playerId) })) : [],
  );
}

const releasesIn = ({ told, names, nameOf }: Facts) =>
  told?.happened === 'substitute_released'
    ? names.map((name) => ({ name, substitute: nameOf(told.substituteId), replaced: nameOf(told.playerId) }))
    : [];

function factsOf(
  draft: Draft,
  matchId: string,
  { senderUserId: userId = '', toldByName = '' }: ChatMessage,
  told?: ToldStep,
): Facts[] {
  const stored = matchId ? draft.get(`matches/${matchId}`) : undefined;
  if (!stored) return [];
  const match = mapMatch(matchId, stored.fields);
  const places = draft.find('divisionMembers', { divisionId: match.divisionId });
  const now = withNamesOfNow(
    match,
    places.map(({ id, fields }) => mapDivisionMember(id, fields)),
  );
  const clubId = clubIdOf(draft, stored.fields);
  const nameOf = (playerId = '') => {
    const player = playersOf(now).find(({ id }) => id === playerId);
    if (player) return player.name;
    // The id comes from the sender. A slash would change the document path.
    const card = playerId && !playerId.includes('/') ? draft.get(`clubPlayers/${playerId}`) : undefined;
    return card?.fields['clubId'] === clubId ? text(card?.fields['displayName']) : '';
  };
  const names = [...new Set([toldByName, ...texts(draft.get(`rights/${userId}`)?.fields['names'])])].filter(Boolean);
  return [{ match: now, playerId: peopleOf(stored.fields).get(userId)?.playerId, told, names, nameOf }];
}

/** Returns the facts of each match that a system message can be about. */
function factsFor(draft: Draft, message: ChatMessage): Facts[] {
  const { id, channelId, divisionId, senderUserId = '', step } = message;
  const [, matchId] = channelId.split('__match__');
  if (matchId !== undefined) return factsOf(draft, matchId, message, step);
  // The id ends with that of the message about the same step in the match's channel. Older apps use another id.
  const [, idInMatch = ''] = id.split(`${channelId}__`);
  if (idInMatch) {
    const told = mapToldStep(draft.get(`messages/${idInMatch}`)?.fields['step']);
    return factsOf(draft, idInMatch.split('__match__')[1]?.split('__')[0] ?? '', message, told);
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
