/*
 * Checks what `matchRequests` derives for one viewer from the messages of a channel, the channel
 * itself and the match. Each test builds a scene from shared defaults, changes one part and
 * compares what different viewers see or may do. Results, reschedule requests and substitute
 * requests are covered in turn. Messages and the match can each be ahead of the other, or one can
 * be absent, and the expected state must hold in those cases too.
 */
import { aChatChannel } from '../../../core/data/chat/chat-channel.fixture';
import { someMatchRights } from '../../../core/rights/match-rights.fixture';
import type { ToldStep } from '../../../core/data/chat/told-step.record';
import { aMatch } from '../../../core/data/matches/match.fixture';
import type { Match, MatchSubstitution } from '../../../core/data/matches/match.record';
import { matchRequests } from './match-requests.rules';
import { nameInMatch, type MatchScene, type MatchViewer, type StepMessage } from './match-scene.rules';

/**
 * The first four have the seats of the match, in pairs: Ana with Bruno, Carla with Duarte. Gil has
 * no seat unless a substitution gives him one, and Rita is an admin who does not play.
 */
type UserId = 'ana' | 'bruno' | 'carla' | 'duarte' | 'gil' | 'rita';

/**
 * A step belongs to a request when its `about` equals the moment of that request exactly, so tests
 * use these two constants on both sides.
 */
const first = '2025-05-02T20:00:00.000Z';
const second = '2025-05-02T21:00:00.000Z';
const submitted: Match = aMatch({
  teamA: { player1Name: 'Ana Reis', player2Name: 'Bruno Sá' },
  teamB: { player1Name: 'Carla Pinto', player2Name: 'Duarte Luz' },
  status: 'submitted',
  workflowMeta: { submittedAt: first, submittedByUserId: 'ana', submittedByName: 'Ana Reis' },
});
/**
 * Ids and names are parallel lists: the third id, `carla`, goes with the third name, `Carla
 * Pinto`. Keep their order the same when you change one.
 */
const channel = aChatChannel({
  type: 'match',
  participantUserIds: ['ana', 'bruno', 'carla', 'duarte'],
  participantNames: ['Ana Reis', 'Bruno Sá', 'Carla Pinto', 'Duarte Luz'],
});
/**
 * Gives Duarte's seat to Gil. Tests spread this object and override single fields to get other
 * seats, states or substitutes.
 */
const replacedDuarte: MatchSubstitution = {
  id: 's',
  status: 'assigned',
  replacedPlayerId: 'duarte',
  substitutePlayerId: 'gil',
  replacedPlayerName: 'Duarte Luz',
  replacedPlayerUserId: 'duarte',
  substitutePlayerName: 'Gil Nunes',
  substitutePlayerUserId: 'gil',
  requestedAt: first,
  scoringMode: 'replaced_player_zero_points',
};

/**
 * The account id is also the only player id here. Tests in which a player has a separate card id
 * override `playerIds`.
 */
const viewerOf = (userId: UserId): MatchViewer => ({
  userId,
  playerIds: [userId],
  rights: someMatchRights(userId === 'rita' ? 'league_admin' : 'player'),
});
/**
 * Shared by the whole file so that no two messages have the same id. The numbers depend on the
 * order of creation, so compare with `submission.id`, not with a literal such as `m1`.
 */
let count = 0;
const stepBy = (senderUserId: UserId | undefined, happened: ToldStep['happened'], more: Partial<ToldStep> = {}) => ({
  id: `m${++count}`,
  senderUserId,
  step: { happened, ...more },
});
/**
 * The scene is spread last, so a key that is present but undefined removes its default. `{ match:
 * undefined }` means a scene without a match, not one with the submitted match.
 */
const requestsOf = (messages: readonly StepMessage[], scene: Partial<MatchScene> = {}) =>
  matchRequests({ messages, channel, match: submitted, ...scene });
/**
 * `viewer` comes before the scene, so a scene can replace it, for example to give a player admin
 * rights.
 */
const resultFor = (id: UserId, messages: readonly StepMessage[], scene: Partial<MatchScene> = {}) =>
  requestsOf(messages, { viewer: viewerOf(id), ...scene }).result;

