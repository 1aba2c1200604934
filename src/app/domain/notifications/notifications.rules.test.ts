/*
 * Runs the notification builders on small fixtures and compares the words, kinds, ids and order
 * that come out. The match channel cases first replay told steps through `matchRequests`, so they
 * also depend on how requests are derived; the others call a builder with a fixture or a mapped
 * record. The last test covers read and deleted marks and the sorting. Many expectations are exact
 * texts, so a change of wording in pt-PT or en-GB shows up here.
 */
import { someMatchRights } from '../../core/rights/match-rights.fixture';
import { aChatChannel } from '../../core/data/chat/chat-channel.fixture';
import { aChatMessage } from '../../core/data/chat/chat-message.fixture';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import type { ToldStep } from '../../core/data/chat/told-step.record';
import { aMatch } from '../../core/data/matches/match.fixture';
import { mapFriendlyMatch, mapFriendlyMatchNotification } from '../../core/data/matches/friendly-match.record';
import type { Match } from '../../core/data/matches/match.record';
import { mapSubstituteRelease } from '../../core/data/matches/substitute-release.record';
import { aTrainingGroup } from '../../core/data/training/training-group.fixture';
import { mapTrainingJoinRequest } from '../../core/data/training/training-join-request.record';
import { mapTrainingNotification } from '../../core/data/training/training-notification.record';
import { matchRequests } from '../match-workflow/requests/match-requests.rules';
import { buildAppNotifications, type AppNotificationKind, type FoundNotification } from './app-notification';
import { buildAppNotificationForMessage, buildChatMentionNotification } from './chat-notifications.rules';
import { buildFriendlyMatchInboxNotification, isFriendlyMatchAhead } from './friendly-match-notifications.rules';
import { buildMatchStateNotifications, buildSubstituteReleaseNotification } from './match-notifications.rules';
import { buildTrainingInboxNotification } from './training-notifications.rules';

/**
 * Ana and Bruno are partners in the cases below. The user ids are these names in lower case.
 */
const players = ['Ana', 'Bruno', 'Carla', 'Duarte'];
const channel = aChatChannel({
  id: 'liga__match__m1',
  type: 'match',
  title: 'Jornada 2',
  participantNames: players,
  participantUserIds: players.map((name) => name.toLowerCase()),
});

