import { runInInjectionContext, type Injector } from '@angular/core';

import { hook } from '../../../testing/backend-hooks';
import { cardIdOf, storedFields, storedMessages } from '../../../testing/match-people';
import { openWorld } from '../../../testing/open-world';
import { openPlayer } from '../../../testing/player';
import { PlayerInviteAcceptanceService } from '../../auth/player-invite-acceptance.service';
import { chatsTopic } from '../../chat/chats/chats.topic';
import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { aRound } from '../../core/data/competition/round.fixture';
import { aMatch } from '../../core/data/matches/match.fixture';
import { mapMatch } from '../../core/data/matches/match.record';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { aClubPlayer } from '../../core/data/people/club-player.fixture';
import { ClubContextService } from '../../core/selection/club-context.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { groupedBy } from '../../core/tools/lists';
import { nowText } from '../../core/tools/time';
import { DialogsService } from '../../shared/dialogs.service';
import { playerTopic } from '../../shared/player/player.topic';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { LeagueDataSyncService } from '../league-sync/league-data-sync.service';
import { beginMatchChannel, matchChannelRequest } from '../match-workflow/match-channel';
import { MatchRequestsService } from '../match-workflow/requests/match-requests.service';
import { nextStepOf } from '../match-workflow/requests/next-step.rules';
import { ChatService } from '../chat/chat.service';
import { teamOf } from '../matches/match-players.rules';
import { MatchService } from '../matches/match.service';
import { SeasonContextService } from '../seasons/season-context.service';
import { StandingsService } from '../standings/standings.service';
import { SeasonRosterService } from './season-roster.service';
import { SeasonTransitionService } from './season-transition.service';

openWorld();

/** All sixteen players have this name. The keys below stand for their accounts and cards. */
const sharedName = 'João Silva';
const home = 'casa@fora.test';
const people = {
  ana: { division: 1, account: true },
  bruno: { division: 1, account: true }, // Has another name from the second round on.
  carla: { division: 1, account: true },
  duarte: { division: 1, account: true },
  sofia: { division: 1, email: 'sofia@clube.test' }, // Gets her account after the first round.
  filha: { division: 1, email: 'sofia@clube.test' },
  avo: { division: 1, email: home },
  tio: { division: 1 },
  eva: { division: 2, account: true },
  filipe: { division: 2, account: true },
  gil: { division: 2, account: true },
  helena: { division: 2, account: true }, // Leaves before the last round.
  nuno: { division: 2, account: true }, // Plays for Bruno in the second round.
  neto: { division: 2, email: home },
  primo: { division: 2 }, // Plays for Helena in the last round.
  vizinha: { division: 2 },
} satisfies Record<string, { division: 1 | 2; account?: true; email?: string }>;
type Who = keyof typeof people;
const all = Object.keys(people) as Who[];
const withAccount = [...all.filter((who) => 'account' in people[who]), 'sofia'] as const;

/** The winners, losers and score of each match, by division, round and number: "1.2.1". */
const rounds = {
  '1.1.1': ['ana bruno', 'carla duarte', '6-0 6-0'],
  '1.1.2': ['sofia filha', 'avo tio', '6-1 6-1'],
  '1.2.1': ['carla bruno', 'ana sofia', '6-2 6-2'],
  '1.2.2': ['duarte avo', 'filha tio', '6-3 6-3'],
  '1.3.1': ['ana duarte', 'bruno filha', '6-4 6-4'],
  '1.3.2': ['carla tio', 'sofia avo', '6-3 7-5'],
  '2.1.1': ['eva filipe', 'gil helena', '6-0 6-1'],
  '2.1.2': ['nuno neto', 'primo vizinha', '6-2 6-3'],
  '2.2.1': ['filipe nuno', 'eva gil', '6-4 6-4'],
  '2.2.2': ['helena primo', 'neto vizinha', '6-3 6-3'],
  '2.3.1': ['nuno gil', 'eva helena', '6-1 6-2'],
  '2.3.2': ['filipe neto', 'primo vizinha', '6-4 7-5'],
} as const;
type Game = keyof typeof rounds;