// `Rita Melo` is the fallback name passed in for every row, which is why it is also the expected
// name for Bruno. His member entry has no player id that links him to a seat, and its display name
// is not used.
it.each([
  ['a parent', 'marta', 'Duarte Luz'],
  ['a substitute', 'gil', 'Gil Nunes'],
  ['an admin who does not play', 'rita', 'Rita Melo'],
  ['a player without a card', 'bruno', 'Rita Melo'],
])('uses the right name for %s', (_, userId, expected) => {
  // The substitute's player id is `card`, not `gil`, so Gil can only be found by the account id in
  // the substitution.
  const match = {
    ...submitted,
    teamB: { ...submitted.teamB, player2Id: 'duarte' },
    substitutions: [{ ...replacedDuarte, substitutePlayerId: 'card' }],
  };
  const members = [
    { clubPlayerId: 'duarte', userId: 'marta', displayName: 'Duarte Luz' },
    { userId: 'bruno', displayName: 'Bruno de Sá' },
  ];
  expect(nameInMatch({ match, members, messages: [] }, userId, 'Rita Melo')).toBe(expected);
});

describe('a submitted result', () => {
  // `about` equals the `submittedAt` of the match, which ties this message to the result that is
  // stored there.
  const submission = stepBy('ana', 'result_submitted', { about: first, playerUserId: 'ana', playerName: 'Ana Reis' });
  const agreed = (id: UserId, about = first) => stepBy(id, 'result_approved', { about });

  it('asks each of the other three players once', () => {
    // Bruno's repeated approval counts once, and Ana's does not count because she submitted the
    // result. Four messages therefore leave one approver.
    const messages = [submission, agreed('bruno'), agreed('bruno'), agreed('ana')];
    // Four players without the submitter make 3 required approvals. The number does not go down as
    // approvals arrive.
    expect(resultFor('carla', messages)).toMatchObject({
      messageId: submission.id,
      submitter: 'Ana Reis',
      approvers: ['bruno'],
      required: 3,
      canApprove: true,
    });
    expect(resultFor('ana', messages)).toMatchObject({ isOwn: true, canApprove: false });
    expect(resultFor('bruno', messages)).toMatchObject({ hasApproved: true, canApprove: false });
    expect(resultFor('rita', messages)).toMatchObject({ canApprove: false });
    // No substitution is part of this scene, so Gil is an outsider here.
    expect(resultFor('gil', messages)).toMatchObject({ canApprove: false });
    // Admins who play validate the result instead.
    const asAdmin = (...closed: Parameters<typeof someMatchRights>[1] & object) => ({
      viewer: { ...viewerOf('carla'), rights: someMatchRights('league_admin', closed) },
    });
    // Only one of the two sections is closed, so Carla can still validate the result in the other
    // one and is not asked as a player.
    expect(resultFor('carla', messages, asAdmin('matches'))).toMatchObject({ canApprove: false });
    // Admins without access to both sections that validate results accept it like other players.
    expect(resultFor('carla', messages, asAdmin('matches', 'overview'))).toMatchObject({ canApprove: true });
  });

  it('also counts approvals that are only stored in the match', () => {
    const match = { ...submitted, workflowMeta: { ...submitted.workflowMeta, approvedByUserIds: ['bruno'] } };
    // The second scene also has no channel, so the approver and the 3 required approvals must come
    // from the match alone.
    for (const scene of [{ match }, { match, channel: undefined }]) {
      expect(resultFor('carla', [], scene)).toMatchObject({ approvers: ['bruno'], required: 3, canApprove: true });
      expect(resultFor('bruno', [], scene)).toMatchObject({ hasApproved: true, canApprove: false });
    }
  });

  // In the second row the match still says `submitted`, but the rejection names the same moment
  // and is enough. In the third there is no match to ask, so even a `result_final` without `about`
  // ends the request.
  it.each<[string, Partial<MatchScene>, StepMessage[]]>([
    ['the match', { match: { ...submitted, status: 'conflict' } }, []],
    ['the channel, before the match is updated', {}, [stepBy('rita', 'result_rejected', { about: first })]],
    ['the channel, without the match', { match: undefined }, [stepBy('rita', 'result_final')]],
  ])('asks for no approval after a decision, known from %s', (_, scene, later) => {
    expect(resultFor('carla', [submission, ...later], scene)).toBeUndefined();
  });

  // Here the match is known and still `submitted`. Neither decision has an `about`, so the request
  // stays open and keeps Bruno's approval.
  it('ignores decisions that do not say which result they are about', () => {
    const messages = [submission, agreed('bruno'), stepBy('carla', 'result_rejected'), stepBy('carla', 'result_final')];
    expect(resultFor('duarte', messages)).toMatchObject({
      messageId: submission.id,
      approvers: ['bruno'],
      canApprove: true,
    });
  });

  it('resets the approvals when a result is submitted again', () => {
    // The match already holds the second submission while the messages still end with the first.
    // Carla's approval is about `first`, so she is asked again even before the new submission
    // message arrives.
    const again = { ...submitted, workflowMeta: { submittedAt: second, submittedByUserId: 'bruno' } };
    const before = [submission, agreed('carla'), stepBy('rita', 'result_rejected', { about: first })];
    expect(resultFor('carla', before, { match: again })).toMatchObject({ approvers: [], canApprove: true });
    // Only Duarte's approval is about `second`, so he is the one approver and Carla's earlier
    // approval stays without effect.
    const messages = [...before, stepBy('bruno', 'result_submitted', { about: second }), agreed('duarte', second)];
    expect(resultFor('carla', messages, { match: again })).toMatchObject({ approvers: ['duarte'], canApprove: true });
  });

  // The second row knows five people, but Gil takes Duarte's place: four players without Ana make
  // 3. In the last row the submitter does not play, so nobody is subtracted and all 4 must
  // approve.
  it.each<[string, Partial<MatchScene>, number]>([
    ['no listed players', { channel: aChatChannel({ type: 'match' }) }, 3],
    [
      'a replaced player and the substitute',
      {
        channel: { ...channel, allowedUserIds: ['gil'], allowedPlayerNames: ['Gil Nunes'] },
        match: { ...submitted, substitutions: [replacedDuarte] },
      },
      3,
    ],
    [
      'an admin as the submitter',
      { match: { ...submitted, workflowMeta: { submittedAt: first, submittedByUserId: 'rita' } } },
      4,
    ],
  ])('needs the right number of approvals with %s', (_, scene, required) => {
    expect(requestsOf([submission], scene).result?.required).toBe(required);
  });

  it('counts the same for a substitute, who may only have the channel', () => {
    const ofDuarte = { playerUserId: 'duarte', playerName: 'Duarte Luz' };
    // Without the match, this message is the only source that says whom Gil replaces. The channel
    // lists both of them, so without it there would be five candidates instead of four.
    const assigned = stepBy('carla', 'substitute_assigned', {
      ...ofDuarte,
      substituteUserId: 'gil',
      substituteName: 'Gil Nunes',
    });
    const scene = {
      channel: { ...channel, allowedUserIds: ['gil'], allowedPlayerNames: ['Gil Nunes'] },
      match: undefined,
    };
    expect(resultFor('gil', [assigned, submission, agreed('bruno')], scene)).toMatchObject({
      required: 3,
      canApprove: true,
    });
    expect(resultFor('duarte', [assigned, submission], scene)).toMatchObject({ canApprove: false });
  });

  // There are no messages and no channel, so the substitution in the match must decide alone who
  // has the seat.
  it('asks the substitute, not the replaced player', () => {
    const scene = { match: { ...submitted, substitutions: [replacedDuarte] }, channel: undefined };
    expect(resultFor('gil', [], scene)?.canApprove).toBe(true);
    expect(resultFor('duarte', [], scene)?.canApprove).toBe(false);
  });

  it('distinguishes four players with the same name', () => {
    const silva = 'João Silva';
    // Only the card ids differ between the seats: `seats('ana', 'bruno')` gives `card-ana` and
    // `card-bruno`. Matching by name would find all four players at once.
    const seats = (a: string, b: string) => ({
      ...{ player1Name: silva, player1Id: `card-${a}`, player2Name: silva, player2Id: `card-${b}` },
    });
    const match = { ...submitted, teamA: seats('ana', 'bruno'), teamB: seats('carla', 'duarte') };
    const isAsked = (userId: string, cardId: string) =>
      matchRequests({ match, messages: [], viewer: { ...viewerOf('ana'), userId, playerIds: [userId, cardId] } }).result
        ?.canApprove;
    // Ana is not asked because her account submitted the result. Bruno is asked because
    // `card-bruno` has a seat, and Gil is not because `card-gil` has none.
    expect([isAsked('ana', 'card-ana'), isAsked('bruno', 'card-bruno'), isAsked('gil', 'card-gil')]).toEqual([
      ...[false, true, false],
    ]);
  });
});

