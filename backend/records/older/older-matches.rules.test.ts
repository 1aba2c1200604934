import { expect, it } from 'vitest';

import { mapMatch } from '../../../src/app/core/data/matches/match.record';
import { playersOf } from '../../../src/app/core/names/match-seats.rules';
import { withPlayerIds, type OlderPlace } from './older-matches.rules';

const seat = (clubPlayerId: string, displayName: string, more: Partial<OlderPlace> = {}): OlderPlace => ({
  clubPlayerId,
  displayName,
  ...more,
});
const stored = (names: string, more: object = {}) => {
  const [a1, a2, b1, b2] = names.split(', ');
  const teams = { teamA: { player1Name: a1, player2Name: a2 }, teamB: { player1Name: b1, player2Name: b2 } };
  return mapMatch('m', { ...teams, scheduledDate: '2026-05-09', ...more });
};
const idsIn = (match: ReturnType<typeof stored>, places: readonly OlderPlace[]) =>
  playersOf(withPlayerIds(match, places))
    .map(({ id }) => id)
    .join();

it.each<[string, string, readonly OlderPlace[], string]>([
  ['by name', 'Ana, joao  sá, Eva, Zé', [seat('1', 'João Sá'), seat('2', 'Ana')], '2,1,name:eva,name:ze'],
  [
    'once each, if two have the same name',
    'Ana, Ana, Eva, Zé',
    [seat('1', 'Ana'), seat('2', 'Ana')],
    '1,2,name:eva,name:ze',
  ],
  [
    'by a former name, but not a player who took it later',
    'Ana, Rui, Eva, Zé',
    [seat('new', 'Ana', { formerNames: ['Bia'] }), seat('old', 'Ana Luz', { formerNames: ['Ana'] })],
    'old,name:rui,name:eva,name:ze',
  ],
  [
    'by name, but not a player who joined after the match',
    'Ana, Rui, Eva, Zé',
    [seat('late', 'Ana', { createdAt: '2026-06-01T10:00:00.000Z' }), seat('there', 'Ana')],
    'there,name:rui,name:eva,name:ze',
  ],
  [
    'by nickname, unless it is the name of another player',
    'Lena, Eva, Rui, Zé',
    [seat('1', 'Gil', { nickname: 'Eva' }), seat('2', 'Eva'), seat('3', 'Helena', { nickname: 'Lena' })],
    '3,2,name:rui,name:ze',
  ],
])('finds the players of an old match %s', (_, names, places, expected) => {
  expect(idsIn(stored(names), places)).toBe(expected);
});

it('prefers the account that is stored in the match', () => {
  const places = [seat('1', 'Ana', { userId: 'ana-1' }), seat('2', 'Ana', { userId: 'ana-2' })];
  expect(idsIn(stored('Ana, Rui, Eva, Zé', { playerUserIds: ['ana-2'] }), places)).toMatch(/^2,/);
});

it('finds replaced players, and the substitute of a substitute', () => {
  const one = (replacedPlayerName: string, substitutePlayerName: string, substitutePlayerUserId: string) => ({
    ...{ id: replacedPlayerName, status: 'assigned', requestedAt: '2026-05-01T10:00:00.000Z' },
    ...{ replacedPlayerName, substitutePlayerName, substitutePlayerUserId },
  });
  const match = stored('Ana, Rui, Eva, Zé', { substitutions: [one('ana', 'Gil', 'gil'), one('Gil', 'Bia', 'bia')] });
  const { substitutions } = withPlayerIds(match, [seat('1', 'Ana'), seat('9', 'Bia', { userId: 'bia' })]);
  expect(substitutions).toMatchObject([
    { replacedPlayerId: '1', substitutePlayerId: 'gil' },
    { replacedPlayerId: 'gil', substitutePlayerId: '9' },
  ]);
});