const leagueId = 'liga-noturna';
const seasonId = `${leagueId}-season-1`;
const divisionId = (number: number | string, season = seasonId) => `${season}-division-${number}`;
const divisionOf = (game: Game) => divisionId(game[0]!);
const roundOf = (game: Game) => `${divisionOf(game)}-round-${game[2]}`;
const matchId = (game: Game) => `${roundOf(game)}-match-${game[4]}`;
const channelId = (game: Game) => `${leagueId}__match__${matchId(game)}`;
const stored = async (game: Game) => mapMatch(matchId(game), await storedFields(`matches/${matchId(game)}`));
const whoIs = (cardId: string) => all.find((who) => cardIdOf(who) === cardId) ?? cardId;
const setsOf = (game: Game) =>
  rounds[game][2].split(' ').map((set) => {
    const [teamA = '', teamB = ''] = set.split('-');
    return { teamA, teamB };
  });

async function createLeague(): Promise<void> {
  await hook('POST', 'reset', { seed: 'clube' });
  const change = async (path: string, fields: object) =>
    hook('PUT', `documents/${path}`, { ...(await storedFields(path)), ...fields });
  const { structureSettings } = await storedFields(`leagues/${leagueId}`);
  const eight = { playersPerDivision: 8, promotedPerDivision: 2, relegatedPerDivision: 2 };
  await change(`leagues/${leagueId}`, { structureSettings: { ...(structureSettings as object), ...eight } });
  for (const number of [1, 2]) await change(`divisions/${divisionId(number)}`, { maxPlayers: 8 });
  for (const [order, who] of all.entries()) {
    const person: { division: number; account?: true; email?: string } = people[who];
    const id = cardIdOf(who);
    const address = person.account ? `${who}@clube.test` : person.email;
    const email = address && { email: address, normalizedEmail: address };
    const userId = person.account && who;
    const accountStatus = userId ? 'active' : 'local';
    const createdAt = `2026-01-05T09:00:${10 + order}.000Z`;
    const known = { ...email, displayName: sharedName, accountStatus, createdAt } as const;
    const card = { ...known, id, clubId: 'clube-marlume', activeLeagueIds: [leagueId], ...(userId && { userId }) };
    await hook('PUT', `documents/clubPlayers/${id}`, aClubPlayer(card));
    const place = { id: `${divisionId(person.division)}-${who}`, divisionId: divisionId(person.division) };
    const plays = { ...known, ...place, clubPlayerId: id, playerId: id, userId: userId ?? `local-${who}` };
    await hook('PUT', `documents/divisionMembers/${place.id}`, aDivisionMember(plays));
  }
  for (const who of withAccount) {
    await change(`users/${who}`, { name: sharedName });
    await hook('PUT', `documents/users/${who}/pushTokens/phone`, { token: who, enabled: true, platform: 'android' });
  }
}

type Phone = Awaited<ReturnType<typeof openPhone>>;

