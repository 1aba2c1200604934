import type { Injector } from '@angular/core';

import { hook } from '../../../testing/backend-hooks';
import { openPlayer } from '../../../testing/player';
import { openWorld } from '../../../testing/open-world';
import { CurrentUserService } from '../../core/session/current-user.service';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { Match, MatchSetScore } from '../../core/data/matches/match.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { ChatService } from '../chat/chat.service';
import { matchChannelRequest } from './match-channel';
import { playerApprovals } from './messages/match-workflow';
import { MatchRequestsService } from './requests/match-requests.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { LeagueDataSyncService } from '../league-sync/league-data-sync.service';
import { MatchStepsService } from './match-steps.service';
import { MatchService } from '../matches/match.service';
import { StandingsService } from '../standings/standings.service';

openWorld();

const leagueId = 'liga-de-verao';
const divisionId = `${leagueId}-season-1-division-1`;
const matchId = `${divisionId}-round-2-match-1`;
const channelId = `${leagueId}__match__${matchId}`;

type Player = Awaited<ReturnType<typeof openDivision>>;

/** A player on a device of their own, with the league open and its chat live. */
async function openDivision(userId: string) {
  const device: Injector = await openPlayer(userId);
  const [leagues, matches, chat] = [
    device.get(LeagueContextService),
    device.get(MatchService),
    device.get(ChatService),
  ];
  const members = device.get(DivisionMembershipService);
  const user = device.get(CurrentUserService).currentUser()!;
  leagues.setAvailableLeagues(await device.get(FirebaseReadService).getAccessibleLeagues(userId));
  leagues.selectLeague(leagues.getLeagueById(leagueId)!);
  await device.get(LeagueDataSyncService).ensureLeagueFresh(leagueId);
  chat.startRealtimeChatForLeague(leagueId);
  chat.startRealtimeMessagesForChannel(channelId);

  const match = () => matches.getMatchById(divisionId, matchId)!;
  const result = () => device.get(MatchRequestsService).of(match()).result;
  const steps = device.get(MatchStepsService);
  const channelOf = (shown: Match) =>
    chat.ensureMatchChannel(matchChannelRequest(shown, members.getMembersForDivision(divisionId), ''));

  return {
    match,
    table: () =>
      device
        .get(StandingsService)
        .getStandingsForDivision(divisionId)
        .map(({ playerName, totalPoints, gameDiff }) => `${playerName} ${totalPoints} ${gameDiff}`),
    channelStatus: () => chat.getChannelById(channelId)?.status,
    write: (text: string) => chat.sendChannelMessage(channelId, user.name, text),
    approval: () => {
      const { approvers = [], required, canApprove } = result() ?? {};
      return { status: match().status, approvals: approvers.length, required, canApprove };
    },

    enter: (score: readonly MatchSetScore[]) =>
      steps.submitResult({
        match: match(),
        channel: channelOf(match()),
        score,
      }),

    /** As the chats page does it: enough approvals make the result final and close the channel. */
    agree: () =>
      steps.acceptResult({
        match: match(),
        channel: channelOf(match()),
        earlierApprovals: result()?.approvers,
        enough: playerApprovals.count,
      }),
  };
}

const sets = (score: string): MatchSetScore[] =>
  score.split(' ').map((set) => ({ teamA: Number(set[0]), teamB: Number(set[2]) }));

const stored = async (path: string) => (await hook<{ data: unknown }>('GET', `documents/${path}`)).data;

