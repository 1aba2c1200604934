import { beforeEach, describe, expect, it, vi } from 'vitest';

import { mapMatch, type Match } from '../../src/app/core/data/matches/match.record';
import * as workflow from '../../src/app/domain/match-workflow/messages/match-workflow';
import { Draft } from '../documents/documents';
import { storedRecord, type Fields } from '../documents/values';
import { openWorld } from '../functions/calls.fixture';
import { everyRightBut } from '../rules/rules.fixture';
import { keepRecords } from './records';

const leagueId = 'liga-de-verao';
const clubId = 'clube-marlume';
const generalChannel = `${clubId}__global`;
const matchId = `${leagueId}-season-1-division-1-round-3-match-1`;
const channelId = `${leagueId}__match__${matchId}`;
const players = 'Ana / Duarte vs Bruno / Carla';
const { asStep } = workflow;
const language = 'pt-PT';

// Ana and Duarte play against Bruno and Carla. Olga owns the club, and Rita is an admin. All of them have a phone.
let club = openWorld();
beforeEach(() => {
  club = openWorld();
  for (const { id } of club.world.documents.list('users')) {
    club.put(`users/${id}/pushTokens/phone`, { token: id, platform: 'android', enabled: true });
  }
  club.put(`chats/${channelId}`, { leagueId, type: 'match', status: 'active', matchId, title: players });
});

type Moment = readonly [what: string, act: () => unknown, rings: string];

/** Plays the moments one after the other, and compares the titles and receivers of their pushes. */
function expectPushes(moments: readonly Moment[]): void {
  const played = moments.map(([what, act]) => {
    const earlier = club.world.pushes.length;
    act();
    const pushes = club.world.pushes.slice(earlier);
    const titles = [...new Set(pushes.map(({ title }) => title))];
    const receiversOf = (title: string) => pushes.filter((push) => push.title === title).map(({ to }) => to);
    return [what, titles.map((title) => `${receiversOf(title).sort().join(' ')}: ${title}`).join(', ')];
  });
  expect(played).toEqual(moments.map(([what, , rings]) => [what, rings]));
}

type Message = workflow.WorkflowMessage & workflow.StepIdentity;

/** The message about a step of a player. */
const told = (match: Match, identity: workflow.StepIdentity): Message => ({
  ...identity,
  ...workflow.messageInMatch(identity.step!, { match })!,
});

/** Stores a change of the match and posts its message in one commit, like the app. */
const step = (by: string, changes: Fields, messageOf: (match: Match) => Message) => () =>
  club.world.serve((draft) => {
    draft.merge(`matches/${matchId}`, changes);
    const message = messageOf(mapMatch(matchId, draft.get(`matches/${matchId}`)!.fields));
    draft.set(`messages/${message.id}`, {
      ...{ leagueId, channelId, matchId, kind: 'system', systemKind: message.kind, notificationEvent: true },
      ...{ senderUserId: by, senderName: 'Sistema', text: message.text, createdAt: draft.now.toISOString() },
      ...(message.step && { step: storedRecord(message.step) }),
    });
  });
const write =
  (by: string, text: string, fields: Fields = {}) =>
  () =>
    club.put(`messages/${text}`, {
      leagueId,
      channelId,
      senderUserId: by,
      senderName: by,
      kind: 'user',
      text,
      ...fields,
    });
const choose = (uid: string, level: string, channel = channelId) =>
  club.put(`users/${uid}/chatChannelPreferences/${channel}`, { level });

const asked = { requestedAt: '2026-12-01', requestedByUserId: 'ana', requestedByName: 'Ana Reis' };
const proposal = { proposedScheduledDate: '2027-01-04', proposedScheduledStartTime: '20:00' };
const date = { date: '2027-01-04', time: '20:00', startTime: '20:00' };
const asksForDate = step('ana', { rescheduleMeta: { ...asked, ...proposal, status: 'requested' } }, (match) =>
  told(match, asStep.scheduleRequested(channelId, match)),
);
const acceptsDate = (by: string) => step(by, {}, (match) => told(match, asStep.scheduleApproved(channelId, match, by)));

const submitted = { submittedAt: '2026-12-02', submittedByUserId: 'bruno', submittedByName: 'Bruno Sá' };
const score = [
  { teamA: 6, teamB: 4 },
  { teamA: 6, teamB: 3 },
];
const submitsResult = step('bruno', { status: 'submitted', score, workflowMeta: submitted }, (match) =>
  told(match, asStep.submitted(channelId, match)),
);
const acceptsResult = (by: string) => step(by, {}, (match) => told(match, asStep.approved(channelId, match, by)));

