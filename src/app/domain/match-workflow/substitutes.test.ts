import { hook } from '../../../testing/backend-hooks';
import { openDevice, roundId, storedFields } from '../../../testing/match-people';
import { openWorld } from '../../../testing/open-world';

openWorld();

it('who stays away asks for a substitute, and only the partner names one', async () => {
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
}, 60_000);
