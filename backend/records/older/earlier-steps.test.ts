import { expect, it } from 'vitest';

import type { ChatSystemMessageKind } from '../../../src/app/core/data/chat/chat-message-kind';
import type { ToldStep } from '../../../src/app/core/data/chat/told-step.record';
import { stepInText } from './earlier-steps.rules';

const score = [
  { teamA: 6, teamB: 4 },
  { teamA: 3, teamB: 6 },
];

it.each<[ChatSystemMessageKind, string, ToldStep | undefined]>([
  [
    'match_result_submitted',
    '✅ Resultado submetido\n\nAna Reis submeteu o resultado deste jogo.\n\nJogo: A / B vs C / D\nResultado: 6-4 / 3-6',
    { happened: 'result_submitted', playerName: 'Ana Reis', score },
  ],
  [
    'match_result_submitted',
    '✅ Resultado enviado\n\nAna envió el resultado de este partido.\n\nResultado: 6 – 4 · 3-6',
    { happened: 'result_submitted', playerName: 'Ana', score },
  ],
  [
    'match_result_submitted',
    '✅ Result submitted\n\nAna submitted the result for this match.\n\nResult: —',
    { happened: 'result_submitted', playerName: 'Ana' },
  ],
  [
    'match_result_confirmed',
    '✅ João Sá aceptó el resultado enviado.',
    { happened: 'result_approved', playerName: 'João Sá' },
  ],
  ['match_result_confirmed', '✅ Eva acepto el resultado enviado.', { happened: 'result_approved', playerName: 'Eva' }],
  [
    'match_result_confirmed',
    '✅ All players accepted the result. It is ready for admin validation.',
    { happened: 'result_approved_by_all' },
  ],
  [
    'match_result_confirmed',
    '❌ Result rejected\n\nRita rejected the submitted result.',
    { happened: 'result_rejected' },
  ],
  ['announcement', '❌ Resultado rechazado\n\nRita rechazó el resultado enviado.', { happened: 'result_rejected' }],
  ['announcement', '💬 Chat do jogo criado', undefined],
  ['match_finalized', '🏁 Jogo finalizado', { happened: 'result_final' }],
  [
    'reschedule_requested',
    '📅 Título\n\nAna pidió cambiar este partido.\n\nDatos técnicos: 2025-05-14 a las 19:00 – 20:30',
    { happened: 'schedule_requested', playerName: 'Ana', date: '2025-05-14', startTime: '19:00', endTime: '20:30' },
  ],
  [
    'match_rescheduled',
    '✅ Ana aceitou a alteração de calendário.',
    { happened: 'schedule_approved', playerName: 'Ana' },
  ],
  [
    'match_rescheduled',
    '✅ All players accepted the schedule change. The request is ready for admin validation.',
    { happened: 'schedule_approved_by_all' },
  ],
  [
    'match_rescheduled',
    '✅ Administrador de la Liga confirmó el cambio de calendario. Nueva programación: 1.',
    { happened: 'schedule_set' },
  ],
  ['match_rescheduled', '📅 Jogo reagendado', undefined],
  [
    'substitute_requested',
    '🙋 Substitute requested\n\nAna requested a substitute for this match.',
    { happened: 'substitute_requested', playerName: 'Ana' },
  ],
  [
    'substitute_assigned',
    '✅ Suplente añadido\n\nBruno añadió Gil Nunes como suplente de Ana Reis.\n\nGil Nunes fue añadido a este canal.',
    { happened: 'substitute_assigned', playerName: 'Ana Reis', substituteName: 'Gil Nunes' },
  ],
])('parses the text of an older %s: %s', (kind, text, step) => {
  expect(stepInText(kind, text)).toEqual(step);
});
