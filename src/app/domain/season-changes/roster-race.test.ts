import type { Injector } from '@angular/core';
import { inject } from 'vitest';

import { hook } from '../../../testing/backend-hooks';
import { openPlayer } from '../../../testing/player';
import {
  changesMatch,
  confirms,
  late,
  looksForPlay,
  moves,
  overtaken,
  replaces,
  storyOfRoster,
  withdraws,
  type Roster,
  type Telling,
  type Told,
} from '../../../testing/roster-story';
import { randomFrom } from '../../../testing/random';
import { slowLines } from '../../../testing/slow-lines';
import { openWorld } from '../../../testing/open-world';
import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import { mapDivisionMember, type DivisionMember } from '../../core/data/competition/division-member.record';
import { mapSeason } from '../../core/data/competition/season.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { mapMatch } from '../../core/data/matches/match.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { playersOf } from '../../core/names/match-seats.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import { MatchService } from '../matches/match.service';
import { SeasonRosterService } from './season-roster.service';

const orders = inject('matchOrders');
const longestDelayMs = 500;
const seed = inject('raceSeed');
const random = randomFrom(seed);

openWorld();

const leagueId = 'liga-noturna';
const players = [
  'Ana Reis',
  'Bruno Sá',
  'Carla Pinto',
  'Duarte Luz',
  'Eva Couto',
  'Filipe Mota',
  'Gil Nunes',
  'Helena Vaz',
];
const free = 'Zita Vale';
const userIdOf = (name: string): string => name.split(' ')[0]!.toLowerCase();
const divisionOf = (seasonId: string, name: string): string => {
  const order = Math.floor(players.indexOf(name) / 4) + 1;
  return order > 0 ? `${seasonId}-division-${order}` : `${seasonId}-player-pool`;
};
const matchIds = (seasonId: string) => [
  `${seasonId}-division-1-round-1-match-1`,
  `${seasonId}-division-1-round-2-match-1`,
  `${seasonId}-division-2-round-1-match-1`,
];

/** Creates two divisions of four players, a free player, and three future matches. */
async function createSeason(seasonId: string): Promise<void> {
  const season = { leagueId, name: seasonId, status: 'active', startDate: '2030-01-01', createdAt: '2026-01-01' };
  await hook('PUT', `documents/seasons/${seasonId}`, season);
  for (const name of [...players, free]) {
    const [divisionId, userId] = [divisionOf(seasonId, name), userIdOf(name)];
    const leagueStatus = name === free ? 'substitute' : 'active';
    const { id, ...place } = aDivisionMember({
      id: `${seasonId}-${userId}`,
      divisionId,
      userId,
      displayName: name,
      leagueStatus,
    });
    await hook('PUT', `documents/divisionMembers/${id}`, place);
  }
  for (const id of matchIds(seasonId)) {
    const divisionId = id.replace(/-round.*/, '');
    const [a, b, c, d] = players.filter((name) => divisionOf(seasonId, name) === divisionId) as [
      string,
      string,
      string,
      string,
    ];
    const team = (one: string, other: string) => ({
      player1Name: one,
      player2Name: other,
      player1Id: userIdOf(one),
      player2Id: userIdOf(other),
    });
    const fields = { status: 'scheduled', scheduledDate: '2030-01-01', roundId: id.replace(/-match.*/, '') };
    await hook('PUT', `documents/matches/${id}`, {
      ...fields,
      seasonId,
      divisionId,
      teamA: team(a, b),
      teamB: team(c, d),
    });
  }
}

interface Stored {
  readonly id: string;
  readonly data: Record<string, unknown>;
}

