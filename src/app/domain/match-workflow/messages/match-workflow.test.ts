import { appLanguages, type AppLanguage } from '../../../core/language/app-language';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { Match, MatchSubstitution } from '../../../core/data/matches/match.record';
import * as workflow from './match-workflow';
import type { ReadMessage, WorkflowMessage, WorkflowPlayer, WorkflowReader, WorkflowScene } from './match-workflow';

const match: Match = {
  id: 'm1',
  seasonId: 's1',
  divisionId: 'd1',
  roundId: 'r1',
  courtName: 'Campo 1',
  scheduledDate: '2025-05-02',
  scheduledStartTime: '19:00',
  teamA: { player1Name: 'Ana Reis', player2Name: 'Bruno Sá' },
  teamB: { player1Name: 'Carla Pinto', player2Name: 'Duarte Luz' },
  score: [
    { teamA: 6, teamB: 4 },
    { teamA: 6, teamB: 3 },
  ],
  status: 'submitted',
};
const channel: ChatChannel = {
  id: 'c1',
  leagueId: 'l1',
  type: 'match',
  status: 'active',
  title: 'Jogo',
  createdAt: '2025-05-01T00:00:00.000Z',
  participantUserIds: ['ana', 'bruno', 'carla', 'duarte'],
  participantNames: ['Ana Reis', 'Bruno Sá', 'Carla Pinto', 'Duarte Luz'],
};
const replacedDuarte: MatchSubstitution = {
  id: 's',
  status: 'assigned',
  replacedPlayerName: 'Duarte Luz',
  replacedPlayerUserId: 'duarte',
  requestedAt: '2025-05-01T00:00:00.000Z',
  scoringMode: 'replaced_player_zero_points',
};
const users = { ana: 'Ana Reis', bruno: 'Bruno Sá', carla: 'Carla Pinto', duarte: 'Duarte Luz', rita: 'Rita Melo' };
type UserId = keyof typeof users;

const viewer = (id: UserId, member?: WorkflowPlayer) =>
  workflow.workflowViewer({ id, name: users[id] }, member, id === 'rita');

const post = (
  senderUserId: UserId,
  { kind, text }: WorkflowMessage,
  id: string = crypto.randomUUID(),
): ReadMessage => ({
  id,
  kind: 'system',
  systemKind: kind,
  text,
  senderUserId,
});

const scene = (reader: WorkflowReader, messages: ReadMessage[], more: Partial<WorkflowScene> = {}): WorkflowScene => ({
  reader,
  messages,
  channel,
  match,
  ...more,
});

const submitted = (language: AppLanguage = 'pt-PT') =>
  workflow.resultSubmittedMessage(language, { writer: 'chats', name: 'Ana Reis', score: match.score ?? [] });
const approved = (id: UserId, language: AppLanguage = 'pt-PT') =>
  post(id, workflow.resultApprovedMessage(language, users[id]));

