import { expect, it } from 'vitest';

import { matchChangeWrites } from '../../src/app/core/data/matches/match-change.writes';
import type { Match } from '../../src/app/core/data/matches/match.record';
import { withSubstituteRequest } from '../../src/app/domain/matches/match-changes.rules';
import { withApproval } from '../../src/app/domain/matches/result-changes.rules';
import type { Fields } from '../documents/values';
import { put, stepsOf } from './app-writes.fixture';
import { ids, merge, openJudges, type Person } from './rules.fixture';

const judges = openJudges();
const { club, division, waiting } = ids;
const now = new Date().toISOString();

/** As the app does it. */
async function may(uid: Person, change: (stored: Match) => Match): Promise<boolean> {
  const [step = []] = await stepsOf(judges.documents(), (store) =>
    matchChangeWrites(store).changeMatch(waiting, change),
  );
  return judges.may(uid, { write: (draft) => step.forEach((write) => put(draft, write)) });
}

async function pastTheApp(uid: Person, fields: Fields): Promise<void> {
  const question = merge(`matches/${waiting}`, fields);
  expect('write' in question && (await judges.does(uid, question.write))).toBe(true);
}

it.each<Fields>([{ submittedAt: 7 }, { resultPublishedByName: '' }, { resultPublishedChannelIds: ['x', 7] }])(
  'lets the others agree with a result that was entered in another form: %o',
  async (odd) => {
    await pastTheApp('ana', {
      status: 'submitted',
      score: [{ teamA: 6, teamB: 0 }],
      workflowMeta: { submittedByUserId: 'ana', submittedByName: 'Ana Reis', submittedAt: now, ...odd },
    });
    expect(await may('bruno', (stored) => withApproval(stored, 'bruno'))).toBe(true);
  },
);

it.each<Fields>([{ id: '' }, { requestedAt: 7 }, { scoringMode: 'x' }, { ballast: 'x' }])(
  'lets players look for a substitute beside a request in another form: %o',
  async (odd) => {
    const requestOf = (uid: string, name: string) => ({
      divisionId: division,
      matchId: waiting,
      replacedPlayerId: `${club}__player__${uid}`,
      replacedPlayerName: name,
      replacedPlayerUserId: uid,
    });
    const { divisionId: _, matchId: __, ...request } = requestOf('carla', 'Carla Pinto');
    await pastTheApp('carla', {
      substitutions: [{ id: 'r', status: 'requested', requestedAt: now, ...request, ...odd }],
    });
    expect(await may('ana', (stored) => withSubstituteRequest(stored, requestOf('ana', 'Ana Reis'), now))).toBe(true);
  },
);
