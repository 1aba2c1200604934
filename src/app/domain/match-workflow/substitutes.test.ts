import { hook } from '../../../testing/backend-hooks';
import { openDevice, roundId, storedFields } from '../../../testing/match-people';
import { openWorld } from '../../../testing/open-world';
import { mapMatch } from '../../core/data/matches/match.record';

openWorld();

it('an absent player asks for a substitute, whom only the partner can choose', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const matchId = `${roundId}-match-1`;
  const [ana, bruno, carla] = await Promise.all([openDevice('ana'), openDevice('bruno'), openDevice('carla')]);
  await ana.askForSubstitute(ana.see(matchId));
  await expect(bruno.nameSubstitute(bruno.see(matchId), 'ana')).rejects.toThrow();
  await carla.nameSubstitute(carla.see(matchId), 'ana');
  expect(await storedFields(`matches/${matchId}`)).toMatchObject({
    substitutions: [{ status: 'assigned', replacedPlayerUserId: 'ana', substitutePlayerUserId: 'eva' }],
    playerUserIds: ['ana', 'carla', 'bruno', 'duarte', 'eva'],
  });
});

it('request and choice can be undone until there is a result, and a final result ends an open request', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const matchId = `${roundId}-match-1`;
  const channel = `chats/liga-de-verao__match__${matchId}`;
  const [ana, carla, rita] = await Promise.all([openDevice('ana'), openDevice('carla'), openDevice('rita')]);
  const latest = async (device: typeof ana) => {
    const stored = mapMatch(matchId, await storedFields(`matches/${matchId}`));
    return { ...device.see(matchId), substitutions: stored.substitutions };
  };
  const statuses = async () => (await latest(ana)).substitutions?.map(({ status }) => status);

  await ana.askForSubstitute(ana.see(matchId));
  await ana.withdrawRequest(await latest(ana));
  expect(await statuses()).toEqual(['cancelled']);
  await ana.askForSubstitute(ana.see(matchId));
  const asked = await latest(ana);
  await carla.nameSubstitute(carla.see(matchId), 'ana');
  await hook('PUT', `documents/${channel}`, { ...(await storedFields(channel)), allowedUserIds: ['eva'] });
  // Ana's device does not show yet that Carla has chosen a substitute.
  await expect(ana.withdrawRequest(asked)).rejects.toThrow('Este jogo mudou entretanto.');

  await carla.releaseSubstitute(await latest(carla));
  expect(await statuses()).toEqual(['requested']);
  expect(await storedFields(`matches/${matchId}`)).toMatchObject({
    playerUserIds: ['ana', 'carla', 'bruno', 'duarte'],
  });
  expect(await storedFields(channel)).toMatchObject({ allowedUserIds: [] });

  await ana.submit(ana.see(matchId), 2);
  expect(await statuses()).toEqual(['requested']);
  await rita.validate({ ...rita.see(matchId), ...mapMatch(matchId, await storedFields(`matches/${matchId}`)) });
  expect(await statuses()).toEqual(['cancelled']);
});
