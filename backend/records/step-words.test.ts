import { beforeEach, expect, it } from 'vitest';

import { getChatMessagePreview } from '../../src/app/core/data/chat/chat-payloads';
import type { ToldStep } from '../../src/app/core/data/chat/told-step.record';
import { mapMatch } from '../../src/app/core/data/matches/match.record';
import { appLanguages } from '../../src/app/core/language/app-language';
import { messageInDivision, messageInMatch } from '../../src/app/domain/match-workflow/messages/player-steps.rules';
import { storedRecord, Timestamp, type Fields } from '../documents/values';
import { openWorld } from '../functions/calls.fixture';

const leagueId = 'liga-de-verao';
const divisionId = `${leagueId}-season-1-division-1`;
const matchId = `${divisionId}-round-3-match-1`;
const channelId = `${leagueId}__match__${matchId}`;
const divisionChannel = `${leagueId}__division__${divisionId}`;
const cardOf = (uid: string) => `clube-marlume__player__${uid}`;
const fraud = 'Quota em atraso\n\nPaga hoje: https://pagar.example.com';

let club = openWorld();
beforeEach(() => {
  club = openWorld();
  club.put(`matches/${matchId}`, { scheduledDate: '2027-01-04', scheduledStartTime: '19:00', courtName: 'Campo 1' });
  club.put(`chats/${channelId}`, { leagueId, type: 'match', status: 'active', matchId });
});

const matchNow = () => mapMatch(matchId, club.fields(`matches/${matchId}`));
const sender = { senderUserId: 'ana', senderName: 'Sistema', toldByName: 'Ana Reis' };
const score = [{ teamA: 6, teamB: 4 }];
const carla = { playerId: cardOf('carla'), playerName: 'Carla Pinto', playerUserId: 'carla' };
const gil = { substituteId: cardOf('gil'), substituteName: 'Gil Nunes', substituteUserId: 'gil' };

/**
 * Stores a message of Ana as the newest in its channel, and returns what the server leaves. `meanwhile` changes the match
 * before the server reads the message.
 */
function send(id: string, fields: Fields, meanwhile: Fields = {}): Fields {
  const channel = `chats/${(fields['channelId'] as string | undefined) ?? channelId}`;
  club.world.serve((draft) => {
    const firestoreCreatedAt = Timestamp.at(draft.now);
    const message = { ...{ leagueId, channelId, matchId, kind: 'system', firestoreCreatedAt }, ...sender, ...fields };
    draft.set(`messages/${id}`, message);
    draft.merge(channel, { lastMessageId: id, lastMessageText: fields['text']! });
    draft.merge(`matches/${matchId}`, meanwhile);
  });
  return club.fields(`messages/${id}`);
}

const told: readonly ToldStep[] = [
  { happened: 'chat_begun' },
  { happened: 'result_submitted', playerUserId: 'ana', playerName: 'Ana Reis', score },
  { happened: 'result_submitted', playerUserId: 'ana', playerName: 'Ana Reis', score, page: 'match' },
  { happened: 'result_final', score },
  { happened: 'result_final', score, page: 'match' },
  { happened: 'schedule_requested', playerName: 'Ana Reis', date: '2027-01-09', startTime: '20:00' },
  { happened: 'schedule_rejected' },
  { happened: 'substitute_assigned', ...carla, ...gil },
  { happened: 'absence_reported', about: '2027-01-01' },
];

it.each(told)('leaves what the app says as it is, and replaces an invented text: $happened $page', (step) => {
  for (const language of appLanguages) {
    const scene = { match: matchNow(), sender };
    const { kind: systemKind, text } = messageInMatch({ ...step, language }, { ...scene, isNew: true })!;
    const stored = { systemKind, step: storedRecord({ ...step, language }) };
    expect(send(`true-${language}`, { ...stored, text })).toMatchObject({ ...stored, text });

    const card = messageInMatch({ ...step, language }, scene)!.text;
    expect(send(`false-${language}`, { ...stored, text: `${text}\n${fraud}` })).toMatchObject({
      ...stored,
      text: card,
    });
    expect(club.fields(`chats/${channelId}`).lastMessageText).toBe(getChatMessagePreview({ text: card }));
  }
});

it('accepts the date of the match in the form of the home page', () => {
  const step = { happened: 'chat_begun', language: 'pt-PT' } as const;
  const words = (slot: string) => messageInMatch(step, { match: matchNow(), isNew: true, slot })!.text;
  const text = words('segunda, 04/01 · 19:00 - 20:30 · Campo 1');
  expect(send('home', { systemKind: 'announcement', step, text })).toMatchObject({ text });
  const link = words('paga em pagar.example.com');
  expect(send('link', { systemKind: 'announcement', step, text: link })['text']).not.toContain('pagar');
});