describe('notifications from a match channel', () => {
  const tell = (senderUserId: string, happened: ToldStep['happened'], more: Partial<ToldStep> = {}) => ({
    senderUserId,
    step: { happened, ...more },
  });
  const result = tell('ana', 'result_submitted');
  const day = tell('ana', 'schedule_requested', { date: '2026-03-05', startTime: '19:00' });
  const needsSubstitute = tell('ana', 'substitute_requested', { playerName: 'Ana' });
  const agree = (happened: ToldStep['happened'], ...names: string[]) =>
    names.map((name) => tell(name.toLowerCase(), happened));

  interface State {
    readonly told: readonly Pick<ChatMessage, 'senderUserId' | 'step'>[];
    /** Missing if the match isn't loaded: only its channel is known then. */
    readonly match?: Match;
  }
  // Replays the told steps as seen by one reader and lists each notification as "kind: body". The
  // requests are derived anew for each reader, because rights and approvals depend on the viewer.
  // Rita gets the rights of a league admin, and other names those of a player, even Gil, who isn't
  // in the channel.
  const listFor = (reader: string, { told, match }: State): string[] => {
    // The index becomes the id, so `day`, told twice in one case, gives two messages and two
    // requests, with the ids 0 and 2.
    const messages = told.map((fields, index) => aChatMessage({ id: `${index}`, kind: 'system', ...fields }));
    const userId = reader.toLowerCase();
    const viewer = {
      userId,
      playerIds: [userId],
      rights: someMatchRights(reader === 'Rita' ? 'league_admin' : 'player'),
    };
    const requests = matchRequests({ messages, channel, match, viewer });
    return messages
      .map((message) => buildAppNotificationForMessage('pt-PT', { channel, requests }, message))
      .filter((notification) => notification !== undefined)
      .map(({ kind, body }) => `${kind}: ${body}`);
  };

  // Each row gives the told steps and, per reader, the complete list expected. Ana's result needs
  // the other three, so after Bruno's approval Carla reads 1/3; with all three, the task moves to
  // Rita as 3/3. With two schedule requests, Carla's first approval stays with the older one, and
  // Carla and Duarte make 2/3 on the newer. A loaded match that is `submitted` silences
  // `approve_result`, since the match notifications take over.
  it.each<[string, State, Readonly<Record<string, readonly string[]>>]>([
    [
      'a submitted result',
      { told: [result, ...agree('result_approved', 'Bruno')] },
      { Ana: [], Bruno: [], Carla: ['approve_result: Aceitações: 1/3'], Rita: [] },
    ],
    [
      'a result that the match itself asks for',
      { told: [result], match: aMatch({ status: 'submitted' }) },
      { Carla: [] },
    ],
    [
      'a result that all have accepted',
      { told: [result, ...agree('result_approved', 'Bruno', 'Carla', 'Duarte')] },
      { Carla: [], Rita: ['validate_result: Aceitações completas: 3/3'] },
    ],
    ['a rejected result', { told: [result], match: aMatch({ status: 'conflict' }) }, { Carla: [], Rita: [] }],
    [
      'two schedule requests, of which the newer one takes the approvals',
      { told: [day, ...agree('schedule_approved', 'Carla'), day, ...agree('schedule_approved', 'Carla', 'Duarte')] },
      { Bruno: ['approve_schedule: Aceitações: 2/3'], Rita: [] },
    ],
    [
      'a day on which all agree',
      { told: [day, ...agree('schedule_approved', 'Bruno', 'Carla', 'Duarte')] },
      { Bruno: [], Rita: ['validate_schedule: Aceitações completas: 3/3'] },
    ],
    ['a validated schedule change', { told: [day, tell('rita', 'schedule_set')] }, { Bruno: [], Rita: [] }],
    [
      'a substitute request',
      { told: [needsSubstitute], match: aMatch() },
      {
        Ana: [],
        Bruno: ['assign_substitute: Ana pediu substituto neste jogo.'],
        Carla: [],
        Rita: ['admin_substitute_watch: Ana pediu substituto · parceiro: Bruno.'],
      },
    ],
    [
      'a player removed by an admin',
      {
        told: [{ ...needsSubstitute, step: { ...needsSubstitute.step, playerUserId: 'ana' }, senderUserId: 'olga' }],
        match: aMatch(),
      },
      {
        Bruno: ['assign_substitute: É preciso um substituto para Ana.'],
        Rita: ['admin_substitute_watch: É preciso um substituto para Ana · parceiro: Bruno.'],
      },
    ],
    [
      'an assigned substitute',
      {
        told: [
          needsSubstitute,
          tell('bruno', 'substitute_assigned', { playerName: 'Ana', substituteName: 'Gil', substituteUserId: 'gil' }),
        ],
      },
      {
        Bruno: [],
        Rita: [],
        Gil: ['substitute_assigned_to_me: Abre o chat do jogo para acompanhar os detalhes.'],
      },
    ],
  ])('%s', (_, state, expected) => {
    const found = Object.fromEntries(Object.keys(expected).map((reader) => [reader, listFor(reader, state)]));
    expect(found).toEqual(expected);
  });
});

// The partner's user id decides who has to act: with 'local-player-bruno' the admin is asked to
// choose, with 'bruno' the admin only watches the open request.
it.each([
  ['has no account', 'local-player-bruno', 'Escolher substituto'],
  ['has an account', 'bruno', 'Pedido de substituto aberto'],
])('an admin reads who chooses the substitute when the partner %s', (_, partnerUserId, title) => {
  const step = { happened: 'substitute_requested', playerName: 'Ana' } as const;
  const message = aChatMessage({ kind: 'system', senderUserId: 'ana', step });
  const requests = matchRequests({
    messages: [message],
    channel,
    match: aMatch(),
    viewer: { userId: 'rita', playerIds: ['rita'], rights: someMatchRights('league_admin') },
    members: [{ playerId: 'bruno', userId: partnerUserId, displayName: 'Bruno' }],
  });
  expect(buildAppNotificationForMessage('pt-PT', { channel, requests }, message)?.title).toBe(title);
});

