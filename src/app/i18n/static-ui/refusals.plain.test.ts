import { expect, it } from 'vitest';

import { validateResultScore } from '../../domain/matches/match-score.rules';
import { translateRefusal } from './refusals';

const usual = { setsPerMatch: 3, tieBreakEnabled: true, allowAllSetsAfterWinner: false };

it.each([
  ['', usual],
  ['6-4', usual],
  ['6-4 6-4 6-4', usual],
  ['6-4 6-4 6-4 6-4', usual],
  ['6-6', usual],
  ['6--1', usual],
  ['7-4', usual],
  ['7-4', { ...usual, tieBreakEnabled: false }],
  ['7-6', { ...usual, tieBreakEnabled: false }],
])('translates why the result "%s" is refused', (score, rules) => {
  const sets = score.split(' ').flatMap((set) => {
    const [, teamA, teamB] = /^(\d+)-(.+)$/.exec(set) ?? [];
    return teamA ? [{ teamA: Number(teamA), teamB: Number(teamB) }] : [];
  });
  const { error = '' } = validateResultScore(sets, rules);
  expect(translateRefusal(error, 'en-GB')).toMatch(/[a-z]/);
  expect(translateRefusal(error, 'es-ES')).toMatch(/[a-z]/);
});