/** The stored data of these seasons, as one roster each. */
async function storedRosters(seasonIds: readonly string[]): Promise<Map<string, Roster>> {
  const [seasons, places, matches] = await Promise.all(
    ['seasons', 'divisionMembers', 'matches'].map((name) => hook<Stored[]>('GET', `collections/${name}`)),
  );
  const rosterOf = (seasonId: string): Roster => {
    const season = mapSeason(seasonId, seasons!.find(({ id }) => id === seasonId)!.data);
    const people = places!
      .map(({ id, data }) => mapDivisionMember(id, data))
      .filter(({ divisionId }) => divisionId.startsWith(`${seasonId}-`));
    for (const { seasonPlaceholder, divisionId } of people) {
      // Each player who has left has one placeholder, in the same division.
      if (!seasonPlaceholder) continue;
      const left = people.find(({ id }) => id === seasonPlaceholder.replacedMemberId);
      expect(left).toMatchObject({ divisionId, seasonRosterExit: { placeholderMemberId: `${left?.id}__season-sub` } });
    }
    const placeNameOf = ({ divisionId }: DivisionMember) =>
      divisionId.endsWith('pool') ? 'pool' : `Divisão ${divisionId.slice(-1)}`;
    return {
      lockedBy: season.rosterLockedByName,
      people: Object.fromEntries(
        people
          .filter(({ seasonPlaceholder }) => !seasonPlaceholder)
          .map((place) => [
            place.displayName,
            {
              place: placeNameOf(place),
              status: place.leagueStatus,
              by: place.placedBy?.name,
              leftBy: place.seasonRosterExit?.performedByName,
            },
          ]),
      ),
      matches: Object.fromEntries(
        matchIds(seasonId)
          .map((id) => mapMatch(id, matches!.find((match) => match.id === id)!.data))
          .map((match) => [
            match.id.slice(seasonId.length + 1),
            {
              players: playersOf(match).map(({ name }) => name),
              hasStarted: match.status !== 'scheduled',
              asksFor: (match.substitutions ?? []).map(({ replacedPlayerName }) => replacedPlayerName).sort(),
            },
          ]),
      ),
    };
  };
  return new Map(seasonIds.map((seasonId) => [seasonId, rosterOf(seasonId)]));
}

/** A user's device that has loaded the season before any change. */
async function openDevice(userId: string) {
  const device: Injector = await openPlayer(userId);
  const leagues = device.get(LeagueContextService);
  leagues.setAvailableLeagues(await device.get(FirebaseReadService).getAccessibleLeagues(userId));
  leagues.selectLeague(leagues.getLeagueById(leagueId)!);
  const [members, matches, rosters] = [
    device.get(DivisionMembershipService),
    device.get(MatchService),
    device.get(SeasonRosterService),
  ];

  async function open(seasonId: string) {
    const divisionIds = [1, 2].map((order) => `${seasonId}-division-${order}`);
    await Promise.all([
      ...[...divisionIds, `${seasonId}-player-pool`].map((id) => members.refreshDivisionMembers(id)),
      ...divisionIds.map((id) => matches.refreshDivisionMatches(id)),
    ]);
    const season = (await device.get(FirebaseReadService).getSeasonsForLeague(leagueId)).find(
      ({ id }) => id === seasonId,
    )!;
    const seen = new Map(
      [...players, free].map((name) => [
        name,
        members.getMembersForDivision(divisionOf(seasonId, name)).find(({ displayName }) => displayName === name)!,
      ]),
    );
    const [first, second] = matchIds(seasonId).map((matchId) => ({ divisionId: divisionIds[0]!, matchId }));
    return {
      confirm: () => rosters.lockRoster(season),
      move: (name: string, order: number) =>
        rosters.movePlayer(seen.get(name)!, { divisionId: divisionIds[order - 1]!, leagueStatus: 'active' }, true),
      withdraw: (name: string, to: 'substitute' | 'inactive') => rosters.withdrawPlayer(seen.get(name)!, to),
      replace: (name: string) => rosters.directReplacePlayer(seen.get(name)!, seen.get(free)!, 'substitute'),
      submit: () =>
        matches.submitResultFromChat({
          ...first!,
          score: [
            { teamA: 6, teamB: 2 },
            { teamA: 6, teamB: 2 },
          ],
          submittedByUserId: userId,
          submittedByName: device.get(CurrentUserService).currentUser()!.name,
        }),
      askForSubstitute: (name: string) =>
        matches.registerSubstituteRequest({
          ...second!,
          replacedPlayerId: personIdOf(seen.get(name)!),
          replacedPlayerName: name,
          replacedPlayerUserId: userId,
        }),
    };
  }
  return { open };
}

/** Errors of steps that have timed out, or have lost too many races. */
const unclearErrors = new Map<unknown, Told>([
  ['deadline-exceeded', late],
  ['aborted', overtaken],
]);

const exitSteps = ['exit', 'otherExit', 'replacement', 'otherReplacement'];

type Device = Awaited<ReturnType<typeof openDevice>>;