describe('what is stored in a match channel', () => {
  it.each([
    [
      'a submission from the chat',
      submitted('es-ES'),
      '✅ Resultado enviado\n\nAna Reis envió el resultado de este partido.\n\nResultado: 6-4 · 6-3\n\n' +
        'El resto de jugadores puede validar este resultado en el chat.',
    ],
    [
      'a submission from the match page, by its stored submitter',
      workflow.resultSubmittedMessage('en-GB', {
        writer: 'match',
        name: 'Bruno Sá',
        match: { ...match, workflowMeta: { submittedByName: ' Ana Reis ' } },
      }),
      '✅ Result submitted\n\nAna Reis submitted the result for this match.\n\n' +
        'Match: Ana Reis / Bruno Sá vs Carla Pinto / Duarte Luz\nResult: 6-4 / 6-3\n\n' +
        'The result was submitted for admin validation.',
    ],
    [
      'a rejection without a note',
      workflow.resultRejectedMessage('pt-PT', 'match', { ...match, score: [] }),
      '❌ Resultado recusado\n\nAdmin recusou o resultado submetido.\n\n' +
        'Jogo: Ana Reis / Bruno Sá vs Carla Pinto / Duarte Luz\nResultado: —\n' +
        'Nota: Resultado devolvido para correção.\n\nCorrijam o resultado e voltem a submeter.',
    ],
    [
      'an announced schedule, without the note of the generated calendar',
      workflow.scheduleAnnouncedMessage(
        'pt-PT',
        'updated',
        {
          ...match,
          schedulingMeta: {
            mode: 'division_shared',
            note: 'Calendário criado pelo arranque da calendarização da liga.',
          },
        },
        'Divisão 1 · Jornada 2',
      ),
      '📅 Marcação atualizada\n\nDivisão 1 · Jornada 2\n2025-05-02 · 19:00 · Campo 1\n' +
        'Ana Reis / Bruno Sá vs Carla Pinto / Duarte Luz',
    ],
  ])('writes %s', (_, message, text) => {
    expect(message.text).toBe(text);
  });

  it('publishes a coming match by its slot, and a played one by its result', () => {
    const where = { leagueName: 'Liga de Verão', place: 'Divisão 1 · Jornada 2' };
    expect(workflow.matchPublicationText('es-ES', 'upcoming', match, where)).toBe(
      '📅 Próximo partido\nLiga de Verão\n2025-05-02 · 19:00 · Campo 1\nDivisão 1 · Jornada 2\n' +
        'Ana Reis / Bruno Sá vs Carla Pinto / Duarte Luz',
    );
    expect(
      workflow.matchPublicationText('en-GB', 'result', { ...match, score: [] }, { ...where, leagueName: '' }),
    ).toBe(
      '✅ Final result\nTovalo\nAna Reis / Bruno Sá vs Carla Pinto / Duarte Luz\nResult: —\n' +
        'Divisão 1 · Jornada 2 · Campo 1',
    );
  });

  it.each(appLanguages)('reads back what it writes in %s', (language) => {
    const request = { name: 'Ana Reis', date: '2025-05-01', time: '19:00' };
    const assignment = { name: 'Bruno Sá', substitute: 'Gil Nunes', replaced: 'Ana Reis' };
    const submission = submitted(language).text;
    const schedule = workflow.scheduleRequestedMessage(language, request).text;

    expect(workflow.submitterName(submission)).toBe('Ana Reis');
    expect(workflow.submittedScore(submission)).toEqual(match.score);
    expect(workflow.scheduleRequesterName(schedule)).toBe('Ana Reis');
    expect(workflow.proposedSlot(schedule)).toEqual({ date: '2025-05-01', startTime: '19:00' });
    expect(workflow.substituteRequesterName(workflow.substituteRequestedMessage(language, 'Ana Reis').text)).toBe(
      'Ana Reis',
    );
    expect(workflow.assignedSubstituteName(workflow.substituteAssignedMessage(language, assignment).text)).toBe(
      'Gil Nunes',
    );
    expect(workflow.isResultApproval(approved('bruno', language))).toBe(true);
    expect(workflow.isScheduleApproval(post('bruno', workflow.scheduleApprovedMessage(language, 'Bruno Sá')))).toBe(
      true,
    );
    expect(
      workflow.isScheduleValidation(
        post('rita', workflow.scheduleValidatedMessage(language, { date: '2025-05-01', startTime: '19:00' })),
      ),
    ).toBe(true);
    expect(workflow.isResultApprovedByAll(post('ana', workflow.resultApprovedByAllMessage(language)))).toBe(true);
    expect(workflow.isResultApproval(post('ana', workflow.resultApprovedByAllMessage(language)))).toBe(false);
  });

  it.each([
    ['Technical slot: 2025-05-14 at 19:00 – 20:30', { date: '2025-05-14', startTime: '19:00', endTime: '20:30' }],
    ['dados técnicos: 2025-05-14 às 19:00', { date: '2025-05-14', startTime: '19:00' }],
    ['Dados técnicos: amanhã', undefined],
  ])('reads the slot of "%s"', (text, slot) => {
    expect(workflow.proposedSlot(text)).toEqual(slot);
  });

  it('shows a substitute request with the rules in the language of the reader', () => {
    const view = workflow.systemMessageView(
      'en-GB',
      post('ana', workflow.substituteRequestedMessage('pt-PT', 'Ana Reis')),
    );
    expect(view).toEqual({
      icon: '🙋',
      tone: 'neutral',
      text:
        'Pedido de substituto\n\nAna Reis pediu um substituto para este jogo.\n\n' +
        'The partner must choose an eligible substitute for this match.\n\n' +
        'The replaced player gets 0 points; the substitute plays as a guest and does not score.',
    });
  });
});

