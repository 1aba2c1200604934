import { canUsePartnerRotation, rotatePartners } from './partner-rotation.rules';

describe('partner rotation', () => {
  it.each([
    [8, 7, true],
    [8, 8, false],
    [8, 0, false],
    [12, 11, true],
    [6, 3, false],
    [4, 3, true],
    [8.9, 7.9, true],
    [-8, 1, false],
  ])('of %d players over %d rounds: %s', (players, rounds, possible) => {
    expect(canUsePartnerRotation(players, rounds)).toBe(possible);
  });

  it.each([
    [0, '18273645'],
    [1, '17862534'],
    [4, '14536278'],
    [6, '12384756'],
    [7, '18273645'],
    [-1, '12384756'],
  ])('orders the players of round index %d', (round, order) => {
    expect(rotatePartners([...'12345678'], round).join('')).toBe(order);
  });

  it('does not rotate players who do not fill all courts', () => {
    expect(rotatePartners([...'123456'], 2).join('')).toBe('123456');
  });

  it.each([8, 12])('makes each of %d players the partner of every other one, once', (count) => {
    const players = Array.from({ length: count }, (_, index) => index);
    const pairs = players.slice(1).flatMap((_, round) => {
      const order = rotatePartners(players, round);
      return players
        .filter((place) => place % 2 === 0)
        .map((place) =>
          order
            .slice(place, place + 2)
            .sort()
            .join('+'),
        );
    });
    expect(pairs).toHaveLength((count * (count - 1)) / 2);
    expect(new Set(pairs).size).toBe(pairs.length);
  });
});
