import type { Injector } from '@angular/core';
import { inject } from 'vitest';

import { hook } from '../../../testing/backend-hooks';
import { openPlayer } from '../../../testing/player';
import { randomFrom, slowLines } from '../../../testing/slow-lines';
import { openWorld } from '../../../testing/world';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { Match } from '../../core/data/matches/match.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { matchParticipants } from '../chat/channels/match-channel';
import { ChatService } from '../chat/chat.service';
import {
  matchChatCreatedMessage,
  matchFinalizedMessage,
  messageIds,
  playersLabel,
  resultApprovedByAllMessage,
  resultApprovedMessage,
  resultRejectedMessage,
  resultSubmittedMessage,
  substituteRequestedMessage,
} from '../chat/workflow/match-workflow';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { LeagueDataSyncService } from '../freshness/league-data-sync.service';
import { MatchStepsService } from './match-steps.service';
import { MatchService } from './match.service';

const orders = inject('matchOrders');
const longestDelayMs = orders > 12 ? 1500 : 500;
const seed = Math.floor(Math.random() * 1e9);
const random = randomFrom(seed);

openWorld();

const leagueId = 'liga-de-verao';
const divisionId = `${leagueId}-season-1-division-1`;
const roundId = `${divisionId}-round-2`;

type Device = Awaited<ReturnType<typeof openDevice>>;

async function openDevice(userId: string) {
  const device: Injector = await openPlayer(userId);
  const [matches, steps, chat] = [device.get(MatchService), device.get(MatchStepsService), device.get(ChatService)];
  const leagues = device.get(LeagueContextService);
  const members = device.get(DivisionMembershipService);
  const user = device.get(CurrentUserService).currentUser()!;
  leagues.setAvailableLeagues(await device.get(FirebaseReadService).getAccessibleLeagues(userId));
  leagues.selectLeague(leagues.getLeagueById(leagueId)!);
  await device.get(LeagueDataSyncService).ensureLeagueFresh(leagueId);
  await matches.refreshDivisionMatches(divisionId);
  chat.startRealtimeChatForLeague(leagueId);

  const step = (match: Match) => ({
    match,
    about: matchChatCreatedMessage('pt-PT', playersLabel(match), ''),
    channel: chat.ensureMatchChannel({
      leagueId,
      matchId: match.id,
      title: playersLabel(match),
      divisionId,
      ...matchParticipants(match, members.getMembersForDivision(divisionId), user),
    }),
  });
  const referenceTo = ({ id: matchId }: Match) => ({ divisionId, matchId });

  return {
    userId,
    /** What this device shows of the match: late, and never earlier than what it has shown. */
    see: (matchId: string) => matches.getMatchById(divisionId, matchId)!,
    follow: (matchId: string) =>
      device.get(FirebaseReadService).listenMatch(
        matchId,
        (found) => setTimeout(() => found.forEach(matches.upsertLocalMatch.bind(matches)), random() * longestDelayMs),
        (message) => console.error(message),
      ),
    submit: (match: Match, games: number) =>
      steps.submitResult({
        ...step(match),
        score: [
          { teamA: 6, teamB: games },
          { teamA: 6, teamB: games },
        ],
        tells: (changed) => resultSubmittedMessage('pt-PT', { writer: 'match', match: changed }),
      }),
    accept: (match: Match) =>
      steps.acceptResult({
        ...step(match),
        approved: resultApprovedMessage('pt-PT', user.name),
        submitted: (submitted) => resultSubmittedMessage('pt-PT', { writer: 'match', match: submitted }),
        whenAll: { count: 3, tells: resultApprovedByAllMessage('pt-PT') },
      }),
    reject: (match: Match) =>
      steps.decideResult({
        ...step(match),
        decision: 'reject',
        note: 'Errado',
        tells: (changed) => [resultRejectedMessage('pt-PT', 'match', changed)],
      }),
    validate: (match: Match) =>
      steps.decideResult({
        match,
        decision: 'validate',
        tells: (changed) => [matchFinalizedMessage('pt-PT', changed)],
      }),
    setDoorCode: (match: Match) => matches.change(referenceTo(match), () => ({ entryCode: '4711' })),
    move: (match: Match) =>
      matches.change(referenceTo(match), () => ({ scheduledDate: '2030-01-01', courtName: 'Campo 9' })),
    askForSubstitute: (match: Match) =>
      steps.changeAndTell(
        step(match),
        (news) =>
          matches.registerSubstituteRequest(
            { ...referenceTo(match), replacedPlayerName: user.name, replacedPlayerUserId: userId },
            news,
          ),
        ({ substitutions = [] }, channelId) =>
          substitutions.map((substitution) => ({
            ...substituteRequestedMessage('pt-PT', user.name),
            id: messageIds.substituteRequested(channelId, substitution),
          })),
      ),
  };
}

const pause = (longestMs: number) => new Promise((resolve) => setTimeout(resolve, random() * longestMs));

/** Decides on a submitted result as soon as this device shows one, if it ever does. */
async function onceSubmitted(device: Device, matchId: string, act: (match: Match) => Promise<Match>): Promise<Match> {
  const begun = Date.now();
  while (device.see(matchId).status !== 'submitted') {
    if (device.see(matchId).status === 'final' || Date.now() - begun > 20_000) throw new Error('nothing to decide');
    await pause(200);
  }
  return act(device.see(matchId));
}