/** A user's device, with the actions of the home page and the chats. */
async function openPhone(who: string, known?: Injector) {
  const device = known ?? (await openPlayer(who));
  const leagues = device.get(LeagueContextService);
  const read = device.get(FirebaseReadService);
  device.get(ClubContextService).setAvailableClubs(await read.getAccessibleClubAccounts(who));
  leagues.setAvailableLeagues(await read.getAccessibleLeagues(who));
  leagues.selectLeague(leagues.getLeagueById(leagueId)!);
  await device.get(LeagueDataSyncService).ensureLeagueFresh(leagueId);
  const { player, chats } = runInInjectionContext(device, () => ({ player: playerTopic(), chats: chatsTopic() }));
  chats.view.chatPageActive.set(true);
  // The app asks for a confirmation if a result is submitted before the date of the match.
  vi.spyOn(device.get(DialogsService), 'confirm').mockResolvedValue(true);
  const requests = device.get(MatchRequestsService);

  /** Opens the channel of a match, and creates it if it is missing. */
  async function open(game: Game) {
    if (!device.get(ChatService).getChannelById(channelId(game))) {
      const match = await stored(game);
      const members = device.get(DivisionMembershipService).getMembersForDivision(match.divisionId);
      const channel = device.get(ChatService).ensureMatchChannel(matchChannelRequest(match, members, ''));
      await beginMatchChannel(device.get(ChatService), channel, { kind: 'announcement', text: channel.title });
    }
    chats.selectChannel({ id: channelId(game) } as never);
    await expect.poll(() => chats.match.activeMatch()?.id, { message: `${who} opens ${game}` }).toBe(matchId(game));
  }
  const done = () => expect(chats.notices.chatModerationError(), who).toBeNull();

  return {
    device,
    player,
    chats,
    open,
    asked: (game: Game) => {
      const match = player.ownMatches().find(({ id }) => id === matchId(game));
      return match && (nextStepOf(requests.of(match), new Date()) ?? 'nothing');
    },
    async submit(game: Game) {
      await open(game);
      chats.result.handleMatchQuickSubmitResult();
      for (const [place, set] of setsOf(game).entries()) {
        chats.result.updateMatchResultSetScore(place, 'teamA', set.teamA);
        chats.result.updateMatchResultSetScore(place, 'teamB', set.teamB);
      }
      await chats.result.submitMatchResultFromChat();
      expect(chats.result.matchResultError(), who).toBeNull();
    },
    async agree(game: Game) {
      await open(game);
      await expect.poll(() => chats.match.requests()?.result?.canApprove, { message: who }).toBe(true);
      await chats.result.approveSubmittedMatchResult();
      done();
    },
    async validate(game: Game) {
      await open(game);
      await expect.poll(chats.result.isAdminTurn, { message: who }).toBe(true);
      chats.result.handleMatchQuickSubmitResult();
      await expect.poll(async () => (await stored(game)).status, { message: game }).toBe('final');
      // Wait until the buttons are enabled again.
      await expect.poll(chats.result.isSettling).toBe(false);
    },
    async askForDay(game: Game, date: string) {
      await open(game);
      chats.schedule.handleMatchQuickEditSchedule();
      chats.schedule.onMatchScheduleDateInput(date);
      await chats.schedule.submitMatchScheduleProposalFromChat();
      expect(chats.schedule.matchScheduleError(), who).toBeNull();
    },
    async agreeWithDay(game: Game) {
      await open(game);
      const waiting = () => chats.match.requests()?.schedule.find(({ canApprove }) => canApprove);
      await expect.poll(waiting, { message: who }).toBeTruthy();
      await chats.schedule.approveScheduleRequest(waiting()!);
      done();
    },
    async setDay(game: Game) {
      await open(game);
      await expect.poll(chats.schedule.isScheduleRequestReadyForAdminValidation).toBe(true);
      chats.schedule.handleMatchQuickEditSchedule();
      await expect.poll(async () => (await stored(game)).rescheduleMeta?.status).toBe('scheduled');
      await expect.poll(chats.schedule.isSettling).toBe(false);
      done();
    },
    /** Types "@joão", and selects one of the suggested players. */
    async call(someone: Who, id: string) {
      const { composer, selection } = chats;
      chats.selectChannel({ id } as never);
      await expect.poll(selection.activeChannelId).toBe(id);
      composer.type('@joão');
      composer.mentions.updateActiveMentionQuery('@joão', 5);
      const offered = () => composer.mentions.mentionPickerCandidates();
      await expect.poll(() => offered().some(({ userId }) => userId === someone)).toBe(true);
      expect(new Set(offered().map(({ mentionLabel }) => mentionLabel)).size).toBe(offered().length);
      composer.mentions.selectMentionCandidate(offered().find(({ userId }) => userId === someone)!);
      await composer.sendMessage();
    },
    async askForSubstitute(game: Game) {
      await open(game);
      await chats.substitutes.handleMatchQuickRequestSubstitute();
      done();
    },
    async nameSubstitute(game: Game, substitute: Who) {
      await open(game);
      const waiting = () => chats.match.requests()?.substitutes.find(({ canAssign }) => canAssign);
      await expect.poll(waiting, { message: who }).toBeTruthy();
      await chats.substitutes.openSubstitutePicker(waiting()!);
      const candidates = chats.substitutes.filteredSubstituteCandidates();
      const chosen = candidates.find(({ member }) => member.clubPlayerId === cardIdOf(substitute))!;
      chats.substitutes.selectSubstituteCandidate(chosen);
      await chats.substitutes.confirmSubstituteSelection();
      expect(chats.substitutes.substitutePickerError()).toBeNull();
      return candidates.map(({ member }) => whoIs(member.clubPlayerId!)).sort();
    },
  };
}

const phones = {} as Record<(typeof withAccount)[number], Phone>;

/** The next step of each player in a match. Only includes accounts that have the match among their own. */
const asked = (game: Game) => () =>
  Object.fromEntries(withAccount.flatMap((who) => (phones[who]?.asked(game) ? [[who, phones[who].asked(game)]] : [])));
