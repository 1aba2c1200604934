import { hook } from '../../../testing/backend-hooks';
import {
  leagueId,
  openDevice,
  roundId,
  storedFields,
  storedMessages,
  type Device,
  type StoredMessage,
} from '../../../testing/match-people';
import { refusals, type RefusalCode } from '../../../testing/refusals';
import { breakableLines, type Cut } from '../../../testing/slow-lines';
import { openWorld } from '../../../testing/open-world';
import { CodedError } from '../../core/connection/failure.rules';
import { failureText } from '../../core/connection/failure-text';
import { clock } from '../../core/tools/clock';
import type { Match } from '../../core/data/matches/match.record';

openWorld();

interface Action {
  readonly by: 'ana' | 'bruno' | 'rita';
  readonly act: (device: Device, match: Match) => Promise<Match>;
  readonly on?: 'submitted';
  /** Expected fields of the match afterwards. */
  readonly stores: object;
  /** Expected steps in the channel, each once. */
  readonly posts: readonly string[];
}

const score = [
  { teamA: 6, teamB: 4 },
  { teamA: 6, teamB: 4 },
];
const actions: Readonly<Record<string, Action>> = {
  'a result': {
    by: 'ana',
    act: (ana, match) => ana.submit(match, 4),
    stores: { status: 'submitted', score, workflowMeta: { submittedByUserId: 'ana' } },
    posts: ['begun', 'submitted'],
  },
  'an acceptance': {
    by: 'bruno',
    on: 'submitted',
    act: (bruno, match) => bruno.accept(match),
    stores: { status: 'submitted', workflowMeta: { approvedByUserIds: ['bruno'] } },
    posts: ['begun', 'submitted', 'approved'],
  },
  'a rejection': {
    by: 'rita',
    on: 'submitted',
    act: (rita, match) => rita.reject(match),
    stores: { status: 'conflict', workflowMeta: { conflictMarkedByUserId: 'rita', conflictReason: 'Errado' } },
    posts: ['begun', 'rejected'],
  },
  'a validation': {
    by: 'rita',
    on: 'submitted',
    act: (rita, match) => rita.validate(match),
    stores: { status: 'final', score, workflowMeta: { finalizedByUserId: 'rita' } },
    posts: [],
  },
  'a door code': {
    by: 'rita',
    act: (rita, match) => rita.setDoorCode(match),
    stores: { entryCode: '4711' },
    posts: [],
  },
  'a date': { by: 'rita', act: (rita, match) => rita.move(match), stores: { scheduledDate: '2030-01-01' }, posts: [] },
  'a substitute': {
    by: 'ana',
    act: (ana, match) => ana.askForSubstitute(match),
    stores: { substitutions: [{ replacedPlayerName: 'Ana Reis', status: 'requested' }] },
    posts: ['begun', 'substitute-requested'],
  },
};
const workflowMeta = {
  submittedByName: 'Ana Reis',
  submittedByUserId: 'ana',
  submittedAt: '2026-01-01T20:00:00.000Z',
};
const matchIdOf = (place: number) => `${roundId}-match-${place + 2}`;
const channelIdOf = (place: number) => `${leagueId}__match__${matchIdOf(place)}`;

/** The steps that are posted in a match's channel. */
const stepsPostedIn = (messages: readonly StoredMessage[], channelId: string) =>
  messages
    .filter(({ data }) => data['channelId'] === channelId)
    .map(({ id }) => id.slice(channelId.length + 2).split('__')[0]);

const cuts: readonly (Cut | RefusalCode)[] = ['before', 'during', 'after', ...refusals.map(({ code }) => code)];
const rows = Object.entries(actions).flatMap(([name, action]) => cuts.map((cut) => ({ name, action, cut })));

afterEach(() => vi.restoreAllMocks());

