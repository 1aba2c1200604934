import { aChatChannel } from '../../../core/data/chat/chat-channel.fixture';
import { someMatchRights } from '../../../core/rights/match-rights.fixture';
import type { ToldStep } from '../../../core/data/chat/told-step.record';
import { aMatch } from '../../../core/data/matches/match.fixture';
import type { Match, MatchSubstitution } from '../../../core/data/matches/match.record';
import { matchRequests } from './match-requests.rules';
import { nameInMatch, type MatchScene, type MatchViewer, type StepMessage } from './match-scene.rules';

type UserId = 'ana' | 'bruno' | 'carla' | 'duarte' | 'gil' | 'rita';

const first = '2025-05-02T20:00:00.000Z';
const second = '2025-05-02T21:00:00.000Z';
const submitted: Match = aMatch({
  teamA: { player1Name: 'Ana Reis', player2Name: 'Bruno Sá' },
  teamB: { player1Name: 'Carla Pinto', player2Name: 'Duarte Luz' },
  status: 'submitted',
  workflowMeta: { submittedAt: first, submittedByUserId: 'ana', submittedByName: 'Ana Reis' },
});
const channel = aChatChannel({
  type: 'match',
  participantUserIds: ['ana', 'bruno', 'carla', 'duarte'],
  participantNames: ['Ana Reis', 'Bruno Sá', 'Carla Pinto', 'Duarte Luz'],
});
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

const viewerOf = (userId: UserId): MatchViewer => ({
  userId,
  playerIds: [userId],
  rights: someMatchRights(userId === 'rita' ? 'league_admin' : 'player'),
});
let count = 0;
const told = (senderUserId: UserId | undefined, happened: ToldStep['happened'], more: Partial<ToldStep> = {}) => ({
  id: `m${++count}`,
  senderUserId,
  step: { happened, ...more },
});
const requestsOf = (messages: readonly StepMessage[], scene: Partial<MatchScene> = {}) =>
  matchRequests({ messages, channel, match: submitted, ...scene });
const resultFor = (id: UserId, messages: readonly StepMessage[], scene: Partial<MatchScene> = {}) =>
  requestsOf(messages, { viewer: viewerOf(id), ...scene }).result;