describe('a submitted result', () => {
  const request = post('ana', submitted(), 'request');
  const rejection = (writer: 'match' | 'matches') =>
    post('rita', workflow.resultRejectedMessage('en-GB', writer, match));

  it('waits for the three others, and asks each of them once', () => {
    const messages = [request, approved('bruno')];
    const seenBy = (id: UserId) => workflow.requestState(scene('chats', messages, { viewer: viewer(id) }), request);
    expect(seenBy('carla')).toEqual({
      closed: false,
      approvals: 1,
      required: 3,
      isOwn: false,
      hasApproved: false,
      canApprove: true,
    });
    expect(seenBy('ana')).toMatchObject({ isOwn: true, canApprove: false });
    expect(seenBy('bruno')).toMatchObject({ hasApproved: true, canApprove: false });
    expect(seenBy('rita')).toMatchObject({ canApprove: false });
  });

  it.each<[string, Partial<WorkflowScene>, number]>([
    ['nobody listed', { channel: { ...channel, participantUserIds: [], participantNames: undefined } }, 4],
    [
      'two names, the submitter among them',
      { channel: { ...channel, participantUserIds: [], participantNames: ['ANA REIS', 'Gil'] } },
      1,
    ],
    [
      'a replaced player and the substitute',
      {
        channel: { ...channel, allowedUserIds: ['gil'], allowedPlayerNames: ['Gil Nunes'] },
        match: {
          ...match,
          substitutions: [replacedDuarte],
        },
      },
      3,
    ],
  ])('needs the right number of approvals with %s', (_, more, required) => {
    const seen = { ...request, senderUserId: undefined };
    expect(workflow.requestState(scene('chats', [seen], more), seen).required).toBe(required);
  });

  it('needs one approval fewer on the match page when a name stands there twice', () => {
    const teamB = { player1Name: 'Carla Pinto', player2Name: 'carla pinto' };
    const state = workflow.requestState(scene('match', [request], { match: { ...match, teamB } }), request);
    expect(state.required).toBe(2);
  });

  it('starts a new count with a new submission', () => {
    const again = post('ana', submitted(), 'again');
    const messages = [request, approved('bruno'), rejection('match'), again, approved('carla'), approved('carla')];
    expect(workflow.pendingRequest(scene('chats', messages), 'result')).toBe(again);
    expect(workflow.requestState(scene('chats', messages), request)).toMatchObject({ closed: true, approvals: 1 });
    expect(workflow.requestState(scene('chats', messages), again)).toMatchObject({ closed: false, approvals: 1 });
  });

  it('is settled by the admin section only in the eyes of the home page', () => {
    const messages = [request, rejection('matches'), approved('bruno')];
    const approvals = (reader: WorkflowReader) => workflow.requestState(scene(reader, messages), request);
    expect(approvals('chats')).toMatchObject({ closed: false, approvals: 1 });
    expect(approvals('home')).toMatchObject({ closed: true, approvals: 0 });
  });

  it('is accepted once by each account, however often and under whatever name it answers', () => {
    const twice = [
      request,
      approved('bruno'),
      { ...approved('bruno', 'es-ES'), text: '✅ Zé aceptó el resultado enviado.' },
    ];
    expect(workflow.requestState(scene('chats', twice), request).approvals).toBe(1);
    const stored = { ...match, workflowMeta: { submittedByUserId: 'ana', approvedByUserIds: ['bruno', 'carla'] } };
    const seenBy = (id: UserId) => scene('match', twice, { match: stored, viewer: viewer(id) });
    expect(workflow.requestState(seenBy('carla'), request)).toMatchObject({ approvals: 2, hasApproved: true });
    expect(workflow.mustAcceptResult(seenBy('carla'))).toBe(false);
    expect(workflow.mustAcceptResult(seenBy('duarte'))).toBe(true);
  });

  it('belongs to who submitted it, not to who found its message missing', () => {
    const stored = { ...match, workflowMeta: { submittedByUserId: 'ana', submittedByName: 'Ana Reis' } };
    const reposted = post('bruno', submitted());
    const seenBy = (id: UserId) =>
      workflow.requestState(scene('chats', [reposted], { match: stored, viewer: viewer(id) }), reposted);
    expect(seenBy('ana')).toMatchObject({ isOwn: true, canApprove: false });
    expect(seenBy('bruno')).toMatchObject({ isOwn: false, canApprove: true });
  });

  it('still knows a player who has changed name since, and nobody who has taken the name', () => {
    const members: WorkflowPlayer[] = [
      { userId: 'ze', displayName: 'Bruno Sá', formerNames: ['Zé'] },
      { userId: 'bruno', displayName: 'Bruno Costa', formerNames: ['Bruno Sá'] },
      { userId: 'carla', displayName: 'Carla Pinto' },
      { userId: 'gil', displayName: 'Carla Pinto', formerNames: ['Gil'] },
    ];
    const seenBy = (userId: string) => {
      const member = members.find((player) => player.userId === userId);
      const own = workflow.workflowViewer({ id: userId, name: member?.displayName ?? '' }, member, false);
      return scene('home', [request], { viewer: own, members });
    };
    expect(workflow.mustAcceptResult(seenBy('carla'))).toBe(true);
    expect(workflow.mustAcceptResult(seenBy('gil'))).toBe(false);
    const known = { ...match, teamA: { ...match.teamA, player2UserId: 'bruno' } };
    expect(workflow.mustAcceptResult({ ...seenBy('bruno'), match: known })).toBe(true);
    expect(workflow.mustAcceptResult({ ...seenBy('ze'), match: known })).toBe(false);
  });

  it('reads approvals from before messages named their sender', () => {
    const old = [request, { ...approved('bruno'), senderUserId: undefined }];
    const seenBy = (id: UserId) => workflow.requestState(scene('chats', old, { viewer: viewer(id) }), request);
    expect(seenBy('bruno')).toMatchObject({ approvals: 1, hasApproved: true });
    expect(seenBy('carla')).toMatchObject({ approvals: 1, hasApproved: false });
  });
});