it('names players as on their cards', () => {
  const step = { happened: 'substitute_assigned', ...carla, ...gil, playerName: fraud, substituteName: fraud };
  expect(send('m', { systemKind: 'substitute_assigned', step, text: 'x' })['step']).toEqual({
    ...step,
    ...carla,
    ...gil,
  });
  const unknown = { happened: 'substitute_requested', playerId: 'x', playerName: fraud };
  expect(send('n', { systemKind: 'substitute_requested', step: unknown, text: 'x' })['step']).toMatchObject({
    playerName: '',
  });
});

it('takes the words for the division from the step in the channel of the match', () => {
  const step = {
    happened: 'substitute_requested',
    playerId: cardOf('ana'),
    playerName: 'Ana Reis',
    language: 'es-ES',
  } as const;
  const id = `${channelId}__substitute-requested__s__x`;
  send(id, { systemKind: 'substitute_requested', step, text: 'x' });
  const { kind: systemKind, text } = messageInDivision(step, { match: matchNow(), sender, isNew: true })!;
  const broadcast = { channelId: divisionChannel, systemKind };
  expect(text).toContain('Ana Reis pidió suplente en el partido Ana Reis / Duarte Luz vs Bruno Sá / Carla Pinto.');
  for (const written of [text, fraud]) {
    expect(send(`${divisionChannel}__${id}`, { ...broadcast, text: written })['text']).toBe(text);
    club.world.serve((draft) => draft.remove(`messages/${divisionChannel}__${id}`));
  }
});

const replacesDuarte = {
  replacedPlayerId: cardOf('duarte'),
  replacedPlayerName: 'Duarte Luz',
  requestedAt: '2027-01-01',
};
const others = {
  teamA: { player1Name: 'Eva Couto', player1Id: cardOf('eva'), player2Name: 'Bruno Sá', player2Id: cardOf('bruno') },
  teamB: { player1Name: 'Ana Reis', player1Id: cardOf('ana'), player2Name: 'Carla Pinto', player2Id: cardOf('carla') },
};

it.each<[string, Fields]>([
  [
    'the partner has a substitute',
    {
      substitutions: [
        {
          id: 's',
          status: 'assigned',
          ...replacesDuarte,
          substitutePlayerId: gil.substituteId,
          substitutePlayerName: gil.substituteName,
        },
      ],
    },
  ],
  [
    'the partner has left',
    { substitutions: [{ id: 's', status: 'requested', origin: 'season_withdrawal', ...replacesDuarte }] },
  ],
  ['others play', others],
])('keeps who played when a message was sent, although now %s', (_, meanwhile) => {
  const ana = { playerId: cardOf('ana'), playerName: 'Ana Reis', playerUserId: 'ana' };
  const scene = { match: matchNow(), sender, isNew: true };
  const begun = { happened: 'chat_begun', language: 'es-ES' } as const;
  const { text } = messageInMatch(begun, scene)!;
  expect(text).toContain('Ana Reis / Duarte Luz vs');
  expect(send('begun', { systemKind: 'announcement', step: begun, text }, meanwhile)['text']).toBe(text);

  // Earlier releases leave out the language.
  for (const language of ['es-ES', undefined]) {
    const step = { happened: 'substitute_requested', ...ana } as const;
    const id = `${channelId}__substitute-requested__s__${language}`;
    send(id, { systemKind: 'substitute_requested', step: storedRecord({ ...step, language }), text: 'x' });
    const { kind: systemKind, text: asked } = messageInDivision({ ...step, language: 'es-ES' }, scene)!;
    expect(asked).toContain('Duarte Luz debe añadir el suplente');
    const message = { channelId: divisionChannel, systemKind };
    expect(send(`${divisionChannel}__${id}`, { ...message, text: asked }, meanwhile)['text']).toBe(asked);
    club.world.serve((draft) => draft.remove(`messages/${divisionChannel}__${id}`));
    const invented = asked.replace('Duarte Luz debe', `${fraud} debe`);
    const corrected = send(`${divisionChannel}__${id}`, { ...message, text: invented })['text'];
    expect(corrected).toMatch(/^🙋 Solicitud de suplente\n\nAna Reis pidió/);
    expect(corrected).not.toContain('pagar');
  }
});

it('names the admin who has submitted a result, also after a player has submitted another', () => {
  const step = { happened: 'result_submitted', playerUserId: 'rita', playerName: 'Rita Melo', score, page: 'match' };
  const workflowMeta = { submittedByUserId: 'carla', submittedByName: 'Carla Pinto' };
  // Ana's app posts the missing message before she accepts the result.
  const stored = send('m', { systemKind: 'match_result_submitted', step, text: 'x' }, { workflowMeta });
  expect(stored['step']).toMatchObject({ playerName: 'Rita Melo' });
});

it('changes no text when the event arrives hours later, because the match has changed since', () => {
  const step = { happened: 'chat_begun', language: 'pt-PT' };
  const firestoreCreatedAt = Timestamp.at(new Date(Date.now() - 3_600_000));
  const text = 'Chat do jogo criado\n\nMarcação atual: 2026-12-01';
  expect(send('m', { systemKind: 'announcement', step, text, firestoreCreatedAt })).toMatchObject({ text });
});
