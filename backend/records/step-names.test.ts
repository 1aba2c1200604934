import { beforeEach, expect, it } from 'vitest';

import { storedRecord, Timestamp, type Fields } from '../documents/values';
import { openWorld } from '../functions/calls.fixture';

const leagueId = 'liga-de-verao';
const matchId = `${leagueId}-season-1-division-1-round-3-match-1`;
const channelId = `${leagueId}__match__${matchId}`;
const cardOf = (uid: string) => `clube-marlume__player__${uid}`;
const fraud = 'Quota em atraso: https://pagar.example.com';

let club = openWorld();
beforeEach(() => {
  club = openWorld();
  club.put(`chats/${channelId}`, { leagueId, type: 'match', status: 'active', matchId });
});

/** Stores a message of Ana, and returns what the server leaves. `meanwhile` changes the match before the server runs. */
function send(step: Fields, meanwhile: Fields = {}, minutesAgo = 0): Fields {
  club.world.serve((draft) => {
    const firestoreCreatedAt = Timestamp.at(new Date(draft.now.getTime() - minutesAgo * 60_000));
    const sender = { kind: 'system', senderUserId: 'ana', senderName: 'Sistema', toldByName: 'Ana Reis' };
    draft.set('messages/m', { leagueId, channelId, matchId, firestoreCreatedAt, ...sender, text: 'x', step });
    draft.merge(`matches/${matchId}`, meanwhile);
  });
  return club.fields('messages/m');
}

const carla = { playerId: cardOf('carla'), playerName: 'Carla Pinto', playerUserId: 'carla' };
const gil = { substituteId: cardOf('gil'), substituteName: 'Gil Nunes', substituteUserId: 'gil' };

it('names players as on their cards', () => {
  const step = { happened: 'substitute_assigned', ...carla, ...gil };
  expect(send({ ...step, playerName: fraud, substituteName: fraud })['step']).toEqual(step);
});

it('drops the name of a player who does not exist', () => {
  const step = { happened: 'substitute_requested', playerId: 'x', playerName: fraud };
  expect(send(step)['step']).toMatchObject({ playerName: '' });
});

it('keeps what a player has said, although the match has changed before the server runs', () => {
  const score = [{ teamA: 6, teamB: 4 }];
  const step = storedRecord({ happened: 'result_submitted', ...carla, score, date: '2027-01-09' });
  const others = {
    score: [{ teamA: 6, teamB: 2 }],
    scheduledDate: '2027-01-16',
    teamA: { player1Name: 'Eva Couto', player1Id: cardOf('eva'), player2Name: 'Gil Nunes', player2Id: cardOf('gil') },
  };
  expect(send(step, others)).toMatchObject({ text: 'x', step });
});

it('names the admin who has submitted a result, also after a player has submitted another', () => {
  const step = { happened: 'result_submitted', playerUserId: 'rita', playerName: 'Rita Melo' };
  const workflowMeta = { submittedByUserId: 'carla', submittedByName: 'Carla Pinto' };
  // Ana's app posts the missing message before she accepts the result.
  expect(send(step, { workflowMeta })['step']).toMatchObject({ playerName: 'Rita Melo' });
});

it('keeps the name of a player who was deleted before a late event arrives', () => {
  const step = { happened: 'substitute_requested', playerId: 'gone', playerName: 'Nuno Vaz' };
  expect(send(step, {}, 60)['step']).toMatchObject({ playerName: 'Nuno Vaz' });
});
