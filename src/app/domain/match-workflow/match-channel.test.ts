import { hook } from '../../../testing/backend-hooks';
import { cardIdOf, divisionId, leagueId, openDevice, roundId, storedFields } from '../../../testing/match-people';
import { openWorld } from '../../../testing/open-world';

openWorld();

it('adds a player who joined the match after its channel was created', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const id = `${roundId}-match-1`;
  const bruno = await openDevice('bruno');
  await bruno.begin(bruno.see(id));

  const place = `divisionMembers/${leagueId}-season-1-division-2-eva`;
  await hook('PUT', `documents/${place}`, { ...(await storedFields(place)), divisionId });
  const { people, playerUserIds, teamB, ...match } = await storedFields(`matches/${id}`);
  expect([people, playerUserIds]).toEqual([expect.anything(), ['ana', 'carla', 'bruno', 'duarte']]);
  const withEva = { ...(teamB as object), player2Name: 'Eva Couto', player2Id: cardIdOf('eva') };
  await hook('PUT', `documents/matches/${id}`, { ...match, teamB: withEva });

  const eva = await openDevice('eva');
  await eva.begin(eva.see(id));
  expect(await storedFields(`chats/${leagueId}__match__${id}`)).toMatchObject({
    participantUserIds: expect.arrayContaining(['ana', 'bruno', 'carla', 'eva']),
    messageCount: 1,
  });
});

it('uses the current name of a player in a new channel, not that of the card they took over', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const id = `${roundId}-match-1`;
  const { people, playerIds, playerUserIds, teamA, ...match } = await storedFields(`matches/${id}`);
  expect([people, playerIds, playerUserIds]).not.toContain(undefined);
  const drawnUp = { ...(teamA as object), player1Name: 'Player 12' };
  await hook('PUT', `documents/matches/${id}`, { ...match, teamA: drawnUp });
  const bruno = await openDevice('bruno');
  await bruno.begin(bruno.see(id));
  const { participantNames } = await storedFields(`chats/${leagueId}__match__${id}`);
  expect(participantNames).toContain('Ana Reis');
  expect(participantNames).not.toContain('Player 12');
});
