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

/** Stores a message of Ana as the newest in its channel, and returns what the server leaves. */
function send(id: string, fields: Fields): Fields {
  const channel = `chats/${(fields['channelId'] as string | undefined) ?? channelId}`;
  club.world.serve((draft) => {
    const firestoreCreatedAt = Timestamp.at(draft.now);
    const message = { ...{ leagueId, channelId, matchId, kind: 'system', firestoreCreatedAt }, ...sender, ...fields };
    draft.set(`messages/${id}`, message);
    draft.merge(channel, { lastMessageId: id, lastMessageText: fields['text']! });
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

it('changes no text when the event arrives hours later, because the match has changed since', () => {
  const step = { happened: 'chat_begun', language: 'pt-PT' };
  const firestoreCreatedAt = Timestamp.at(new Date(Date.now() - 3_600_000));
  const text = 'Chat do jogo criado\n\nMarcação atual: 2026-12-01';
  expect(send('m', { systemKind: 'announcement', step, text, firestoreCreatedAt })).toMatchObject({ text });
});