describe('a reschedule request', () => {
  // `requestedAt` selects the message that is open: with `second`, a request about `first` has
  // been replaced.
  const asked = (requestedAt: string): Match => ({
    ...submitted,
    status: 'scheduled',
    rescheduleMeta: { status: 'requested', requestedAt },
  });
  const request = stepBy('ana', 'schedule_requested', { about: first, date: '2025-05-09', startTime: '19:00' });
  const newer = stepBy('bruno', 'schedule_requested', { about: second, date: '2025-05-10', startTime: '20:00' });
  const agreed = (id: UserId, about: string) => stepBy(id, 'schedule_approved', { about });
  // Leaving out `match` gives a scene without a match, because the undefined value overrides the
  // submitted default.
  const scheduleFor = (id: UserId, messages: StepMessage[], match?: Match) =>
    requestsOf(messages, { match, viewer: viewerOf(id) }).schedule;

  it('is closed by a newer one, which counts only its own approvals', () => {
    // Duarte's approval is about the first request but comes after the second, so it counts for
    // neither. Carla's two approvals give each request 1, and Duarte can still approve the new
    // date.
    const messages = [request, agreed('carla', first), newer, agreed('duarte', first), agreed('carla', second)];
    expect(scheduleFor('duarte', messages, asked(second))).toMatchObject([
      { isOpen: false, isOver: true, approvals: 1, required: 3, canApprove: false },
      {
        isOpen: true,
        isOver: false,
        approvals: 1,
        canApprove: true,
        proposal: { date: '2025-05-10', startTime: '20:00' },
      },
    ]);
  });

  // Carla's approval is followed by the closing message, which she also sends. The total stays 1,
  // so that message is no further approval.
  it('does not count the message that all players accepted', () => {
    const messages = [request, agreed('carla', first), stepBy('carla', 'schedule_approved_by_all', { about: first })];
    expect(scheduleFor('bruno', messages, asked(first))).toMatchObject([{ approvals: 1 }]);
  });

  it('counts only players who still play', () => {
    const messages = [request, agreed('carla', first), agreed('duarte', first), agreed('gil', first)];
    const approvals = (...substitutions: MatchSubstitution[]) =>
      scheduleFor('bruno', messages, { ...asked(first), substitutions })[0]?.approvals;
    // Without a substitution, Carla and Duarte count and Gil does not. When Gil replaces Duarte,
    // Carla and Gil count, which is 2 again. When Eva does, neither Duarte nor Gil plays and only
    // Carla is left.
    expect(approvals()).toBe(2);
    expect(approvals(replacedDuarte)).toBe(2);
    expect(approvals({ ...replacedDuarte, substitutePlayerId: 'eva', substitutePlayerUserId: 'eva' })).toBe(1);
  });

  it('does not ask a player again before the division’s players are loaded', () => {
    // The seat is known by a card id, while the approval comes from the account `carla`. No
    // members are given to connect the two, so the viewer's own `playerIds` have to.
    const match = { ...asked(first), teamB: { ...submitted.teamB, player1Id: 'card-carla' } };
    const viewer = { ...viewerOf('carla'), playerIds: ['carla', 'card-carla'] };
    const { schedule } = requestsOf([request, agreed('carla', first)], { match, viewer });
    expect(schedule).toMatchObject([{ hasApproved: true, canApprove: false }]);
  });

  // The first row has no match, so the rejection message decides alone. In the second the match
  // still says `requested`, yet a message with a new date ends the request.
  it.each<[string, StepMessage[], Match | undefined]>([
    ['when it is rejected', [stepBy('rita', 'schedule_rejected', { about: first })], undefined],
    ['when a new date is set', [stepBy('rita', 'schedule_set', { date: '2025-05-11' })], asked(first)],
    [
      'when only the match stores the decision',
      [],
      { ...asked(first), rescheduleMeta: { status: 'rejected', requestedAt: first } },
    ],
  ])('ends %s', (_, later, match) => {
    const ended = { isOpen: false, isOver: true, canApprove: false };
    expect(scheduleFor('bruno', [request, ...later], match)).toMatchObject([ended]);
  });

  // The match does not store the request yet, so it is not open for answers. It must not look
  // ended either, so both flags are false until the match catches up.
  it('has not ended when its message arrives before the updated match', () => {
    const match: Match = { ...submitted, status: 'scheduled' };
    expect(scheduleFor('bruno', [request], match)).toMatchObject([{ isOpen: false, isOver: false }]);
  });

  it('has not ended without an answer if all players accepted it before an admin set the date', () => {
    // These are all 3 required approvals, so the request was answered before the admin's message.
    // It is closed, but `isOver` stays false because that flag is for requests that ended without
    // such an answer.
    const all = (['bruno', 'carla', 'duarte'] as const).map((id) => agreed(id, first));
    const messages = [request, ...all, stepBy('rita', 'schedule_set', { date: '2025-05-09' })];
    expect(scheduleFor('bruno', messages, asked(first))).toMatchObject([{ isOpen: false, isOver: false }]);
  });

  it('ignores decisions that do not say which request they are about', () => {
    // These steps have neither an `about` nor a date, unlike the `schedule_set` above that ends a
    // request.
    const vague = [stepBy('carla', 'schedule_set'), stepBy('carla', 'schedule_rejected')];
    expect(scheduleFor('bruno', [request, ...vague], asked(first))).toMatchObject([{ isOpen: true, canApprove: true }]);
  });
});

