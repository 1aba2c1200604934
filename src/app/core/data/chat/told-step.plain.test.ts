import { mapChatMessage } from './chat-message.record';

it('reads the step of a match only from system messages', () => {
  const step = { happened: 'result_approved', about: '2026-02-03T20:00:00.000Z', date: 3, score: 'none' };
  expect(mapChatMessage('m', { kind: 'system', step }).step).toEqual({
    happened: 'result_approved',
    about: '2026-02-03T20:00:00.000Z',
  });
  expect(mapChatMessage('m', { step }).step).toBeUndefined();
});