// The first two rows lie on both sides of the limit: 140 characters stay whole, 141 become 137 and
// an ellipsis. A text or a sender of only spaces counts as missing and gets the fallback words.
it.each<[string, Partial<ChatMessage>, title: string, body: string]>([
  ['140 characters, whole', { text: 'a'.repeat(140) }, 'Ana mentioned you', 'a'.repeat(140)],
  ['141, cut', { text: 'a'.repeat(141) }, 'Ana mentioned you', `${'a'.repeat(137)}…`],
  ['lines as one', { text: ' Olá\n\n @todos ', mentionAll: true }, 'Ana mentioned @todos', 'Olá @todos'],
  ['no words', { text: ' ', senderName: ' ' }, 'Someone mentioned you', 'Open the conversation to view the message.'],
])('quotes a mention with %s', (_, message, title, body) => {
  const notification = buildChatMentionNotification('en-GB', channel, aChatMessage({ id: 'm', ...message }));
  expect(notification).toMatchObject({ id: 'chat_mention:liga__match__m1:m', title, body, meta: 'Jornada 2' });
});

describe('matches of the user', () => {
  // Months count from 0, so this is 3 February at 20:30 local time: 90 minutes after a start at
  // 19:00 and, where local time is UTC, 30 minutes after the submission below.
  const now = new Date(2026, 1, 3, 20, 30);
  const on = (time: string, more: Partial<Match> = {}) =>
    aMatch({ id: time, scheduledDate: '2026-02-03', scheduledStartTime: time, ...more });
  const submitted = on('19:00', {
    status: 'submitted',
    workflowMeta: { submittedByName: ' Ana ', submittedAt: '2026-02-03T20:00:00.000Z' },
  });

  // A row without a kind expects no notification. With its end at 20:45 the match still runs at
  // 20:30, so nothing is due, while a match on that day without a start time does need a result.
  // `mustConfirm` only counts for a submitted match: it is true for `confirmed` and `final` too,
  // and nothing follows.
  it.each<[Match, mustConfirm: boolean, AppNotificationKind?]>([
    [on('19:00'), false, 'submit_match_result'],
    [on('19:00', { status: 'conflict' }), false, 'submit_match_result'],
    [on('19:00', { scheduledEndTime: '20:45' }), false],
    [on(''), false, 'submit_match_result'],
    [aMatch(), false],
    [submitted, true, 'confirm_submitted_result'],
    [submitted, false, 'waiting_admin_result'],
    [on('19:00', { status: 'confirmed' }), true],
    [on('19:00', { status: 'final' }), true],
  ])('%#: lead to one notification at most', (match, mustConfirm, kind) => {
    const found = buildMatchStateNotifications('pt-PT', 'liga', [{ match, round: 'Jornada 2', mustConfirm }], now);
    expect(found.map((notification) => notification.kind)).toEqual(kind ? [kind] : []);
  });

  it('lead to another notification when the result is corrected', () => {
    // The id ends with the submission time, here 20:15 instead of 20:00. With equal ids, a read or
    // deleted mark on the first notification would also cover the corrected result.
    const corrected = { ...submitted, workflowMeta: { submittedAt: '2026-02-03T20:15:00.000Z' } };
    const found = [submitted, corrected].flatMap((match) =>
      buildMatchStateNotifications('pt-PT', 'liga', [{ match, round: 'Jornada 2', mustConfirm: true }], now),
    );
    expect(new Set(found.map(({ id }) => id)).size).toBe(2);
  });

  it('are listed by date, with the author and the time of a submitted result', () => {
    // The later match comes first here, so the expected order must come from the sort. It has to
    // compare times, because as text '19:00' sorts before '9:15'.
    const own = [{ match: submitted }, { match: on('9:15') }].map((match) => ({
      ...match,
      round: 'Round 2',
      mustConfirm: true,
    }));
    const found = buildMatchStateNotifications('en-GB', 'liga', own, now);
    expect(found.map(({ body, createdAt }) => [body, createdAt])).toEqual([
      ['The Round 2 match needs a result or review.', new Date(2026, 1, 3, 9, 15).toISOString()],
      ['Ana submitted the result for the Round 2 match. Confirm the result.', '2026-02-03T20:00:00.000Z'],
    ]);
  });
});