describe('a substitute request', () => {
  // There is no `about` here, so the request is recognised by the absent player it names.
  const request = stepBy('ana', 'substitute_requested', { playerUserId: 'ana', playerName: 'Ana Reis' });
  const scheduled: Match = { ...submitted, status: 'scheduled' };
  const substitutesFor = (id: UserId, messages: StepMessage[], scene: Partial<MatchScene> = {}) =>
    requestsOf(messages, { viewer: viewerOf(id), match: scheduled, ...scene }).substitutes;

  it('can only be answered by the partner, once', () => {
    const other = stepBy('duarte', 'substitute_requested', { playerUserId: 'duarte', playerName: 'Duarte Luz' });
    // The assignment names Ana's player id, so it answers her request and leaves Duarte's open.
    // Carla, his partner, can still answer that one.
    const assigned = stepBy('bruno', 'substitute_assigned', { playerId: 'ana', substituteName: 'Gil Nunes' });
    const open = { requester: 'Ana Reis', partner: 'Bruno Sá', canAssign: true };
    expect(substitutesFor('bruno', [request])).toMatchObject([open]);
    expect(substitutesFor('ana', [request])).toMatchObject([{ isOwn: true, canAssign: false }]);
    expect(substitutesFor('carla', [request])).toMatchObject([{ isPartner: false, canAssign: false }]);
    expect(substitutesFor('carla', [request, other, assigned])).toMatchObject([
      { isAssigned: true, substitute: 'Gil Nunes', canAssign: false },
      { isAssigned: false, canAssign: true },
    ]);
  });

  // Being over follows from the status of the match and is not permanent: the same stored request
  // is closed under a result and can be answered again once the match is in conflict.
  it.each(['submitted', 'final'] as const)('is over when the match is %s, and opens again in a conflict', (status) => {
    const substitutions: MatchSubstitution[] = [{ ...replacedDuarte, replacedPlayerId: 'ana', status: 'requested' }];
    const forPartner = (match: Partial<Match>) =>
      substitutesFor('bruno', [request], { match: { ...scheduled, substitutions, ...match } });
    expect(forPartner({ status })).toMatchObject([{ isOver: true, canAssign: false }]);
    expect(forPartner({ status: 'conflict' })).toMatchObject([{ isOver: false, canAssign: true }]);
  });

  it('can always be answered by an admin, who is only asked if the partner has no account', () => {
    // A user id that starts with `local-player-` stands for a player without an account, who
    // cannot answer a request.
    const members = [{ playerId: 'bruno', userId: 'local-player-bruno', displayName: 'Bruno Sá' }];
    // Returns the right to answer and being asked as a pair, because they differ: `[true, false]`
    // is an admin who may step in while the partner is expected to answer.
    const answers = (id: UserId, scene: Partial<MatchScene>) => {
      const [found] = substitutesFor(id, [request], scene);
      return [found?.canAssign, found?.isAsked];
    };
    expect(answers('rita', {})).toEqual([true, false]);
    expect(answers('rita', { members })).toEqual([true, true]);
    expect(answers('bruno', {})).toEqual([true, true]);
    expect(answers('carla', { members })).toEqual([false, false]);
    // Without the match, there is nothing to choose for.
    expect(answers('rita', { match: undefined })).toEqual([false, false]);
    // A league's only admin can be the player who has left.
    const left = {
      ...replacedDuarte,
      replacedPlayerId: 'ana',
      status: 'requested',
      origin: 'season_withdrawal',
    } as const;
    // The viewer has Rita's admin rights but is Ana, the player who left. She may choose her own
    // substitute, although Bruno is the one who is asked.
    const viewer = { ...viewerOf('rita'), userId: 'ana', playerIds: ['ana'] };
    expect(answers('rita', { viewer, match: { ...scheduled, substitutions: [left] } })).toEqual([true, false]);
  });

  // Each row changes who has Bruno's seat, since Bruno is the partner of Ana, whose request is
  // open. The exact comparison below also proves that nobody else is asked at the same time.
  it.each<[string, Partial<MatchSubstitution>, asked: UserId]>([
    ['the substitute of the partner', { substitutePlayerId: 'gil', substitutePlayerUserId: 'gil' }, 'gil'],
    [
      'an admin if this substitute has no account',
      { substitutePlayerId: 'pedro', substitutePlayerUserId: 'local-player-pedro' },
      'rita',
    ],
    ['an admin if the partner left the season', { status: 'requested', origin: 'season_withdrawal' }, 'rita'],
  ])('asks only %s', (_, replacement, asked) => {
    const open: MatchSubstitution = { ...replacedDuarte, status: 'requested', replacedPlayerId: 'ana' };
    const match = {
      ...scheduled,
      substitutions: [{ ...replacedDuarte, replacedPlayerId: 'bruno', ...replacement }, open],
    };
    const found = (['bruno', 'carla', 'gil', 'rita'] as const).filter(
      (id) => substitutesFor(id, [request], { match })[0]?.isAsked,
    );
    expect(found).toEqual([asked]);
  });

  // Gil has Duarte's seat, so Carla is now his partner. The earlier assignment replaced Duarte and
  // does not answer Gil's own request, so `isAssigned` is false.
  it('can be answered by the same partner if a substitute asks for it', () => {
    const next = stepBy('gil', 'substitute_requested', { playerUserId: 'gil', playerName: 'Gil Nunes' });
    const scene = { match: { ...scheduled, substitutions: [replacedDuarte] } };
    expect(substitutesFor('carla', [next], scene)).toMatchObject([{ partner: 'Carla Pinto', canAssign: true }]);
    expect(substitutesFor('duarte', [next], scene)).toMatchObject([{ isAssigned: false, canAssign: false }]);
  });

  it('belongs to the absent player, even if an admin posted it', () => {
    // Only the sender changes. `playerUserId` still names Ana, and that decides whose request it
    // is and who the partner is.
    const posted = { ...request, senderUserId: 'rita' };
    const expected = { requester: 'Ana Reis', requesterId: 'ana', partner: 'Bruno Sá', canAssign: true };
    expect(substitutesFor('bruno', [posted])).toMatchObject([expected]);
    expect(substitutesFor('ana', [posted])).toMatchObject([{ isOwn: true }]);
  });
});

