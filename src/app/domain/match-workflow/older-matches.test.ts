/*
 * Runs match steps against a test backend on matches rewritten to an older stored shape. Each test
 * resets the data, overwrites one match document and lets players act from their own devices. It
 * then checks the stored document, so a step must both work and be saved. The steps build on each
 * other and must stay in order.
 */
import { hook } from '../../../testing/backend-hooks';
import { openDevice, roundId, storedFields } from '../../../testing/match-people';
import { openWorld } from '../../../testing/open-world';
import { mapMatch } from '../../core/data/matches/match.record';

openWorld();

const matchId = `${roundId}-match-1`;
const path = `matches/${matchId}`;
const byName = {
  teamA: { player1Name: 'Ana Reis', player2Name: 'Carla Pinto' },
  teamB: { player1Name: 'Bruno Sá', player2Name: 'Zé de Fora' },
};

it.each<[string, object]>([
  ['only their names', byName],
  ['their names and one account', { ...byName, teamA: { ...byName.teamA, player1UserId: 'ana' } }],
])('players of an older match, stored with %s, can take all steps', async (_, teams) => {
  await hook('POST', 'reset', { seed: 'clube' });
  // The three people fields are dropped by name and everything else is kept, so the steps must
  // find the players from `teams` alone.
  const { people: __, playerIds: ___, playerUserIds: ____, ...match } = await storedFields(path);
  await hook('PUT', `documents/${path}`, { ...match, ...teams });
  const [ana, bruno, carla] = await Promise.all([openDevice('ana'), openDevice('bruno'), openDevice('carla')]);
  // Storage is read again on each call, so every step that receives `now()` acts on the result of
  // the step before it.
  const now = async () => mapMatch(matchId, await storedFields(path));
  const requests = async () => (await now()).substitutions?.map(({ status }) => status);

  await ana.askForDate(ana.see(matchId));
  expect((await now()).rescheduleMeta).toMatchObject({ status: 'requested', proposedScheduledDate: '2031-01-01' });
  await ana.keepDate(await now());
  expect((await now()).rescheduleMeta).toMatchObject({ status: 'rejected' });

  await ana.askForSubstitute(ana.see(matchId));
  await ana.withdrawRequest(await now());
  expect(await requests()).toEqual(['cancelled']);
  // The second request takes the place of the cancelled one: the list below is `['assigned']`, not
  // `['cancelled', 'assigned']`.
  await ana.askForSubstitute(ana.see(matchId));
  await carla.nameSubstitute(await now(), 'ana');
  expect(await requests()).toEqual(['assigned']);
  await carla.releaseSubstitute(await now());
  await ana.withdrawRequest(await now());

  await bruno.submit(await now(), 3);
  await ana.accept(await now());
  await carla.accept(await now());
  // Bruno submitted, so he is not among the approvers, and two approvals still leave the match
  // `submitted`.
  expect(await now()).toMatchObject({ status: 'submitted', workflowMeta: { approvedByUserIds: ['ana', 'carla'] } });
  expect(await storedFields(path)).toMatchObject(teams);
});

it('a partner can answer an older substitute request without a player id', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const request = {
    ...{ id: 'r', status: 'requested', requestedAt: '2026-05-01T10:00:00.000Z' },
    ...{ replacedPlayerName: 'Ana Reis', replacedPlayerUserId: 'ana', scoringMode: 'replaced_player_zero_points' },
  };
  await hook('PUT', `documents/${path}`, { ...(await storedFields(path)), ...byName, substitutions: [request] });
  const carla = await openDevice('carla');
  await carla.nameSubstitute(carla.see(matchId), 'ana');
  // The same id `r` shows that the stored request was answered, not a new one added.
  expect(await storedFields(path)).toMatchObject({ substitutions: [{ id: 'r', substitutePlayerUserId: 'eva' }] });
});
