import { expect, it } from 'vitest';

import { matchChangeWrites } from '../../src/app/core/data/matches/match-change.writes';
import type { Match } from '../../src/app/core/data/matches/match.record';
import { withSubstituteRequest } from '../../src/app/domain/matches/match-changes.rules';
import { withApproval } from '../../src/app/domain/matches/result-changes.rules';
import { applyWrite } from '../documents/app-writes';
import type { Fields } from '../documents/values';
import { stepsOf } from './app-writes.fixture';
import { ids, merge, openRules, type Person } from './rules.fixture';

const rules = openRules();
const { club, division, waiting } = ids;
const now = new Date().toISOString();

/** Writes the change like the app. */
async function may(uid: Person, change: (stored: Match) => Match): Promise<boolean> {
  const [step = []] = await stepsOf(rules.documents(), (store) =>
    matchChangeWrites(store).changeMatch(waiting, change),
  );
  return rules.may(uid, { write: (draft) => step.forEach((write) => applyWrite(draft, write)) });
}

async function writeDirectly(uid: Person, fields: Fields): Promise<void> {
  const question = merge(`matches/${waiting}`, fields);
  expect('write' in question && (await rules.does(uid, question.write))).toBe(true);
}

it.each<Fields>([{ submittedAt: 7 }, { resultPublishedByName: '' }, { resultPublishedChannelIds: ['x', 7] }])(
  'accepts approvals of a result with unexpected values: %o',
  async (odd) => {
    await writeDirectly('ana', {
      status: 'submitted',
      score: [{ teamA: 6, teamB: 0 }],
      workflowMeta: { submittedByUserId: 'ana', submittedByName: 'Ana Reis', submittedAt: now, ...odd },
    });
    expect(await may('bruno', (stored) => withApproval(stored, 'bruno'))).toBe(true);
  },
);

it.each<Fields>([{ id: '' }, { requestedAt: 7 }, { scoringMode: 'x' }, { ballast: 'x' }])(
  'accepts a request for a substitute next to one with unexpected values: %o',
  async (odd) => {
    const requestOf = (uid: string, name: string) => ({
      divisionId: division,
      matchId: waiting,
      replacedPlayerId: `${club}__player__${uid}`,
      replacedPlayerName: name,
      replacedPlayerUserId: uid,
    });
    const { divisionId: _, matchId: __, ...request } = requestOf('carla', 'Carla Pinto');
    await writeDirectly('carla', {
      substitutions: [{ id: 'r', status: 'requested', requestedAt: now, ...request, ...odd }],
    });
    expect(await may('ana', (stored) => withSubstituteRequest(stored, requestOf('ana', 'Ana Reis'), now))).toBe(true);
  },
);