describe('requests', () => {
  const match: Match = { ...submitted, status: 'scheduled', workflowMeta: undefined };
  const asked: MatchSubstitution = {
    id: 's',
    status: 'requested',
    replacedPlayerId: 'ana',
    replacedPlayerName: 'Ana Reis',
    replacedPlayerUserId: 'ana',
    requestedAt: first,
    scoringMode: 'replaced_player_zero_points',
  };
  // Differs from `asked` in having a substitute, which moves the right to undo from the requester
  // to the partner.
  const chosen = { ...asked, status: 'assigned', substitutePlayerName: 'Gil Nunes', assignedAt: second } as const;
  const left = { ...asked, origin: 'season_withdrawal' } as const;
  // Ana made this request. In the table only she can withdraw it, not even the admin, who can undo
  // substitute requests.
  const day = { status: 'requested', requestedAt: first, requestedByUserId: 'ana' } as const;
  const request = stepBy('ana', 'substitute_requested', { about: first, playerUserId: 'ana', playerName: 'Ana Reis' });
  const choice = stepBy('bruno', 'substitute_assigned', { playerName: 'Ana Reis', substituteName: 'Gil Nunes' });
  const proposal = stepBy('ana', 'schedule_requested', { about: first, date: '2025-05-09', startTime: '19:00' });

  // Reporting an absence also creates a substitute request.
  it.each<[string, Partial<Match>, readonly StepMessage[], takenBackBy: string]>([
    ['a substitute request without a substitute', { substitutions: [asked] }, [request], 'ana,rita'],
    ['a substitute request with a substitute', { substitutions: [chosen] }, [request, choice], 'bruno,rita'],
    [
      'a substitute request after a submitted result',
      { substitutions: [chosen], status: 'submitted' },
      [request, choice],
      '',
    ],
    [
      'a substitute request after a rejected result',
      { substitutions: [chosen], status: 'conflict' },
      [request, choice],
      'bruno,rita',
    ],
    ['a substitute request of a final match', { substitutions: [asked], status: 'final' }, [request], ''],
    ['a withdrawn substitute request', { substitutions: [{ ...asked, status: 'cancelled' }] }, [request], ''],
    ['a substitute request for a player who left the season', { substitutions: [left] }, [request], ''],
    ['a reschedule request', { rescheduleMeta: day }, [proposal], 'ana'],
    [
      'a reschedule request after an admin has set the date',
      { rescheduleMeta: { ...day, status: 'scheduled' } },
      [proposal],
      '',
    ],
    ['a rejected reschedule request', { rescheduleMeta: { ...day, status: 'rejected' } }, [proposal], ''],
  ])('limit who can withdraw %s', (_, more, messages, takenBackBy) => {
    // Collects everyone who can undo something: the requester withdraws a request, while a chosen
    // substitute is released. Only substitute requests have `canRelease`, so its presence is
    // checked first. Carla and Gil are included to show that opponents and the substitute get
    // neither right.
    const mayTakeBack = (['ana', 'bruno', 'carla', 'gil', 'rita'] as const).filter((id) => {
      const { schedule, substitutes } = requestsOf(messages, { match: { ...match, ...more }, viewer: viewerOf(id) });
      return [...schedule, ...substitutes].some(
        (one) => one.canWithdraw || ('canRelease' in one && one.canRelease === true),
      );
    });
    // The names keep the order of the list above, so a row must say `ana,rita`, not `rita,ana`. An
    // empty text means that nobody can undo it.
    expect(mayTakeBack.join()).toBe(takenBackBy);
  });

  it('all end when their season is closed', () => {
    // Both requests are still stored as `requested` and the match is still scheduled, so only
    // `isSeasonOver` can end them. It must do so for the admin as well.
    const scene = { match: { ...match, substitutions: [asked], rescheduleMeta: day }, isSeasonOver: true };
    for (const id of ['ana', 'bruno', 'rita'] as const) {
      const { schedule, substitutes } = requestsOf([request, proposal], { ...scene, viewer: viewerOf(id) });
      const ended = { isOver: true, canWithdraw: false };
      expect(schedule).toMatchObject([{ ...ended, isOpen: false, canApprove: false }]);
      expect(substitutes).toMatchObject([{ ...ended, canAssign: false, isAsked: false, canRelease: false }]);
    }
  });

  it('for a substitute end when they are withdrawn, or when the match is played without one', () => {
    const isOver = (substitution: MatchSubstitution, status: Match['status'] = 'scheduled') =>
      requestsOf([request], { match: { ...match, status, substitutions: [substitution] }, viewer: viewerOf('bruno') })
        .substitutes[0]?.isOver;
    // A chosen substitute does not make the request over: it is answered, but the choice can still
    // be released.
    expect([isOver(asked), isOver(chosen)]).toEqual([false, false]);
    // A withdrawal ends the request while the match is still scheduled. A final match ends it even
    // though the substitution still says `requested`.
    expect([isOver({ ...asked, status: 'cancelled' }), isOver(asked, 'final')]).toEqual([true, true]);
    // A newer request replaces the first one.
    expect(isOver({ ...asked, requestedAt: second })).toBe(true);
  });
});
