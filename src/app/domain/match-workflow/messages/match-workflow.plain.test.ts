import type { Match } from '../../../core/data/matches/match.record';
import { idOfName } from '../../../core/names/match-seats.rules';
import * as workflow from './match-workflow';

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

const submitted = { happened: 'result_submitted', playerName: 'Ana Reis', score: match.score } as const;

describe('what is stored in a match channel', () => {
  it.each([
    [
      'a submission from the chat',
      workflow.messageInMatch({ ...submitted, language: 'es-ES' }, { match, isNew: true })!,
      '✅ Resultado enviado\n\nAna Reis envió el resultado de este partido.\n\nResultado: 6-4 · 6-3\n\n' +
        'El resto de jugadores puede validar este resultado en el chat.',
    ],
    [
      'a submission from the match page, by its stored submitter',
      workflow.messageInMatch({ ...submitted, language: 'en-GB', page: 'match' }, { match, isNew: true })!,
      '✅ Result submitted\n\nAna Reis submitted the result for this match.\n\n' +
        'Match: Ana Reis / Bruno Sá vs Carla Pinto / Duarte Luz\nResult: 6-4 / 6-3\n\n' +
        'The result was submitted for admin validation.',
    ],
    [
      'the end of a match that the match page closes later',
      workflow.messageInMatch(
        { happened: 'result_final', score: match.score, language: 'pt-PT', page: 'match' },
        { match, isNew: true },
      )!,
      workflow.matchFinalizedMessage('pt-PT', match).text,
    ],
    [
      'a result of a substitute, with the people who played',
      workflow.matchFinalizedMessage('en-GB', {
        ...match,
        substitutions: [
          {
            id: 's1',
            requestedAt: '2025-05-01',
            scoringMode: 'replaced_player_zero_points',
            replacedPlayerId: idOfName('Bruno Sá'),
            replacedPlayerName: 'Bruno Sá',
            substitutePlayerName: 'Helena Vaz',
            status: 'assigned',
          },
        ],
      }),
      '🏁 Match finalized\n\nMatch: Ana Reis / (Sub) Helena Vaz vs Carla Pinto / Duarte Luz\nResult: 6-4 / 6-3\n\n' +
        'This chat has been archived. You can view the history, but messages can no longer be sent.',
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

  const { score } = match;
  const substitution = { playerName: 'Bruno Sá', substituteName: 'Eva Couto' };
  it.each<[Parameters<typeof workflow.messageInMatch>[0], string]>([
    [{ happened: 'result_submitted', score }, 'Carla Pinto submeteu o resultado deste jogo.'],
    [{ happened: 'result_approved' }, '✅ Carla Pinto concordou com o resultado submetido.'],
    [{ happened: 'schedule_requested', date: '2025-05-09' }, 'Carla Pinto pediu alteração deste jogo.'],
    [{ happened: 'schedule_approved' }, '✅ Carla Pinto aceitou a alteração de calendário.'],
    [{ happened: 'schedule_rejected' }, 'Carla Pinto retirou o pedido. A marcação atual mantém-se.'],
    [{ happened: 'schedule_rejected', score }, 'Este jogo já tem resultado: a data fica como está.'],
    [{ happened: 'substitute_requested', ...substitution }, 'É preciso um substituto para Bruno Sá neste jogo.'],
    [
      { happened: 'substitute_assigned', ...substitution },
      'Carla Pinto adicionou Eva Couto como substituto de Bruno Sá.',
    ],
    [{ happened: 'substitute_withdrawn', ...substitution }, 'Bruno Sá vai jogar e já não precisa de substituto.'],
    [
      { happened: 'substitute_released', ...substitution },
      'Carla Pinto desfez a escolha: Eva Couto já não joga por Bruno Sá.',
    ],
    [{ happened: 'absence_reported' }, 'Carla Pinto comunicou que não pode jogar este jogo.'],
  ])('tells the players of %j', (step, sentence) => {
    const sender = { senderUserId: 'carla', senderName: 'Carla Pinto' };
    expect(workflow.messageInMatch(step, { match, sender })?.text.split('\n\n')).toContain(sentence);
  });

  it('words the card of a step without the match, which can change later', () => {
    const changed = { ...match, score: [{ teamA: 6, teamB: 2 }], teamA: match.teamB };
    const step = { ...submitted, language: 'en-GB', page: 'match' } as const;
    expect(workflow.messageInMatch(step, { match: changed })?.text).toBe(
      '✅ Result submitted\n\nAna Reis submitted the result for this match.\n\nResult: 6-4 / 6-3\n\n' +
        'The result was submitted for admin validation.',
    );
  });

  it('publishes a coming match by its slot, and a played one by its result', () => {
    const where = { leagueName: 'Liga de Verão', place: 'Divisão 1 · Jornada 2' };
    expect(workflow.matchPublicationText('es-ES', 'upcoming', match, where)).toBe(
      '📅 Próximo partido\nLiga de Verão\nvie, 02 may · 19:00 · Pista 1\nDivisão 1 · Jornada 2\n' +
        'Ana Reis / Bruno Sá vs Carla Pinto / Duarte Luz',
    );
    expect(
      workflow.matchPublicationText('en-GB', 'result', { ...match, score: [] }, { ...where, leagueName: '' }),
    ).toBe(
      '✅ Final result\nTovalo\nAna Reis / Bruno Sá vs Carla Pinto / Duarte Luz\nResult: —\n' +
        'Divisão 1 · Jornada 2 · Court 1',
    );
    expect(workflow.matchPublicationText('pt-PT', 'result', { ...match, courtName: '' }, where)).toMatch(/Jornada 2$/);
  });

  it('shows the day and the sets of a match as the pages write them', () => {
    const text = '✅ Resultado\n\nJogo: A / B vs C / D\n2026-12-25 · 18:00\nResultado: 6-4 / 3-6 / 10-8';
    const view = workflow.systemMessageView('en-GB', { systemKind: 'match_finalized', text });
    expect(view.text).toMatch(
      /^Resultado\n\nJogo: A \/ B vs C \/ D\nFri,? 25 Dec · 18:00\nResultado: 6-4 · 3-6 · 10-8$/,
    );
  });

  it('says that a match after midnight is in the night of its day', () => {
    const text = '📅 Marcação atualizada\n2026-12-25 · 00:30 - 02:00 · Campo 1';
    expect(workflow.systemMessageView('es-ES', { systemKind: 'match_rescheduled', text }).text).toBe(
      'Marcação atualizada\nnoite de sexta, 25/12 · 00:30 - 02:00 · Campo 1',
    );
  });

  it.each([
    ['pt-PT', /Marcação atual: sexta, 25\/12 · 19:00 · Campo 1$/, /: Data por definir · Hora por definir$/],
    ['en-GB', /Current schedule: Fri,? 25 Dec · 19:00 · Court 1$/, /: Date to be confirmed · Time to be confirmed$/],
    ['es-ES', /Horario actual: vie, 25 dic · 19:00 · Pista 1$/, /: Fecha por definir · Hora por definir$/],
  ] as const)('names the current date in the first card of a chat, in %s', (language, dated, open) => {
    const slotIn = (now: Match) => {
      const slot = workflow.currentSlotLabel(language, now);
      const said = workflow.messageInMatch({ happened: 'chat_begun', language }, { match: now, slot })!;
      return said.text.split('\n').at(-3);
    };
    expect(slotIn({ ...match, scheduledDate: '2026-12-25' })).toMatch(dated);
    expect(slotIn({ ...match, scheduledDate: undefined, scheduledStartTime: undefined, courtName: '' })).toMatch(open);
  });

  it('writes the day in the language of the message', () => {
    const slot = { scheduledDate: '2026-12-29', scheduledStartTime: '20:30' };
    const step = { happened: 'chat_begun', language: 'es-ES' } as const;
    const { kind: systemKind, text } = workflow.messageInMatch(step, { match: { ...match, ...slot }, isNew: true })!;
    expect(workflow.systemMessageView('pt-PT', { systemKind, text }).text).toMatch(
      /^Chat del partido creado\n[^]*Horario actual: mar, 29 dic · 20:30/,
    );
  });

  it('shows a substitute request with the rules in the language of the reader', () => {
    const step = { happened: 'substitute_requested', playerName: 'Ana Reis' } as const;
    const { kind: systemKind, text } = workflow.messageInMatch(step, { match })!;
    const view = workflow.systemMessageView('en-GB', { systemKind, text });
    const left = workflow.withdrawnPlayerMessage('en-GB', 'Ana Reis', 'Rui');
    expect(workflow.systemMessageView('pt-PT', { systemKind: left.kind, text: left.text }).text).toMatch(
      /^Substitute requested\n\nA substitute is needed for Ana Reis in this match\.\n\nO parceiro deve/,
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