it('stores and posts each step once, after lost connections and errors', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const match = await storedFields(`matches/${roundId}-match-1`);
  for (const [place, { action }] of rows.entries()) {
    const submitted = action.on && { status: 'submitted', score, workflowMeta };
    await hook('PUT', `documents/matches/${matchIdOf(place)}`, { ...match, ...submitted, id: matchIdOf(place) });
  }
  const [ana, bruno, rita] = await Promise.all([openDevice('ana'), openDevice('bruno'), openDevice('rita')]);
  const devices = { ana, bruno, rita };
  const attempt = ({ by, act }: Action, place: number) => act(devices[by], devices[by].see(matchIdOf(place)));

  // The SDK logs each lost response.
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
  const lines = breakableLines();
  rows.forEach(({ cut }, place) => lines.cut(matchIdOf(place), cut));
  const outcomes = await Promise.allSettled(rows.map(({ action }, place) => attempt(action, place)));
  const late = failureText(new CodedError('deadline-exceeded'));
  for (const [place, { name, action, cut }] of rows.entries()) {
    const outcome = outcomes[place]!;
    const reported = outcome.status === 'rejected' ? failureText(outcome.reason) : 'stored';
    const reason = refusals.find(({ code }) => code === cut)?.reason ?? (cut === 'after' ? 'stored' : 'Sem ligação');
    // The app retries for a while: on a busy machine, the step can time out first.
    if (cut === 'after' || reported !== late) expect(reported, `${name}, ${cut}`).toContain(reason);
    if (cut === 'during' || cut === 'after') continue;
    expect(devices[action.by].see(matchIdOf(place)).status, `${name}, ${cut}`).toBe(action.on ?? 'scheduled');
  }

  lines.mend();
  // Each user repeats one step after the other. All at once would take too long on a busy machine.
  const repeatAll = async (user: string) => {
    for (const [place, { action, cut }] of rows.entries()) {
      if (action.by === user && cut !== 'after') await attempt(action, place);
    }
  };
  await Promise.all(Object.keys(devices).map(repeatAll));
  const messages = await storedMessages();
  for (const [place, { name, action, cut }] of rows.entries()) {
    const end = `${name}, ${cut}`;
    expect(await storedFields(`matches/${matchIdOf(place)}`), end).toMatchObject(action.stores);
    expect(stepsPostedIn(messages, channelIdOf(place)), end).toEqual(action.posts);
  }
});

it('the next player closes a channel that the last approval has left open', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const match = await storedFields(`matches/${roundId}-match-1`);
  const [id, channelId] = [matchIdOf(0), channelIdOf(0)];
  const agreed = { ...workflowMeta, approvedByUserIds: ['bruno', 'duarte'] };
  await hook('PUT', `documents/matches/${id}`, { ...match, status: 'submitted', score, workflowMeta: agreed, id });
  const [carla, duarte] = await Promise.all([openDevice('carla'), openDevice('duarte')]);

  vi.spyOn(console, 'error').mockReturnValue();
  const lines = breakableLines();
  lines.cut(id, 'after');
  const settled = await carla.settle(carla.see(id));
  lines.mend();
  expect(settled.status).toBe('final');
  // Carla's device may still be closing the channel.
  await duarte.closeLeftOpen(settled);
  expect(await storedFields(`chats/${channelId}`)).toMatchObject({ status: 'active' });

  vi.spyOn(clock, 'now').mockReturnValueOnce(new Date(Date.now() + 120_000));
  await duarte.closeLeftOpen(settled);
  expect(await storedFields(`chats/${channelId}`)).toMatchObject({ status: 'archived' });
  const expectedSteps = ['begun', 'submitted', 'approved', 'final'];
  expect(stepsPostedIn(await storedMessages(), channelId)).toEqual(expectedSteps);

  // An admin opens the channel again. It stays open when the next player looks at the match.
  const { archivedAt, archivedByUserId, ...closed } = await storedFields(`chats/${channelId}`);
  expect([archivedAt, archivedByUserId]).toEqual([expect.any(String), 'automatic-player-approvals']);
  await hook('PUT', `documents/chats/${channelId}`, { ...closed, status: 'active' });
  const ana = await openDevice('ana');
  vi.spyOn(clock, 'now').mockReturnValueOnce(new Date(Date.now() + 120_000));
  await ana.closeLeftOpen(settled);
  expect(await storedFields(`chats/${channelId}`)).toMatchObject({ status: 'active' });
  expect(stepsPostedIn(await storedMessages(), channelId)).toEqual(expectedSteps);

  // The channel also stays open if only the message about its reopening shows that it was closed before.
  const { id: lastId, data: last } = (await storedMessages()).find(({ id }) => id.startsWith(`${channelId}__final`))!;
  await hook('PUT', `documents/messages/${lastId}`, { ...last, systemKind: 'announcement', text: '✅', step: null });
  const decided = { ...settled, workflowMeta: { ...settled.workflowMeta, finalizedAt: '2026-01-01T21:00:00.000Z' } };
  await (await openDevice('bruno')).closeLeftOpen(decided);
  expect(await storedFields(`chats/${channelId}`)).toMatchObject({ status: 'active' });

  // The channel also stays open after many more messages.
  for (let sequence = 10; sequence < 50; sequence++) {
    const said = { ...last, kind: 'user', systemKind: null, step: null, text: 'Levo eu as bolas', sequence };
    await hook('PUT', `documents/messages/said-${sequence}`, { ...said, id: `said-${sequence}` });
  }
  await (await openDevice('carla')).closeLeftOpen(decided);
  expect(await storedFields(`chats/${channelId}`)).toMatchObject({ status: 'active' });
});