// Without a date there is no slot to name, and the body repeats the title with a full stop.
it.each([
  ['2026-03-05', 'quinta, 05/03 · 19:00'],
  [undefined, 'Já não jogas por Ana Reis.'],
])('tells a former substitute which match it is, planned for %s', (scheduledDate, body) => {
  const release = mapSubstituteRelease('n1', {
    ...{ kind: 'substitute_released', divisionId: 'd', matchId: 'm', players: 'Ana Reis / Rui Lobo vs Eva Sá / Gil' },
    ...{
      replacedPlayerName: 'Ana Reis',
      scheduledDate,
      scheduledStartTime: '19:00',
      createdAt: '2026-03-01T10:00:00Z',
    },
  });
  // `meta` shortens the full names to first names, while the title keeps "Ana Reis".
  expect(buildSubstituteReleaseNotification('pt-PT', release!)).toMatchObject({
    ...{ title: 'Já não jogas por Ana Reis', body, meta: 'Ana / Rui vs Eva / Gil', targetType: 'match', matchId: 'm' },
  });
});

describe('friendly matches and events', () => {
  // Has no `localStart`, so its start is shown in Lisbon time: 18:00 UTC in July is 19:00 there.
  const match = mapFriendlyMatch('f1', {
    leagueId: 'liga',
    creatorUserId: 'ana',
    startsAt: '2026-07-03T18:00:00.000Z',
    capacity: 4,
    level: 'm3',
    status: 'open',
  });

  // "…" in a body stands for the title. "3 / 4" is read as "3/4", but in 'a1/4b' the digits touch
  // letters, so no places are named. The sender defaults to Ana; in the row with 'bruno', sender
  // and reader are the same, which turns "left" into a lost place.
  it.each([
    ['open_match_created', 'friendly', '', 'Ana created a friendly match', '03/07, 19:00 · 4 players · M3', '🎾'],
    ['open_match_created', 'event', '', 'Ana created an event', '03/07, 19:00 · 4 players · M3', '🎟️'],
    ['open_match_joined', 'friendly', 'Sáb · 3 / 4', 'Ana joined the friendly match', '… · 3/4.', '🙋'],
    ['open_match_left', 'event', 'a1/4b', 'Ana left the event', '….', '↩️'],
    [
      'open_match_left',
      'friendly',
      '3/4',
      'You no longer have a place in the friendly match',
      '03/07, 19:00 · 4 players · M3',
      '↩️',
      'bruno',
    ],
    ['open_match_cancelled', 'friendly', '3/4', 'Friendly match cancelled', '03/07, 19:00 · 4 players · M3', '⚠️'],
  ])('%s of a(n) %s', (kind, matchType, preview, title, body, icon, senderUserId = 'ana') => {
    const notification = mapFriendlyMatchNotification('n1', {
      ...{ kind, matchType, preview, userId: 'bruno', leagueId: 'liga', channelId: 'c', messageId: 'm', matchId: 'f1' },
      ...{ senderUserId, senderName: 'Ana', createdAt: '2026-07-01T10:00:00.000Z' },
    });
    expect(buildFriendlyMatchInboxNotification('en-GB', notification!, match!)).toMatchObject({
      id: 'friendly:n1',
      title,
      body: body.replace('…', title),
      icon,
    });
  });
});

it('tells when a cancelled match was to start, if it was deleted with its league', () => {
  const notification = mapFriendlyMatchNotification('n1', {
    ...{ kind: 'open_match_cancelled', userId: 'bruno', channelId: 'c', messageId: 'm', matchId: 'f1' },
    ...{ createdAt: '2026-07-01T10:00:00.000Z', forgetAt: '2026-07-03T12:00:00.000Z' },
  })!;
  // `forgetAt` is formatted in the time zone of the machine, so the hour is left open. 12:00 UTC
  // is still 3 July from UTC−12 to UTC+11, and the minutes 00 need an offset in whole hours.
  expect(buildFriendlyMatchInboxNotification('en-GB', notification, null).body).toMatch(/^03\/07, \d\d:00$/);
});