const expectAsked = (game: Game, wanted: Partial<Record<Who, string>>) =>
  expect.poll(asked(game), { message: game }).toEqual(wanted);

let seenPushes = 0;
/** The accounts that have received pushes since the last call. */
async function accountsWithPush(): Promise<string> {
  const pushes = await hook<{ to: string }[]>('GET', 'pushes');
  const since = pushes.slice(seenPushes);
  seenPushes = pushes.length;
  return [...new Set(since.map(({ to }) => to))].sort().join(' ');
}

async function inviteSofia(): Promise<Phone> {
  const email = { email: 'sofia@clube.test', normalizedEmail: 'sofia@clube.test' };
  const invite = {
    ...email,
    clubId: 'clube-marlume',
    playerId: cardIdOf('sofia'),
    status: 'pending',
    token: 'for-sofia',
  };
  await hook('PUT', 'documents/clubInvites/for-sofia', invite);
  const device = await openPlayer('sofia');
  await device.get(PlayerInviteAcceptanceService).acceptInviteToken('for-sofia', 'for-sofia');
  return openPhone('sofia', device);
}

/** Bruno changes his name on another device. */
async function renameBruno(name: string): Promise<void> {
  const laptop = await openPlayer('bruno', 'bruno-laptop');
  await laptop.get(CurrentUserService).updateProfileFields({ name });
  await laptop.get(DivisionMembershipService).syncCurrentUserProfile({ userId: 'bruno', displayName: name });
}

async function leave({ device }: Phone, who: Who): Promise<void> {
  const members = device.get(DivisionMembershipService).getMembersForDivision(divisionId(people[who].division));
  const leaving = members.find(({ clubPlayerId }) => clubPlayerId === cardIdOf(who))!;
  await device.get(SeasonRosterService).withdrawPlayer(leaving, 'substitute');
}

/** The accounts that may submit a result under the access rules, even if the app does not offer it. */
async function whoMaySubmit(game: Game, phonesAround: readonly Phone[]): Promise<string[]> {
  const tries = phonesAround.map(async ({ device, player }) => {
    const submission = {
      divisionId: divisionOf(game),
      matchId: matchId(game),
      score: [6, 6].map((teamA) => ({ teamA, teamB: 0 })),
    };
    const by = { submittedByName: sharedName, submittedByUserId: player.userId() };
    const entered = device.get(MatchService).submitResultFromChat({ ...submission, ...by });
    return entered.then(
      () => player.userId(),
      () => [],
    );
  });
  return (await Promise.all(tries)).flat();
}

/** The players submit the results, and the owner validates them. */
async function settle(owner: Phone, entering: Partial<Record<Game, Phone>>): Promise<void> {
  const entries = Object.entries(entering) as [Game, Phone][];
  await Promise.all(entries.map(([game, phone]) => phone.submit(game)));
  for (const [game] of entries) await owner.validate(game);
}

/** The kinds of the system messages in a division's channel. */
async function kindsPostedInDivision(number: number) {
  const id = `${leagueId}__division__${divisionId(number)}`;
  return (await storedMessages()).flatMap(({ data }) => (data['channelId'] === id ? (data['systemKind'] ?? []) : []));
}

/** "ana 7 +8": points, and games won less those lost. */
async function tableOf(number: number, { device }: Phone): Promise<string> {
  await device.get(LeagueDataSyncService).ensureActiveSeasonOverviewFresh(leagueId, { force: true });
  const rows = device.get(StandingsService).getStandingsForDivision(divisionId(number));
  const signed = (games: number) => (games < 0 ? `${games}` : `+${games}`);
  const lines = rows.map(({ playerId, totalPoints, gameDiff, rosterRole }) =>
    [rosterRole === 'season_sub' ? 'Sub' : whoIs(playerId), totalPoints, signed(gameDiff)].join(' '),
  );
  return lines.join(', ');
}

async function placesOfSeason(number: number): Promise<Record<string, string>> {
  const season = `${leagueId}-season-${number}-`;
  const found = await hook<{ data: Record<string, string> }[]>('GET', 'collections/divisionMembers');
  const places = found.map(({ data }) => data).filter((place) => place['divisionId']!.startsWith(season));
  const groups = groupedBy(places, (place) => place['divisionId']!.replace(season, ''));
  const names = (group: typeof places) => group.map((place) => whoIs(place['clubPlayerId']!)).sort();
  return Object.fromEntries([...groups].map(([name, group]) => [name, names(group).join(' ')]));
}