/** Starts all eight steps at random times within a short period. */
async function play(seasonId: string, devices: Readonly<Record<string, Device>>) {
  const [olga, rita, gil, helena, duarte, ana] = await Promise.all(
    ['olga', 'rita', 'gil', 'helena', 'duarte', 'ana'].map((userId) => devices[userId]!.open(seasonId)),
  );
  const asks = 'division-1-round-2-match-1';
  let isPlayed = false;
  let mayLookOpen = false;
  const confirm = () => {
    mayLookOpen = !isPlayed;
    return olga!.confirm();
  };
  const submit = async () => {
    await duarte!.submit();
    isPlayed = true;
  };
  const steps: Readonly<Record<string, readonly [Telling, () => Promise<unknown>]>> = {
    confirmation: [confirms('Olga Dias'), confirm],
    move: [moves('Rita Melo', 'Ana Reis', 'Divisão 2'), () => rita!.move('Ana Reis', 2)],
    exit: [withdraws('Rita Melo', 'Carla Pinto', 'inactive'), () => rita!.withdraw('Carla Pinto', 'inactive')],
    otherExit: [withdraws('Olga Dias', 'Carla Pinto', 'substitute'), () => olga!.withdraw('Carla Pinto', 'substitute')],
    replacement: [replaces('Gil Nunes', 'Carla Pinto', free), () => gil!.replace('Carla Pinto')],
    otherReplacement: [replaces('Helena Vaz', 'Eva Couto', free), () => helena!.replace('Eva Couto')],
    result: [changesMatch('division-1-round-1-match-1', () => ({ hasStarted: true })), submit],
    absence: [
      changesMatch(asks, ({ asksFor }) => ({ asksFor: [...asksFor, 'Ana Reis'].sort() })),
      () => ana!.askForSubstitute('Ana Reis'),
    ],
  };
  const running = Object.entries(steps).map(
    async ([name, [tells, act]]): Promise<readonly [string, readonly [Telling, Told]]> => {
      await new Promise((resolve) => setTimeout(resolve, random() * longestDelayMs));
      const outcome = await act().then(
        () => undefined,
        (error: Error) => unclearErrors.get((error as { code?: unknown }).code) ?? error.message,
      );
      return [name, [tells, outcome]];
    },
  );
  const outcomes = Object.fromEntries(await Promise.all(running));
  return mayLookOpen ? { ...outcomes, look: [looksForPlay, undefined] as const } : outcomes;
}

it(
  `keeps a roster consistent when four admins and two players change it at once, in ${orders} random orders (TOVALO_RACE_SEED=${seed})`,
  async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    for (const userId of ['gil', 'helena']) {
      await hook('PUT', `documents/clubAccounts/clube-marlume/members/${userId}`, {
        userId,
        role: 'club_admin',
        status: 'active',
      });
    }
    const people = ['olga', 'rita', 'gil', 'helena', 'duarte', 'ana'];
    const devices = Object.fromEntries(
      await Promise.all(people.map(async (userId) => [userId, await openDevice(userId)] as const)),
    );
    const seasonIds = Array.from({ length: orders }, (_, order) => `${leagueId}-season-${order + 10}`);
    for (const seasonId of seasonIds) await createSeason(seasonId);
    const before = await storedRosters(seasonIds);

    slowLines(longestDelayMs, random);
    // The SDK logs each lost race.
    vi.spyOn(console, 'warn').mockReturnValue();
    // All devices share the connections of one browser: with more seasons at once, exits would time out.
    const atOnce = 3;
    const exits: Told[] = [];
    for (let first = 0; first < orders; first += atOnce) {
      const played = seasonIds.slice(first, first + atOnce);
      const outcomes = await Promise.all(played.map((seasonId) => play(seasonId, devices)));
      const after = await storedRosters(played);
      for (const [index, seasonId] of played.entries()) {
        const story = storyOfRoster(before.get(seasonId)!, after.get(seasonId)!, outcomes[index]!);
        exits.push(...exitSteps.map((name) => outcomes[index]![name]![1]));
        const summary = Object.entries(outcomes[index]!).map(([name, [, outcome]]) => `${name}: ${outcome ?? 'done'}`);
        expect(story, JSON.stringify([summary, after.get(seasonId)])).toBeDefined();
      }
    }

    // The test proves nothing if the outcome of most exits is unknown.
    expect(exits.filter((outcome) => outcome === undefined).length).toBeGreaterThanOrEqual(orders);
    expect(exits.filter((outcome) => outcome === late || outcome === overtaken).length).toBeLessThan(exits.length / 4);

    const messages = await hook<Stored[]>('GET', 'collections/messages');
    const matches = await hook<Stored[]>('GET', 'collections/matches');
    for (const { id, data } of matches.filter(({ data: match }) => seasonIds.includes(String(match['seasonId'])))) {
      const requests = (mapMatch(id, data).substitutions ?? []).filter(({ origin }) => origin === 'season_withdrawal');
      const asked = messages.filter((message) =>
        message.id.startsWith(`${leagueId}__match__${id}__substitute-requested`),
      );
      expect(asked.length, id).toBe(requests.filter(({ sourceChannelId }) => sourceChannelId).length);
    }
  },
  300_000 + orders * 10_000,
);