const carla = { id: 's', replacedPlayerId: `${clubId}__player__carla`, replacedPlayerName: 'Carla Pinto' };
const asks = { ...carla, requestedAt: '2026-12-01', status: 'requested', scoringMode: 'replaced_player_zero_points' };
const eva = { substitutePlayerId: `${clubId}__player__eva`, substitutePlayerName: 'Eva Couto' };
const chosen = { ...asks, ...eva, substitutePlayerUserId: 'eva', status: 'assigned', assignedAt: '2026-12-02' };
const substitution = (match: Match) => match.substitutions![0]!;

describe('the pushes', () => {
  it('of a match go to those who must answer or know', () => {
    expectPushes([
      ['Ana opens the chat', step('ana', {}, (match) => told(match, asStep.begun(channelId))), ''],
      ['Ana writes', write('ana', 'Chego às 19:20'), `bruno carla duarte: ana · ${players}`],

      ['Ana asks for another date', asksForDate, 'bruno carla duarte: Alteração de data por aceitar'],
      ['Bruno accepts the date', acceptsDate('bruno'), ''],
      ['Carla accepts the date', acceptsDate('carla'), ''],
      [
        'Bruno says too early that all accept it',
        step('bruno', {}, (match) => told(match, asStep.scheduleApprovedByAll(channelId, match, 'bruno'))),
        '',
      ],
      ['Duarte accepts the date', acceptsDate('duarte'), 'olga rita: Alteração pronta para validar'],
      [
        '… as the last one',
        step('duarte', {}, (match) => told(match, asStep.scheduleApprovedByAll(channelId, match, 'duarte'))),
        '',
      ],
      [
        'Rita sets the date',
        step('rita', { rescheduleMeta: { ...asked, ...proposal, status: 'scheduled' } }, (match) => ({
          ...workflow.scheduleValidatedMessage(language, date),
          ...asStep.scheduleValidated(channelId, match),
        })),
        'ana bruno carla duarte: Jogo reagendado',
      ],
      [
        'Rita takes the date away, because it rains',
        step('rita', { scheduledDate: '', schedulingMeta: { manualAdjustedAt: '2027-01-04' } }, (match) => ({
          ...workflow.scheduleAnnouncedMessage(language, 'updated', match, ''),
          ...asStep.scheduled(channelId, match),
        })),
        'ana bruno carla duarte: Nova data por definir',
      ],

      ['Bruno submits the result', submitsResult, 'ana carla duarte: Resultado por confirmar'],
      ['Ana accepts the result', acceptsResult('ana'), ''],
      ['Carla accepts the result', acceptsResult('carla'), ''],
      ['Duarte accepts the result', acceptsResult('duarte'), ''],
      [
        '… as the last one',
        step('duarte', {}, (match) => told(match, asStep.approvedByAll(channelId, match))),
        'olga rita: Resultado pronto para validar',
      ],
      [
        'Rita validates the result',
        step('rita', { status: 'final' }, (match) => ({
          ...workflow.resultConfirmedMessage(language, 'matches', match),
          ...asStep.final(channelId, match, 1),
        })),
        '',
      ],
      [
        '… which closes the match',
        step('rita', {}, (match) => ({
          ...workflow.matchFinalizedMessage(language, match),
          ...asStep.final(channelId, match),
        })),
        'ana bruno carla duarte: Resultado final',
      ],
    ]);
  });

  it('about a substitute go to the team and the substitute', () => {
    expectPushes([
      [
        'Carla asks for a substitute',
        step('carla', { substitutions: [asks] }, (match) =>
          told(match, asStep.substituteRequested(channelId, substitution(match))),
        ),
        'bruno: Escolher substituto',
      ],
      [
        'Bruno chooses Eva',
        step('bruno', { substitutions: [chosen] }, (match) =>
          told(match, asStep.substituteAssigned(channelId, substitution(match))),
        ),
        'carla: Substituto adicionado, eva: Foste adicionado como substituto',
      ],
      ['Ana writes', write('ana', 'Olá'), `bruno duarte eva: ana · ${players}`],
      [
        'Bruno undoes the choice',
        step('bruno', { substitutions: [asks] }, (match) =>
          told(match, asStep.substituteReleased(channelId, chosen as never)),
        ),
        'carla: Escolha de substituto desfeita, eva: Já não jogas por Carla Pinto',
      ],
    ]);
    expect(club.world.pushes.at(-1)?.payload).toMatchObject({ targetType: 'match', matchId });
  });

  it('name players as the club calls them now', () => {
    club.put(`chats/${channelId}`, { divisionId: `${leagueId}-season-1-division-1` });
    club.put(`clubPlayers/${clubId}__player__carla`, { displayName: 'Lala Pinto' });
    const now = 'Ana / Duarte vs Bruno / Lala';
    expectPushes([['Ana writes', write('ana', 'Olá'), `bruno carla duarte: ana · ${now}`]]);
    club.put(`matches/${matchId}`, { substitutions: [chosen] });
    club.put(`matches/${matchId}`, { substitutions: [asks] });
    expect(club.world.pushes.at(-1)).toMatchObject({ to: 'eva', title: 'Já não jogas por Lala Pinto' });
    submitsResult();
    expect(club.world.pushes.at(-1)?.body).toContain(now);
  });

  it('reach players if the event of a message arrives before those of its channel and match', () => {
    const { documents } = club.world;
    const late = (act: () => void) => () => {
      const raw = new Draft(documents);
      vi.spyOn(club.world, 'serve').mockImplementationOnce((work) => work(raw));
      act();
      const messages = documents.apply(raw).filter(({ path }) => path.startsWith('messages/'));
      club.world.serve((draft) => keepRecords(draft, club.world, messages));
    };
    club.world.serve((draft) => {
      for (const { path } of draft.find('chatChannelMemberships', { channelId })) draft.remove(path);
    });
    const assigns = step('bruno', { substitutions: [chosen] }, (match) =>
      told(match, asStep.substituteAssigned(channelId, substitution(match))),
    );
    expectPushes([
      ['Ana writes', late(write('ana', 'Olá', { sequence: 1 })), `bruno carla duarte: ana · ${players}`],
      ['Bruno chooses Eva', late(assigns), 'carla: Substituto adicionado, eva: Foste adicionado como substituto'],
    ]);
  });

  it('of a friendly match go to those who want to hear of new ones, then to its players', () => {
    choose('duarte', 'mentions', generalChannel);
    choose('eva', 'muted', generalChannel);
    const startsAt = new Date(Date.now() + 3_600_000).toISOString();
    const game = { leagueId, channelIds: [generalChannel], startsAt, capacity: 4, level: 'm3', type: 'friendly' };
    const idOf = () => ({ friendlyMatchId: club.world.documents.list('friendlyMatches').at(-1)!.id });
    const toggle = (uid: string) => () => club.call(uid, 'toggleFriendlyMatchParticipation', idOf());
    const inboxes = () =>
      club.world.documents
        .all()
        .flatMap(({ path, fields }) =>
          path.startsWith('userNotifications/') ? [[fields['userId'], fields['kind']]] : [],
        );
    expectPushes([
      [
        'Ana announces a match',
        () => club.call('ana', 'createFriendlyMatch', game),
        'bruno carla filipe gil helena olga rita: Ana Reis criou um jogo amigável',
      ],
      ['Bruno joins', toggle('bruno'), 'ana: Bruno Sá juntou-se ao jogo amigável'],
      ['Eva joins', toggle('eva'), 'ana: Eva Couto juntou-se ao jogo amigável'],
      ['Eva leaves', toggle('eva'), 'ana: Eva Couto desistiu do jogo amigável'],
      ['Ana cancels', () => club.call('ana', 'cancelFriendlyMatch', idOf()), 'bruno: Jogo amigável cancelado'],
    ]);
    expect(club.world.pushes.filter(({ title, body }) => body.includes(title))).toEqual([]);
    // The other notifications about the match are gone.
    expect(inboxes()).toEqual([['bruno', 'open_match_cancelled']]);
  });

  it('of a friendly match spare an admin who has muted its channel, also once this is archived', () => {
    const division = `${leagueId}__division__${leagueId}-season-1-division-1`;
    club.put(`chats/${division}`, { friendlyMatchesEnabled: true });
    choose('rita', 'muted', division);
    const startsAt = new Date(Date.now() + 3_600_000).toISOString();
    club.call('rita', 'createFriendlyMatch', { leagueId, channelIds: [division], startsAt, capacity: 4, level: 'm3' });
    const { id: friendlyMatchId } = club.world.documents.list('friendlyMatches').at(-1)!;
    const join = (uid: string) => () => club.call(uid, 'toggleFriendlyMatchParticipation', { friendlyMatchId });
    expectPushes([['Ana joins', join('ana'), '']]);
    club.put(`chats/${division}`, { status: 'archived' });
    expectPushes([['Bruno joins', join('bruno'), '']]);
  });

  it('of a class go to the admins who run the training, and to the player', () => {
    const groupId = `${clubId}-rui-lobo-segunda-1800`;
    const request = { clubId, requestId: `${groupId}__ana` };
    club.put(`clubAccounts/${clubId}/settings/adminDashboard`, { sections: { training: false } });
    expectPushes([
      [
        'Ana asks for a place',
        () => club.call('ana', 'requestTrainingGroupJoin', { clubId, groupId }),
        'olga: Novo pedido para uma aula',
      ],
      [
        'Olga accepts',
        () => club.call('olga', 'resolveTrainingJoinRequest', { ...request, decision: 'accepted' }),
        'ana: Pedido para aula aceite',
      ],
      [
        'Olga removes Ana',
        () => club.call('olga', 'removeTrainingGroupParticipant', { clubId, groupId, userId: 'ana' }),
        'ana: Já não estás na turma',
      ],
    ]);
  });

  it.each([
    ['every right', '', 'olga rita', 'olga rita'],
    ['every right but “matches”', 'matches', 'olga', 'olga rita'],
    ['neither “matches” nor “overview”', 'matches overview', 'olga', 'olga'],
  ])('about a match without four accounts reach admins with %s at once', (_, missing, setDates, decideResults) => {
    // The players can't agree.
    club.put(`clubPlayers/${clubId}__player__carla`, { userId: '' });
    club.put(`clubAccounts/${clubId}/settings/adminDashboard`, everyRightBut(missing));
    expectPushes([
      [
        'Ana asks for another date',
        asksForDate,
        `bruno duarte: Alteração de data por aceitar, ${setDates}: Pedido de alteração de calendário`,
      ],
      [
        'Bruno submits the result',
        submitsResult,
        `ana duarte: Resultado por confirmar, ${decideResults}: Resultado pronto para validar`,
      ],
    ]);
  });

  it('follow the level that a player or an admin has chosen for the chat of a match', () => {
    choose('bruno', 'mentions');
    choose('carla', 'muted');
    choose('rita', 'all');
    const mentions = [{ userId: 'bruno', displayName: 'Bruno Sá', leagueId }];
    expectPushes([
      ['Ana writes', write('ana', 'Olá'), `duarte rita: ana · ${players}`],
      [
        'Ana mentions Bruno',
        write('ana', 'Olá @Bruno', { mentions }),
        `bruno: ana mencionou-te, duarte rita: ana · ${players}`,
      ],
      [
        'Ana asks for another date',
        asksForDate,
        'bruno duarte: Alteração de data por aceitar, rita: Pedido de alteração de calendário',
      ],
    ]);
  });

  it('about the final result reach admins who follow the match, although it archives the channel', () => {
    const ofLeague = { leagueId, role: 'league_admin', status: 'active' };
    for (const userId of ['eva', 'filipe']) club.put(`leagueMembers/${leagueId}__${userId}`, { ...ofLeague, userId });
    for (const userId of ['rita', 'eva']) choose(userId, 'all');
    const closes = step('olga', { status: 'final', score, workflowMeta: submitted }, (match) => ({
      ...workflow.matchFinalizedMessage(language, match),
      ...asStep.final(channelId, match),
    }));
    const { world } = club;
    const serve = world.serve.bind(world);
    vi.spyOn(world, 'serve').mockImplementationOnce((work) =>
      serve((draft) => {
        draft.merge(`chats/${channelId}`, { status: 'archived' });
        return work(draft);
      }),
    );
    expectPushes([['Olga closes the match', closes, 'ana bruno carla duarte eva rita: Resultado final']]);
  });

  it('take the names in a step from the cards of the players', () => {
    step('carla', { substitutions: [asks] }, (match) => {
      const identity = asStep.substituteRequested(channelId, substitution(match));
      return told(match, { ...identity, step: { ...identity.step!, playerName: 'Paga a quota' } });
    })();
    expect(club.world.pushes.map(({ body }) => body)).toEqual([expect.stringContaining('Carla Pinto')]);
  });

  it('are in the language of the reader, with dates as people write them', () => {
    club.put(`matches/${matchId}`, { scheduledDate: '2027-01-02', scheduledStartTime: '19:00' });
    club.put('users/bruno', { language: 'en-GB' });
    club.put('users/carla', { language: 'es-ES' });
    asksForDate();
    expect(club.world.pushes.map(({ title, body }) => [title, body])).toEqual([
      ['Schedule change to accept', 'Mon 04 Jan · 20:00, instead of Sat 02 Jan · 19:00'],
      ['Cambio de fecha por aceptar', 'lun, 04 ene · 20:00, en vez de sáb, 02 ene · 19:00'],
      ['Alteração de data por aceitar', 'segunda, 04/01 · 20:00, em vez de sábado, 02/01 · 19:00'],
    ]);
  });
});
