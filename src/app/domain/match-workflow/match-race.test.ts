import { inject } from 'vitest';

import { hook } from '../../../testing/backend-hooks';
import {
  leagueId,
  openDevice,
  roundId,
  storedFields,
  storedMessages,
  storyOf,
  type Device,
} from '../../../testing/match-people';
import { randomFrom } from '../../../testing/random';
import { slowLines } from '../../../testing/slow-lines';
import { openWorld } from '../../../testing/open-world';
import { failureText } from '../../core/connection/failure-text';
import type { Match } from '../../core/data/matches/match.record';

const orders = inject('matchOrders');
const longestDelayMs = orders > 12 ? 1500 : 500;
const seed = inject('raceSeed');
const random = randomFrom(seed);

openWorld();

const pause = (longestMs: number) => new Promise((resolve) => setTimeout(resolve, random() * longestMs));

/** Waits until the device shows a submitted result, then decides on it. */
async function onceSubmitted(device: Device, matchId: string, act: (match: Match) => Promise<Match>): Promise<Match> {
  const begun = Date.now();
  while (device.see(matchId).status !== 'submitted') {
    if (device.see(matchId).status === 'final' || Date.now() - begun > 20_000) throw new Error('nothing to decide');
    await pause(200);
  }
  return act(device.see(matchId));
}

/** The step timed out: it may or may not have been stored. */
const late = 'late';
const isLate = (error: Error) => (error as { code?: unknown }).code === 'deadline-exceeded';

interface Outcome {
  readonly step: string;
  /** The error that the user saw. */
  readonly refusal?: string;
}

/** Starts all eight steps at random times within a short period. */
async function play(matchId: string, devices: Readonly<Record<string, Device>>): Promise<readonly Outcome[]> {
  const { ana, bruno, carla, duarte, rita, olga } = devices as Record<
    'ana' | 'bruno' | 'carla' | 'duarte' | 'rita' | 'olga',
    Device
  >;
  const steps: Record<string, () => Promise<Match>> = {
    result: () => ana.submit(ana.see(matchId), 4),
    otherResult: () => bruno.submit(bruno.see(matchId), 2),
    acceptance: () => onceSubmitted(carla, matchId, carla.accept),
    rejection: () => onceSubmitted(rita, matchId, rita.reject),
    validation: () => onceSubmitted(olga, matchId, olga.validate),
    doorCode: () => rita.setDoorCode(rita.see(matchId)),
    substitute: () => duarte.askForSubstitute(duarte.see(matchId)),
    date: () => olga.move(olga.see(matchId)),
  };
  return Promise.all(
    Object.entries(steps).map(async ([step, act]): Promise<Outcome> => {
      await pause(longestDelayMs);
      return act().then(
        () => ({ step }),
        (error: Error) => ({ step, refusal: isLate(error) ? late : failureText(error) }),
      );
    }),
  );
}

/** Steps that timed out may still be stored: waits until no new messages arrive. */
async function lateStepsHaveArrived(): Promise<void> {
  let known = '';
  for (let now = await messagesNow(); now !== known; now = await messagesNow()) {
    known = now;
    await new Promise((resolve) => setTimeout(resolve, 5000));
  }
}
const messagesNow = async () => JSON.stringify(await storedMessages());

const expectedRefusals = [
  /^(Ana Reis|Bruno Sá) já submeteu um resultado para este jogo\.$/,
  /^Rita Melo já recusou este resultado\.$/,
  /^Olga Dias já validou este jogo\.$/,
  /^(Este jogo|Isto) mudou entretanto\. Vê como está agora e tenta de novo\.$/,
  /^(nothing to decide|late)$/,
];

it(
  `keeps a match consistent when six people change it at once, in ${orders} random orders (TOVALO_RACE_SEED=${seed})`,
  async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    const match = await storedFields(`matches/${roundId}-match-1`);
    const matchIds = Array.from({ length: orders }, (_, order) => `${roundId}-match-${order + 2}`);
    for (const id of matchIds) await hook('PUT', `documents/matches/${id}`, { ...match, id });
    const people = ['ana', 'bruno', 'carla', 'duarte', 'rita', 'olga'];
    const devices = Object.fromEntries(
      await Promise.all(
        people.map(async (uid) => [uid, await openDevice(uid, () => random() * longestDelayMs)] as const),
      ),
    );

    slowLines(longestDelayMs, random);
    // The SDK logs each lost race.
    vi.spyOn(console, 'warn').mockReturnValue();
    vi.spyOn(console, 'error').mockReturnValue();
    const atOnce = 12;
    for (let first = 0; first < orders; first += atOnce) {
      const played = matchIds.slice(first, first + atOnce);
      const outcomes = await Promise.all(played.map((id) => play(id, devices)));
      if (outcomes.flat().some(({ refusal }) => refusal === late)) await lateStepsHaveArrived();

      const messages = await storedMessages();
      for (const [place, id] of played.entries()) {
        const channelId = `${leagueId}__match__${id}`;
        const stored = await storedFields(`matches/${id}`);
        const channel = await storedFields(`chats/${channelId}`);
        const story = storyOf(messages.filter(({ data }) => data['channelId'] === channelId));
        const { status, submitter, games, approvers, happened } = story;

        // On a very slow connection, every result can time out. Then there is no submitter.
        const result = { workflowMeta: { submittedByUserId: submitter }, score: [{ teamB: games }, { teamB: games }] };
        expect(stored).toMatchObject({ status, ...(submitter && result) });
        const { approvedByUserIds = [] } = (stored['workflowMeta'] ?? {}) as { readonly approvedByUserIds?: unknown };
        expect(approvedByUserIds).toEqual(approvers);
        expect(stored['substitutions'] !== undefined).toBe(happened.includes('substitute'));
        expect(channel['status']).toBe(status === 'final' ? 'archived' : 'active');

        const isKnown = (step: string) =>
          !outcomes[place]!.some((other) => other.step === step && other.refusal === late);
        const done = outcomes[place]!.filter(({ refusal }) => refusal === undefined).map(({ step }) => step);
        if (stored['entryCode'] === '4711') happened.push('doorCode');
        if (stored['scheduledDate'] === '2030-01-01' && stored['courtName'] === 'Campo 9') happened.push('date');
        expect(done.sort(), JSON.stringify(outcomes[place])).toEqual(happened.filter(isKnown).sort());
        for (const { step, refusal } of outcomes[place]!) {
          if (refusal !== undefined)
            expect(
              expectedRefusals.some((expected) => expected.test(refusal)),
              `${step}: ${refusal}`,
            ).toBe(true);
        }
      }
    }
  },
  300_000 + orders * 5000,
);