interface Told {
  readonly step: string;
  /** Why the person was told that it did not work. */
  readonly refusal?: string;
}

/** All eight steps begin within a moment, in any order. */
async function play(matchId: string, devices: Readonly<Record<string, Device>>): Promise<readonly Told[]> {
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
    Object.entries(steps).map(async ([step, act]): Promise<Told> => {
      await pause(longestDelayMs);
      return act().then(
        () => ({ step }),
        (error: Error) => ({ step, refusal: error.message }),
      );
    }),
  );
}

interface StoredMessage {
  readonly id: string;
  readonly data: Readonly<Record<string, unknown>>;
}

/** What the channel tells, from its first message to its last: the only way in which the match can have come about. */
function storyOf(messages: readonly StoredMessage[]) {
  const story = { status: 'scheduled', submitter: '', games: 0, approvers: [] as string[], happened: [] as string[] };
  for (const { id, data } of messages) {
    const [step = '', ...marks] = id.split(`__match__`)[1]!.split('__').slice(1);
    const told = `${step} after ${story.status}`;
    switch (step) {
      case 'submitted':
        expect(['scheduled', 'conflict'], told).toContain(story.status);
        Object.assign(story, { status: 'submitted', submitter: marks[1], approvers: [] });
        story.games = Number(/Resultado: 6-(\d)/.exec(String(data['text']))?.[1]);
        story.happened.push(marks[1] === 'ana' ? 'result' : 'otherResult');
        break;
      case 'approved':
        expect(story.status, told).toBe('submitted');
        story.approvers.push(marks[1]!);
        story.happened.push('acceptance');
        break;
      case 'rejected':
        expect(story.status, told).toBe('submitted');
        Object.assign(story, { status: 'conflict', approvers: [] });
        story.happened.push('rejection');
        break;
      case 'final':
        expect(story.status, told).toBe('submitted');
        story.status = 'final';
        story.happened.push('validation');
        break;
      case 'substitute-requested':
        story.happened.push('substitute');
        break;
      default:
        expect(told).toBe('begun after scheduled');
    }
  }
  return story;
}

const truths = [
  /^(Ana Reis|Bruno Sá) já submeteu um resultado para este jogo\.$/,
  /^Rita Melo já recusou este resultado\.$/,
  /^Olga Dias já validou este jogo\.$/,
  /^Este jogo mudou entretanto\. Vê como está agora e tenta de novo\.$/,
  /^nothing to decide$/,
];

it(
  `six people on one match at once, in ${orders} random orders (seed ${seed})`,
  async () => {
    await hook('POST', 'reset', { seed: 'clube' });
    const { data: match } = await hook<{ data: object }>('GET', `documents/matches/${roundId}-match-1`);
    const matchIds = Array.from({ length: orders }, (_, order) => `${roundId}-match-${order + 2}`);
    for (const id of matchIds) await hook('PUT', `documents/matches/${id}`, { ...match, id });
    const people = ['ana', 'bruno', 'carla', 'duarte', 'rita', 'olga'];
    const devices = Object.fromEntries(
      await Promise.all(people.map(async (uid) => [uid, await openDevice(uid)] as const)),
    );

    slowLines(longestDelayMs, random);
    // Every lost race is logged by the SDK.
    vi.spyOn(console, 'warn').mockReturnValue();
    vi.spyOn(console, 'error').mockReturnValue();
    const atOnce = 25;
    for (let first = 0; first < orders; first += atOnce) {
      const played = matchIds.slice(first, first + atOnce);
      const stop = played.flatMap((id) => Object.values(devices).map((device) => device.follow(id)));
      const told = await Promise.all(played.map((id) => play(id, devices)));
      stop.forEach((end) => end());

      const messages = (await hook<StoredMessage[]>('GET', 'collections/messages')).sort(
        (a, b) => Number(a.data['sequence']) - Number(b.data['sequence']),
      );
      for (const [place, id] of played.entries()) {
        const channelId = `${leagueId}__match__${id}`;
        const { data: stored } = await hook<{ data: Record<string, unknown> }>('GET', `documents/matches/${id}`);
        const { data: channel } = await hook<{ data: Record<string, unknown> }>('GET', `documents/chats/${channelId}`);
        const story = storyOf(messages.filter(({ data }) => data['channelId'] === channelId));
        const { status, submitter, games, approvers, happened } = story;

        expect(stored).toMatchObject({
          status,
          entryCode: '4711',
          scheduledDate: '2030-01-01',
          courtName: 'Campo 9',
          workflowMeta: { submittedByUserId: submitter },
          score: [{ teamB: games }, { teamB: games }],
        });
        expect((stored['workflowMeta'] as Record<string, unknown>)['approvedByUserIds'] ?? []).toEqual(approvers);
        expect(stored['substitutions'] !== undefined).toBe(happened.includes('substitute'));
        expect(channel['status']).toBe(status === 'final' ? 'archived' : 'active');

        const done = told[place]!.filter(({ refusal }) => refusal === undefined).map(({ step }) => step);
        expect(done.sort()).toEqual([...happened, 'date', 'doorCode'].sort());
        for (const { step, refusal } of told[place]!) {
          if (refusal !== undefined)
            expect(
              truths.some((truth) => truth.test(refusal)),
              `${step}: ${refusal}`,
            ).toBe(true);
        }
      }
    }
  },
  60_000 + orders * 5000,
);