/** Stores the calendar above in the same way as the dashboard. */
async function startSeason({ device }: Phone): Promise<void> {
  const league = device.get(LeagueContextService).selectedLeague()!;
  const season = device.get(SeasonContextService).getActiveSeasonForLeague(leagueId)!;
  await device.get(LeagueDataSyncService).ensureActiveSeasonOverviewFresh(leagueId, { force: true });
  const players = [1, 2].flatMap((number) =>
    device.get(DivisionMembershipService).getMembersForDivision(divisionId(number)),
  );
  const placeOf = (who: string) => players.find(({ clubPlayerId }) => clubPlayerId === cardIdOf(who))!;
  const team = (pair: string) => teamOf(...(pair.split(' ').map(placeOf) as [DivisionMember, DivisionMember]));
  const games = Object.entries(rounds) as [Game, (typeof rounds)[Game]][];
  const began = await device.get(FirebaseDataService).startSeason({
    ...{ leagueId, setupStatus: 'active', setupUpdatedAt: nowText(), players },
    settings: league.structureSettings,
    season: device.get(SeasonRosterService).buildRosterLock(season),
    rounds: [...new Map(games.map(([game]) => [roundOf(game), game])).entries()].map(([id, game]) =>
      aRound({ id, seasonId, divisionId: divisionOf(game), number: Number(game[2]), name: `Jornada ${game[2]}` }),
    ),
    matches: games.map(([game, [winners, losers]]) =>
      aMatch({
        ...{ id: matchId(game), seasonId, divisionId: divisionOf(game), roundId: roundOf(game) },
        ...{ scheduledDate: `2026-02-0${game[2]}`, scheduledStartTime: '19:00', scheduledEndTime: '20:30' },
        ...{ teamA: team(winners), teamB: team(losers) },
      }),
    ),
  });
  expect(began).toBe(true);
}