it('makes a result final when the other three players accept it, each on their own device', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const card = 'clube-marlume__player__bruno';
  await hook('PUT', `documents/penalties/${divisionId}__${card}`, { divisionId, playerId: card, value: -1 });
  const players = await Promise.all(['ana', 'bruno', 'carla', 'duarte'].map(openDivision));
  const [ana, bruno, carla, duarte] = players as [Player, Player, Player, Player];
  const allPlayers = (check: (player: Player) => unknown) => expect.poll(() => players.map(check));
  // Ana and Bruno won round 1 with 6-4 6-3: 1 point for playing, 1 for each set.
  await allPlayers((player) => player.table()).toEqual(
    players.map(() => ['Ana Reis 3 5', 'Bruno Sá 2 5', 'Carla Pinto 1 -5', 'Duarte Luz 1 -5']),
  );

  await expect(ana.enter(sets('6-4 6-6'))).rejects.toThrow('Set 2: um set não pode terminar empatado.');
  await expect(ana.enter(sets('6-4 3-6'))).rejects.toThrow('Resultado incompleto: uma equipa tem de ganhar 2 sets.');
  expect(await stored(`matches/${matchId}`)).toMatchObject({ status: 'scheduled' });

  await ana.enter(sets('6-4 3-6 7-5'));
  for (const [approvals, player] of [bruno, carla, duarte].entries()) {
    const asked = { status: 'submitted', approvals, required: 3, canApprove: true };
    await expect.poll(() => player.approval()).toEqual(asked);
    await player.agree();
  }

  await allPlayers((player) => player.match().status).toEqual(players.map(() => 'final'));
  // Ana and Carla won 16 games to 15, and two sets to one.
  await allPlayers((player) => player.table()).toEqual(
    players.map(() => ['Ana Reis 6 6', 'Bruno Sá 4 4', 'Carla Pinto 4 -4', 'Duarte Luz 3 -6']),
  );
  await allPlayers((player) => player.channelStatus()).toEqual(players.map(() => 'archived'));
  await expect(carla.write('Bom jogo!')).rejects.toThrow('Este canal está arquivado.');

  expect(await stored(`matches/${matchId}`)).toMatchObject({
    score: sets('6-4 3-6 7-5'),
    workflowMeta: { submittedByUserId: 'ana', finalizedByName: 'Aprovação dos jogadores' },
  });
  const said = (await hook<{ data: Record<string, unknown> }[]>('GET', 'collections/messages'))
    .filter(({ data }) => data['channelId'] === channelId)
    .sort((a, b) => Number(a.data['sequence']) - Number(b.data['sequence']));
  const usual = { about: expect.any(String), language: 'pt-PT' };
  expect(said.map(({ data }) => [data['senderUserId'], data['step']])).toEqual([
    [
      'ana',
      {
        ...{ happened: 'result_submitted', ...usual, playerName: 'Ana Reis', playerUserId: 'ana' },
        score: sets('6-4 3-6 7-5'),
      },
    ],
    ['bruno', { happened: 'result_approved', ...usual }],
    ['carla', { happened: 'result_approved', ...usual }],
    ['duarte', { happened: 'result_approved', ...usual }],
    ['duarte', { happened: 'result_final', ...usual, score: sets('6-4 3-6 7-5') }],
  ]);
});

it('rejects a pending reschedule request when a result is submitted, and posts that in the channel', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const asked = { requestedAt: '2026-05-01', requestedByUserId: 'carla', proposedScheduledDate: '2030-01-01' };
  const match = (await stored(`matches/${matchId}`)) as Record<string, unknown>;
  await hook('PUT', `documents/matches/${matchId}`, { ...match, rescheduleMeta: { ...asked, status: 'requested' } });
  await (await openDivision('ana')).enter(sets('6-4 6-3'));
  expect(await stored(`matches/${matchId}`)).toMatchObject({
    scheduledDate: match['scheduledDate'],
    rescheduleMeta: { ...asked, status: 'rejected', resolvedByUserId: 'ana' },
  });
  const said = (await hook<{ data: Record<string, unknown> }[]>('GET', 'collections/messages'))
    .filter(({ data }) => data['channelId'] === channelId)
    .map(({ data }) => (data['step'] as { happened: string }).happened);
  expect(said.sort()).toEqual(['result_submitted', 'schedule_rejected']);
});
