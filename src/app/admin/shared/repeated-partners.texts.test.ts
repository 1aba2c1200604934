import { expect, it } from 'vitest';

import { groupedBy, inParts } from '../../core/tools/lists';
import { rotateMembers } from '../../domain/matches/partner-rotation.rules';
import { repeatedPartners } from './repeated-partners.texts';

const sentenceOf = (playersPerDivision: number, roundsPerSeason: number, avoidRepeatedPartners = true) =>
  repeatedPartners({ playersPerDivision, roundsPerSeason, scheduling: { avoidRepeatedPartners } }, 'pt-PT');

it.each([
  [4, 7, true, '3 ou 4 vezes com cada um. Com 3 jornadas,'],
  [8, 8, true, '4 vezes com cada um. Com 7 jornadas,'],
  [8, 7, false, '3 ou 4 vezes com cada um. Com “Evitar repetir duplas”'],
])('warns about %d players in %d rounds (avoiding repeated partners: %s)', (players, rounds, isAvoided, part) =>
  expect(sentenceOf(players, rounds, isAvoided)).toContain(part),
);

it.each([
  [4, 3, true],
  [8, 7, true],
  [4, 2, false],
  [6, 9, true],
])('says nothing about %d players in %d rounds (avoiding repeated partners: %s)', (players, rounds, isAvoided) =>
  expect(sentenceOf(players, rounds, isAvoided)).toBe(''),
);

it.each([
  [4, 7],
  [8, 8],
  [12, 13],
])('counts the partners of %d players in %d rounds like the calendar', (players, rounds) => {
  const members = Array.from({ length: players }, (_, index) => index);
  const partners = Array.from({ length: rounds }, (_, round) =>
    inParts(rotateMembers(members, round), 2)
      .find((pair) => pair.includes(0))!
      .find((member) => member !== 0)!,
  );
  const times = [...groupedBy(partners, (partner) => partner).values()].map(({ length }) => length).sort();
  expect(sentenceOf(players, rounds)).toContain(`${[...new Set(times)].join(' ou ')} vezes`);
  expect(times).toHaveLength(2);
});