// The times lie one minute before and after the start. A cancelled match hides the notification
// that someone joined, but not the one about the cancellation, which stays until the start.
it.each([
  ['open_match_created', '2026-07-03T17:59:00Z', 'open', true],
  ['open_match_created', '2026-07-03T18:01:00Z', 'open', false],
  ['open_match_created', '2026-07-03T18:01:00Z', undefined, false],
  ['open_match_joined', '2026-07-03T17:59:00Z', 'cancelled', false],
  ['open_match_cancelled', '2026-07-03T17:59:00Z', 'cancelled', true],
  ['open_match_cancelled', '2026-07-03T18:01:00Z', undefined, false],
])('shows %s at %s, with a match that is %s: %s', (kind, now, status, isShown) => {
  // Also used as `forgetAt`, so the limit is 18:00 UTC whether or not there is a match to read it
  // from.
  const startsAt = '2026-07-03T18:00:00.000Z';
  const notification = mapFriendlyMatchNotification('n1', {
    ...{ kind, userId: 'bruno', channelId: 'c', messageId: 'm', matchId: 'f1', createdAt: '2026-07-01T10:00:00.000Z' },
    forgetAt: startsAt,
  })!;
  const match = { leagueId: 'liga', creatorUserId: 'ana', startsAt, capacity: 4, level: 'm3', status };
  expect(isFriendlyMatchAhead(notification, mapFriendlyMatch('f1', match) ?? null, new Date(now))).toBe(isShown);
});

// The second text is for a class and a request that aren't loaded: names drop out, and "the
// lesson" and "A player" fill in.
it.each([
  ['received', 'Duarte asked to join the Monday · 18:00 lesson.', 'A player asked to join the lesson.'],
  ['accepted', 'You were accepted into the Monday · 18:00 lesson with Rui.', 'You were accepted into the lesson.'],
  [
    'rejected',
    'Your request to join the Monday · 18:00 lesson was not accepted.',
    'Your request to join the lesson was not accepted.',
  ],
])('describes a lesson request that was %s, with or without the loaded class', (kind, known, unknown) => {
  const notification = mapTrainingNotification('n1', {
    kind: `training_join_request_${kind}`,
    ...{ userId: 'ana', clubId: 'clube', groupId: 'g1', requestId: 'r1' },
  })!;
  // The stored name is Portuguese, yet "Monday" is expected in English, and the spaces around the
  // coach's name must go.
  const group = aTrainingGroup({ name: 'Segunda-feira · 18:00', coachName: ' Rui ' });
  const request = mapTrainingJoinRequest('r1', {
    ...{ clubId: 'clube', groupId: 'g1', userId: 'duarte', displayName: 'Duarte' },
  });
  expect(buildTrainingInboxNotification('en-GB', notification, group, request).body).toBe(known);
  expect(buildTrainingInboxNotification('en-GB', notification, undefined, undefined).body).toBe(unknown);
});

it('tells a removed player whether the class continues', () => {
  // `hadPlace` makes the difference to a refused request: the same kind then tells of a lost
  // place.
  const lost = mapTrainingNotification('n1', {
    ...{ kind: 'training_join_request_rejected', hadPlace: true, userId: 'ana', clubId: 'clube', groupId: 'g1' },
  })!;
  const titleWith = (status: 'open' | 'archived') =>
    buildTrainingInboxNotification('en-GB', lost, aTrainingGroup({ status }), undefined).title;
  expect([titleWith('open'), titleWith('archived')]).toEqual(['You are no longer in the class', 'Class ended']);
  // With a `playerName`, the title ends with that name. If the class isn't loaded, the words are
  // those for a class that goes on.
  const ofChild = buildTrainingInboxNotification('en-GB', { ...lost, playerName: 'Inês' }, undefined, undefined);
  expect(ofChild.title).toBe('You are no longer in the class · Inês');
});

it('lists unread notifications first, then by priority and date, without deleted ones', () => {
  // Sets just the fields that filtering and sorting read, hence the cast.
  const item = (id: string, priority: number, createdAt: string, read?: boolean) =>
    ({ id, priority, createdAt, read }) as FoundNotification;
  const found = [
    item('no date', 4, ''),
    item('seen in the chat', 4, '2026-02-03', true),
    item('calm', 20, '2026-02-05'),
    item('older', 4, '2026-02-01'),
    item('marked', 4, '2026-02-04'),
    item('deleted', 4, '2026-02-04'),
    item('newer', 4, '2026-02-03'),
  ];
  const listed = buildAppNotifications(found, new Set(['marked']), new Set(['deleted']));
  // Only "calm" has another priority than 4: it is the newest unread one, yet its 20 puts it
  // behind. Among the others the newest comes first and an empty date last. "marked" is read
  // through the set, "seen in the chat" through its own flag, and both go to the end, again by
  // date.
  expect(listed.map(({ id }) => id)).toEqual([
    ...['newer', 'older', 'no date', 'calm'],
    ...['marked', 'seen in the chat'],
  ]);
});