it('distinguishes sixteen players with the same name through a whole season', async () => {
  // The SDK logs each denied write and each retry.
  vi.spyOn(console, 'warn').mockReturnValue();
  await createLeague();
  const olga = await openPhone('olga');
  await startSeason(olga);
  const atFirst = withAccount.filter((who) => who !== 'sofia');
  await Promise.all(atFirst.map(async (who) => (phones[who] = await openPhone(who))));
  const { ana, bruno, carla, duarte, eva, filipe, gil, helena, nuno } = phones;
  const [submit, answer] = ['submit', 'answer_result'];

  // Three players accept a result: no admin has to validate it, and no other user is asked.
  await expectAsked('1.1.1', { ana: submit, bruno: submit, carla: submit, duarte: submit });
  await ana.submit('1.1.1');
  expect(await accountsWithPush()).toBe('bruno carla duarte');
  await expectAsked('1.1.1', { ana: 'nothing', bruno: answer, carla: answer, duarte: answer });
  for (const phone of [bruno, carla, duarte]) await phone.agree('1.1.1');
  expect((await stored('1.1.1')).status).toBe('final');

  // Sofia gets an account. Her daughter has the same email address, but gets no account.
  await expectAsked('1.1.2', {});
  phones.sofia = await inviteSofia();
  await expectAsked('1.1.2', { sofia: submit });
  await settle(olga, { '1.1.2': phones.sofia });
  const { sofia } = phones;

  // Bruno changes his name on another device. He can't play, and Carla chooses Nuno as his substitute.
  await renameBruno('João Silva Santos');
  expect(bruno.player.currentUser()?.name).toBe(sharedName);
  await accountsWithPush();
  await bruno.askForSubstitute('1.2.1');
  expect(await accountsWithPush()).toBe('carla');
  expect(await kindsPostedInDivision(1)).toEqual(['substitute_request_broadcast']);
  const free = all.filter((who) => !['ana', 'bruno', 'carla', 'sofia'].includes(who));
  expect(await carla.nameSubstitute('1.2.1', 'nuno')).toEqual(free.sort());
  expect(await accountsWithPush()).toBe('bruno nuno');
  await expectAsked('1.2.1', { ana: submit, carla: submit, nuno: submit, sofia: submit });
  expect(await whoMaySubmit('1.2.1', [bruno, duarte, eva, filipe, gil, helena])).toEqual([]);
  await sofia.submit('1.2.1');
  await expectAsked('1.2.1', { ana: answer, carla: answer, nuno: answer, sofia: 'nothing' });
  for (const phone of [nuno, ana, carla]) await phone.agree('1.2.1');
  expect((await stored('1.2.1')).status).toBe('final');

  // Nuno mentions one of eight players in the division's chat. Only this player gets a push.
  await accountsWithPush();
  await nuno.call('gil', `${leagueId}__division__${divisionId(2)}`);
  expect(await accountsWithPush()).toBe('gil');
  eva.chats.selectChannel({ id: `${leagueId}__division__${divisionId(2)}` } as never);
  const signature = (who: Who) => eva.chats.names.nameOf(who, sharedName);
  await expect.poll(() => [signature('nuno'), signature('gil')]).toEqual(['João Silva (5)', 'João Silva (3)']);

  // Filipe requests another date. The others accept it, and Olga sets it.
  await filipe.askForDay('2.2.1', '2031-01-01');
  expect(await accountsWithPush()).toBe('eva gil nuno');
  await expectAsked('2.2.1', { eva: 'answer_date', filipe: submit, gil: 'answer_date', nuno: 'answer_date' });
  for (const phone of [eva, gil, nuno]) await phone.agreeWithDay('2.2.1');
  await olga.setDay('2.2.1');
  await expectAsked('2.2.1', { eva: 'nothing', filipe: 'nothing', gil: 'nothing', nuno: 'nothing' });
  expect((await stored('2.2.1')).scheduledDate).toBe('2031-01-01');

  await settle(olga, { '2.1.1': eva, '2.1.2': nuno, '2.2.1': gil, '2.2.2': helena });

  // Helena leaves before her last match. Eva chooses a substitute without an account.
  await accountsWithPush();
  await leave(olga, 'helena');
  expect(await accountsWithPush()).toBe('eva');
  await eva.nameSubstitute('2.3.1', 'primo');
  await helena.device.get(LeagueDataSyncService).refreshLeague(leagueId);
  await expectAsked('2.3.1', { eva: submit, gil: submit, nuno: submit });
  expect(await whoMaySubmit('2.3.1', [helena, ana, filipe])).toEqual([]);

  await settle(olga, { '1.2.2': duarte, '1.3.1': bruno, '1.3.2': sofia, '2.3.1': eva, '2.3.2': filipe });

  // Bruno gets no points for the match that he missed, and neither does Nuno, who replaced him.
  expect(await tableOf(1, olga)).toBe(
    'ana 7 +8, carla 7 +1, duarte 7 -2, filha 5 +0, sofia 5 -3, avo 5 -9, tio 5 -11, bruno 4 +8',
  );
  expect(await tableOf(2, olga)).toBe(
    'nuno 9 +20, filipe 9 +19, neto 7 +5, eva 5 -2, primo 5 -5, gil 5 -6, vizinha 3 -17, helena 4 -5, Sub 0 +0',
  );

  // Two players are promoted and two are relegated. Each device then shows the new division of its user.
  const transitions = olga.device.get(SeasonTransitionService);
  transitions.closeSeasonAndCreateNextWithTransitions(leagueId);
  await transitions.whenStored(leagueId);
  expect(await placesOfSeason(2)).toEqual({
    'division-1': 'ana avo carla duarte filha filipe nuno sofia',
    'division-2': 'bruno eva gil neto primo tio vizinha',
    'player-pool': 'helena',
  });
  const next = `${leagueId}-season-2`;
  const playsNow = async (who: (typeof withAccount)[number]) => {
    const { device, player } = phones[who];
    await device.get(LeagueDataSyncService).refreshLeague(leagueId);
    const place = player.currentDivisionMembership();
    return place ? `${whoIs(place.clubPlayerId!)} ${place.divisionId.replace(`${next}-division-`, '')}` : 'nowhere';
  };
  expect(await Promise.all(withAccount.map(playsNow))).toEqual([
    ...['ana 1', 'bruno 2', 'carla 1', 'duarte 1', 'eva 2', 'filipe 1', 'gil 2', 'nowhere', 'nuno 1', 'sofia 1'],
  ]);
});