describe('a schedule request', () => {
  const request = post(
    'ana',
    workflow.scheduleRequestedMessage('pt-PT', { name: 'Ana Reis', date: '2025-05-01', time: '19:00' }),
  );
  const newer = post(
    'bruno',
    workflow.scheduleRequestedMessage('pt-PT', { name: 'Bruno Sá', date: '2025-05-03', time: '19:00' }),
  );
  const accepted = (id: UserId) => post(id, workflow.scheduleApprovedMessage('pt-PT', users[id]));

  it('keeps collecting approvals on the chats page, up to a newer request in the inbox', () => {
    const messages = [request, accepted('carla'), newer, accepted('duarte')];
    expect(workflow.requestState(scene('chats', messages), request).approvals).toBe(2);
    expect(workflow.requestState(scene('inbox', messages), request).approvals).toBe(1);
  });

  it('counts the English note that all players accepted as one more approval', () => {
    const note = (language: AppLanguage) => post('ana', workflow.scheduleApprovedByAllMessage(language));
    const messages = [request, note('en-GB'), note('pt-PT'), note('es-ES')];
    expect(workflow.requestState(scene('chats', messages), request).approvals).toBe(1);
  });

  it('ends with the validation of an admin, not with a rejection', () => {
    const rejected = post('rita', workflow.rescheduleRejectedMessage('pt-PT', match));
    const validated = post(
      'rita',
      workflow.scheduleValidatedMessage('es-ES', { date: '2025-05-01', startTime: '19:00' }),
    );
    expect(workflow.pendingRequest(scene('chats', [request, rejected]), 'schedule')).toBe(request);
    expect(workflow.pendingRequest(scene('chats', [request, validated]), 'schedule')).toBeUndefined();
  });
});

describe('a substitute request', () => {
  const request = post('ana', workflow.substituteRequestedMessage('en-GB', 'Ana Reis'));
  const assigned = post(
    'bruno',
    workflow.substituteAssignedMessage('en-GB', { name: 'Bruno Sá', substitute: 'Gil Nunes', replaced: 'Ana Reis' }),
  );

  it('is answered by the partner alone, once', () => {
    const seenBy = (id: UserId, messages: ReadMessage[]) =>
      workflow.substituteRequestState(scene('chats', messages, { viewer: viewer(id) }), request);
    expect(seenBy('bruno', [request])).toMatchObject({ requester: 'Ana Reis', partner: 'Bruno Sá', canAssign: true });
    expect(seenBy('ana', [request])).toMatchObject({ isOwn: true, canAssign: false });
    expect(seenBy('carla', [request])).toMatchObject({ isPartner: false, canAssign: false });
    expect(seenBy('bruno', [request, assigned])).toMatchObject({ substitute: 'Gil Nunes', canAssign: false });
  });

  it('finds the partner of a player who has changed name since the match was made', () => {
    const members = [{ userId: 'ana', displayName: 'Ana Reis Lopes', formerNames: ['Ana Reis'] }];
    const state = workflow.substituteRequestState(scene('chats', [request], { members }), request);
    expect(state).toMatchObject({ requester: 'Ana Reis Lopes', partner: 'Bruno Sá' });
  });
});