it.each([
  ['a parent', 'marta', 'Duarte Luz'],
  ['a substitute', 'gil', 'Gil Nunes'],
  ['an admin who does not play', 'rita', 'Rita Melo'],
  ['whoever has no card', 'bruno', 'Rita Melo'],
])('calls %s as the match does, or by the account', (_, userId, expected) => {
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
  const submission = told('ana', 'result_submitted', { about: first, playerUserId: 'ana', playerName: 'Ana Reis' });
  const agreed = (id: UserId, about = first) => told(id, 'result_approved', { about });

  it('waits for the three others, and asks each of them once', () => {
    const messages = [submission, agreed('bruno'), agreed('bruno'), agreed('ana')];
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
    expect(resultFor('gil', messages)).toMatchObject({ canApprove: false });
    // Admins who play decide by themselves.
    const asAdmin = (...closed: Parameters<typeof someMatchRights>[1] & object) => ({
      viewer: { ...viewerOf('carla'), rights: someMatchRights('league_admin', closed) },
    });
    expect(resultFor('carla', messages, asAdmin('matches'))).toMatchObject({ canApprove: false });
    // To whom the club has closed all that decides, agree like other players.
    expect(resultFor('carla', messages, asAdmin('matches', 'overview'))).toMatchObject({ canApprove: true });
  });

  it('is the same to those whose channel has not come, or never heard of it', () => {
    const match = { ...submitted, workflowMeta: { ...submitted.workflowMeta, approvedByUserIds: ['bruno'] } };
    for (const scene of [{ match }, { match, channel: undefined }]) {
      expect(resultFor('carla', [], scene)).toMatchObject({ approvers: ['bruno'], required: 3, canApprove: true });
      expect(resultFor('bruno', [], scene)).toMatchObject({ hasApproved: true, canApprove: false });
    }
  });

  it.each<[string, Partial<MatchScene>, StepMessage[]]>([
    ['the match says so', { match: { ...submitted, status: 'conflict' } }, []],
    ['the channel has heard first', {}, [told('rita', 'result_rejected', { about: first })]],
    ['nobody knows the match', { match: undefined }, [told('rita', 'result_final')]],
  ])('waits for nobody once it is decided on: %s', (_, scene, later) => {
    expect(resultFor('carla', [submission, ...later], scene)).toBeUndefined();
  });

  it('keeps its message, whatever is said that does not tell which result it means', () => {
    const messages = [submission, agreed('bruno'), told('carla', 'result_rejected'), told('carla', 'result_final')];
    expect(resultFor('duarte', messages)).toMatchObject({
      messageId: submission.id,
      approvers: ['bruno'],
      canApprove: true,
    });
  });

  it('starts a new count when it is sent again, whatever the channel knows', () => {
    const again = { ...submitted, workflowMeta: { submittedAt: second, submittedByUserId: 'bruno' } };
    const before = [submission, agreed('carla'), told('rita', 'result_rejected', { about: first })];
    expect(resultFor('carla', before, { match: again })).toMatchObject({ approvers: [], canApprove: true });
    const messages = [...before, told('bruno', 'result_submitted', { about: second }), agreed('duarte', second)];
    expect(resultFor('carla', messages, { match: again })).toMatchObject({ approvers: ['duarte'], canApprove: true });
  });

  it.each<[string, Partial<MatchScene>, number]>([
    ['nobody listed', { channel: aChatChannel({ type: 'match' }) }, 3],
    [
      'a replaced player and the substitute',
      {
        channel: { ...channel, allowedUserIds: ['gil'], allowedPlayerNames: ['Gil Nunes'] },
        match: { ...submitted, substitutions: [replacedDuarte] },
      },
      3,
    ],
    [
      'an admin who sent it',
      { match: { ...submitted, workflowMeta: { submittedAt: first, submittedByUserId: 'rita' } } },
      4,
    ],
  ])('needs the right number of approvals with %s', (_, scene, required) => {
    expect(requestsOf([submission], scene).result?.required).toBe(required);
  });

  it('counts the same on the device of a substitute, which knows the channel alone', () => {
    const ofDuarte = { playerUserId: 'duarte', playerName: 'Duarte Luz' };
    const assigned = told('carla', 'substitute_assigned', {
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

  it('asks the substitute, and not who was replaced', () => {
    const scene = { match: { ...submitted, substitutions: [replacedDuarte] }, channel: undefined };
    expect(resultFor('gil', [], scene)?.canApprove).toBe(true);
    expect(resultFor('duarte', [], scene)?.canApprove).toBe(false);
  });

  it('asks each of four namesakes for themselves', () => {
    const silva = 'João Silva';
    const seats = (a: string, b: string) => ({
      ...{ player1Name: silva, player1Id: `card-${a}`, player2Name: silva, player2Id: `card-${b}` },
    });
    const match = { ...submitted, teamA: seats('ana', 'bruno'), teamB: seats('carla', 'duarte') };
    const isAsked = (userId: string, cardId: string) =>
      matchRequests({ match, messages: [], viewer: { ...viewerOf('ana'), userId, playerIds: [userId, cardId] } }).result
        ?.canApprove;
    expect([isAsked('ana', 'card-ana'), isAsked('bruno', 'card-bruno'), isAsked('gil', 'card-gil')]).toEqual([
      ...[false, true, false],
    ]);
  });
});

describe('a request for another day', () => {
  const asked = (requestedAt: string): Match => ({
    ...submitted,
    status: 'scheduled',
    rescheduleMeta: { status: 'requested', requestedAt },
  });
  const request = told('ana', 'schedule_requested', { about: first, date: '2025-05-09', startTime: '19:00' });
  const newer = told('bruno', 'schedule_requested', { about: second, date: '2025-05-10', startTime: '20:00' });
  const agreed = (id: UserId, about: string) => told(id, 'schedule_approved', { about });
  const scheduleFor = (id: UserId, messages: StepMessage[], match?: Match) =>
    requestsOf(messages, { match, viewer: viewerOf(id) }).schedule;

  it('gives way to a newer one, and nobody agrees with a day that they did not see', () => {
    const messages = [request, agreed('carla', first), newer, agreed('duarte', first), agreed('carla', second)];
    expect(scheduleFor('duarte', messages, asked(second))).toMatchObject([
      { isOpen: false, approvals: 1, required: 3, canApprove: false },
      { isOpen: true, approvals: 1, canApprove: true, proposal: { date: '2025-05-10', startTime: '20:00' } },
    ]);
  });

  it('does not count the note that all agree, in whatever language', () => {
    const messages = [request, agreed('carla', first), told('carla', 'schedule_approved_by_all', { about: first })];
    expect(scheduleFor('bruno', messages, asked(first))).toMatchObject([{ approvals: 1 }]);
  });

  it.each<[string, StepMessage[], Match | undefined]>([
    ['with a rejection', [told('rita', 'schedule_rejected', { about: first })], undefined],
    ['with a new day', [told('rita', 'schedule_set', { date: '2025-05-11' })], asked(first)],
    [
      'where the match knows of the decision alone',
      [],
      { ...asked(first), rescheduleMeta: { status: 'rejected', requestedAt: first } },
    ],
  ])('ends %s', (_, later, match) => {
    expect(scheduleFor('bruno', [request, ...later], match)).toMatchObject([{ isOpen: false, canApprove: false }]);
  });

  it('goes on whatever is said that does not tell which request it means', () => {
    const vague = [told('carla', 'schedule_set'), told('carla', 'schedule_rejected')];
    expect(scheduleFor('bruno', [request, ...vague], asked(first))).toMatchObject([{ isOpen: true, canApprove: true }]);
  });
});

describe('a substitute request', () => {
  const request = told('ana', 'substitute_requested', { playerUserId: 'ana', playerName: 'Ana Reis' });
  const scheduled: Match = { ...submitted, status: 'scheduled' };
  const substitutesFor = (id: UserId, messages: StepMessage[], scene: Partial<MatchScene> = {}) =>
    requestsOf(messages, { viewer: viewerOf(id), match: scheduled, ...scene }).substitutes;

  it('is answered by the partner alone, once', () => {
    const other = told('duarte', 'substitute_requested', { playerUserId: 'duarte', playerName: 'Duarte Luz' });
    const assigned = told('bruno', 'substitute_assigned', { playerId: 'ana', substituteName: 'Gil Nunes' });
    const open = { requester: 'Ana Reis', partner: 'Bruno Sá', canAssign: true };
    expect(substitutesFor('bruno', [request])).toMatchObject([open]);
    expect(substitutesFor('ana', [request])).toMatchObject([{ isOwn: true, canAssign: false }]);
    expect(substitutesFor('carla', [request])).toMatchObject([{ isPartner: false, canAssign: false }]);
    expect(substitutesFor('carla', [request, other, assigned])).toMatchObject([
      { isAssigned: true, substitute: 'Gil Nunes', canAssign: false },
      { isAssigned: false, canAssign: true },
    ]);
  });

  it.each(['submitted', 'final'] as const)('is over when the match is %s, and opens again in a conflict', (status) => {
    const substitutions: MatchSubstitution[] = [{ ...replacedDuarte, replacedPlayerId: 'ana', status: 'requested' }];
    const forPartner = (match: Partial<Match>) =>
      substitutesFor('bruno', [request], { match: { ...scheduled, substitutions, ...match } });
    expect(forPartner({ status })).toMatchObject([{ isOver: true, canAssign: false }]);
    expect(forPartner({ status: 'conflict' })).toMatchObject([{ isOver: false, canAssign: true }]);
  });

  it('is answered by an admin where the partner has no account', () => {
    const members = [{ playerId: 'bruno', userId: 'local-player-bruno', displayName: 'Bruno Sá' }];
    const chooses = (id: UserId, scene: Partial<MatchScene>) => substitutesFor(id, [request], scene)[0]?.canAssign;
    expect([chooses('rita', { members }), chooses('carla', { members }), chooses('rita', {})]).toEqual([
      ...[true, false, false],
    ]);
  });

  it('of a substitute is answered by the same partner', () => {
    const next = told('gil', 'substitute_requested', { playerUserId: 'gil', playerName: 'Gil Nunes' });
    const scene = { match: { ...scheduled, substitutions: [replacedDuarte] } };
    expect(substitutesFor('carla', [next], scene)).toMatchObject([{ partner: 'Carla Pinto', canAssign: true }]);
    expect(substitutesFor('duarte', [next], scene)).toMatchObject([{ isAssigned: false, canAssign: false }]);
  });

  it('is the absent player’s, also where an admin posted it', () => {
    const posted = { ...request, senderUserId: 'rita' };
    const expected = { requester: 'Ana Reis', requesterId: 'ana', partner: 'Bruno Sá', canAssign: true };
    expect(substitutesFor('bruno', [posted])).toMatchObject([expected]);
    expect(substitutesFor('ana', [posted])).toMatchObject([{ isOwn: true }]);
  });
});

/** Everything that players can ask of a match, and who can take it back in which of its states. */
describe('what was asked for', () => {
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
  const chosen = { ...asked, status: 'assigned', substitutePlayerName: 'Gil Nunes', assignedAt: second } as const;
  const left = { ...asked, origin: 'season_withdrawal' } as const;
  const day = { status: 'requested', requestedAt: first, requestedByUserId: 'ana' } as const;
  const request = told('ana', 'substitute_requested', { about: first, playerUserId: 'ana', playerName: 'Ana Reis' });
  const choice = told('bruno', 'substitute_assigned', { playerName: 'Ana Reis', substituteName: 'Gil Nunes' });
  const proposal = told('ana', 'schedule_requested', { about: first, date: '2025-05-09', startTime: '19:00' });

  // Reporting an absence asks for a substitute, too.
  it.each<[string, Partial<Match>, readonly StepMessage[], takenBackBy: string]>([
    ['a substitute, nobody chosen', { substitutions: [asked] }, [request], 'ana'],
    ['a substitute, somebody chosen', { substitutions: [chosen] }, [request, choice], 'bruno'],
    ['a substitute, a result entered', { substitutions: [chosen], status: 'submitted' }, [request, choice], ''],
    ['a substitute, the result rejected', { substitutions: [chosen], status: 'conflict' }, [request, choice], 'bruno'],
    ['a substitute, the match final', { substitutions: [asked], status: 'final' }, [request], ''],
    ['a substitute, taken back', { substitutions: [{ ...asked, status: 'cancelled' }] }, [request], ''],
    ['a substitute for who has left', { substitutions: [left] }, [request], ''],
    ['another day', { rescheduleMeta: day }, [proposal], 'ana'],
    ['another day, set by an admin', { rescheduleMeta: { ...day, status: 'scheduled' } }, [proposal], ''],
    ['another day, rejected', { rescheduleMeta: { ...day, status: 'rejected' } }, [proposal], ''],
  ])('%s', (_, more, messages, takenBackBy) => {
    const mayTakeBack = (['ana', 'bruno', 'carla', 'gil', 'rita'] as const).filter((id) => {
      const { schedule, substitutes } = requestsOf(messages, { match: { ...match, ...more }, viewer: viewerOf(id) });
      return [...schedule, ...substitutes].some(
        (one) => one.canWithdraw || ('canRelease' in one && one.canRelease === true),
      );
    });
    expect(mayTakeBack.join()).toBe(takenBackBy);
  });

  it('is over once it was taken back, or the match was played without anybody', () => {
    const isOver = (substitution: MatchSubstitution, status: Match['status'] = 'scheduled') =>
      requestsOf([request], { match: { ...match, status, substitutions: [substitution] }, viewer: viewerOf('bruno') })
        .substitutes[0]?.isOver;
    expect([isOver(asked), isOver(chosen)]).toEqual([false, false]);
    expect([isOver({ ...asked, status: 'cancelled' }), isOver(asked, 'final')]).toEqual([true, true]);
    // Asked for again: the first request is a thing of the past.
    expect(isOver({ ...asked, requestedAt: second })).toBe(true);
  });
});
