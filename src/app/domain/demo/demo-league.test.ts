import { TestBed } from '@angular/core/testing';

import { DocumentStore } from '../../core/data/document-store';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { leaguePath } from '../../core/data/leagues/league.writes';
import {
  getDefaultLeagueStructureSettings,
  type LeagueScheduling,
} from '../../core/data/leagues/league-structure.record';
import type { Match } from '../../core/data/matches/match.record';
import { aUserProfile } from '../../core/data/people/user-profile.fixture';
import { CurrentUserService } from '../../core/session/current-user.service';
import { ChatService } from '../chat/chat.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { FriendlyMatchService } from '../friendly-matches/friendly-match.service';
import { LeagueDataSyncService } from '../league-sync/league-data-sync.service';
import { MatchStepsService } from '../match-workflow/match-steps.service';
import type { WorkflowMessage } from '../match-workflow/messages/message-parts.rules';
import { MatchService } from '../matches/match.service';
import { PlayerAvailabilityService } from '../matches/player-availability.service';
import { RoundService } from '../matches/round.service';
import { SeasonTransitionService } from '../season-changes/season-transition.service';
import { SeasonContextService } from '../seasons/season-context.service';
import { StandingsService } from '../standings/standings.service';
import { demoProviders } from './demo.providers';

const leagueId = 'liga-varzino';
const seasonId = `${leagueId}-season-1`;
const division = (number: number) => `${seasonId}-division-${number}`;

/** Opens the demo mode and loads all divisions of the active season. */
async function openDemo(): Promise<void> {
  TestBed.configureTestingModule({ providers: demoProviders });
  vi.spyOn(TestBed.inject(FirebaseReadService), 'isConfigured').mockReturnValue(false);
  TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'ana', name: 'Ana Reis' }));
  await TestBed.inject(LeagueDataSyncService).ensureActiveSeasonOverviewFresh(leagueId);
}

async function withSettings(changes: Partial<ReturnType<typeof getDefaultLeagueStructureSettings>>): Promise<void> {
  const structureSettings = { ...getDefaultLeagueStructureSettings(), ...changes };
  await TestBed.inject(DocumentStore).write(leaguePath(leagueId), { structureSettings });
}
const withScheduling = (changes: Partial<LeagueScheduling>) =>
  withSettings({ scheduling: { ...getDefaultLeagueStructureSettings().scheduling, ...changes } });

const nameOfLeague = ({ name }: { name: string }) => name;
const nameOf = ({ displayName }: { displayName: string }) => displayName;
const timesOf = ({ courtName, scheduledDate, scheduledStartTime, scheduledEndTime }: Match) =>
  [courtName, scheduledDate, scheduledStartTime, scheduledEndTime].join(' ');
const scoreOf = ({ score = [] }: Match) => score.map(({ teamA, teamB }) => `${teamA}-${teamB}`).join(' ');

describe('the demo league', () => {
  beforeEach(async () => {
    localStorage.clear();
    await openDemo();
  });
  const playersOf = (number: number) =>
    TestBed.inject(DivisionMembershipService).getMembersForDivision(division(number));
  const matchesOf = (number: number) => TestBed.inject(MatchService).getMatchesForDivision(division(number));

  it('closes a season and opens the next one, with its players and matches', async () => {
    const seasons = TestBed.inject(SeasonContextService);
    const transitions = TestBed.inject(SeasonTransitionService);
    expect(transitions.closeSeasonAndCreateNextWithTransitions(leagueId)?.toSeasonId).toBe(`${leagueId}-season-2`);
    expect(await transitions.whenStored(leagueId)).toBe(true);
    expect(seasons.getSeasonsForLeague(leagueId).map(({ name, status }) => `${name} ${status}`)).toEqual([
      'Época 2 active',
      'Época 1 closed',
      'Época Piloto closed',
    ]);
    await TestBed.inject(LeagueDataSyncService).ensureActiveSeasonOverviewFresh(leagueId);
    const first = `${leagueId}-season-2-division-1`;
    expect(TestBed.inject(DivisionMembershipService).getMembersForDivision(first)).toHaveLength(8);
    expect(TestBed.inject(MatchService).getMatchesForDivision(first)).toHaveLength(14);
    await seasons.refreshLeagueSeasons('liga-corvel');
    expect(seasons.getActiveSeasonForLeague('liga-corvel')?.name).toBe('Season 1');
  });

  it('creates a league with the players of the wizard', async () => {
    const { id } = await TestBed.inject(FirebaseDataService).createLeague({
      ...{ clubId: 'clube-novo', clubName: 'Clube Novo', name: 'Liga Sol', requestId: 'a' },
      structure: { ...getDefaultLeagueStructureSettings(), divisionsCount: 2 },
      players: [{ displayName: 'Rui Novo', status: 'active', divisionNumber: 2 }],
    });
    expect(id).toBe('clube-novo--liga-sol');
    await TestBed.inject(LeagueDataSyncService).ensureActiveSeasonOverviewFresh(id);
    const members = TestBed.inject(DivisionMembershipService);
    expect(members.getMembersForDivision(`${id}-season-1-division-2`).map(nameOf)).toEqual(['Rui Novo']);
  });

  it('adds players from a list', async () => {
    const data = TestBed.inject(FirebaseDataService);
    const players = [{ displayName: 'Rui Novo', status: 'outside' }] as const;
    await data.importPlayers({ seasonId, players, seenIds: [], enteredAt: '2026-05-01T10:00:00.000Z' });
    const places = await TestBed.inject(FirebaseReadService).getDivisionMembersForLeagues([leagueId]);
    expect(places.map(nameOf)).toContain('Rui Novo');
  });

  it('gives the user a place among generated players', () => {
    expect(playersOf(2).map(nameOf).at(-1)).toBe('Jogador 9');
    expect(playersOf(3).map(nameOf).slice(0, 2)).toEqual(['Ana Reis', 'Jogador 18']);
    const members = TestBed.inject(DivisionMembershipService);
    expect(members.getMembersForDivision(`${seasonId}-player-pool`)).toEqual([]);
    expect(members.getMembershipForUserInLeague('ana', leagueId)?.divisionId).toBe(division(3));
  });

  it('keeps an edited roster on the device', async () => {
    const [first, second] = playersOf(1);
    await TestBed.inject(FirebaseDataService).changeRecords(async (records) => {
      records.removePlace(first!);
      records.changePlace(second!, { divisionId: division(2) });
    });

    TestBed.resetTestingModule();
    await openDemo();
    expect(playersOf(1).map(nameOf)).toEqual([3, 4, 5, 6, 7, 8].map((number) => `Jogador ${number}`));
    expect(playersOf(2).map(nameOf)).toContain('Jogador 2');
    expect(playersOf(3).map(nameOf)).toContain('Ana Reis');
  });

  it('dates its rounds without a time zone', () => {
    const rounds = TestBed.inject(RoundService);
    expect(rounds.getRoundsForDivision(division(1))).toHaveLength(7);
    expect(rounds.getRoundById(`${division(1)}-round-3`)).toMatchObject({
      name: 'Jornada 3',
      scheduledDate: '2026-05-05',
    });
  });

  it('plays three rounds, with later time slots when both courts are taken', async () => {
    await withSettings({ playersPerDivision: 14 });
    expect(matchesOf(1)).toHaveLength(21);
    expect(matchesOf(1).slice(0, 3).map(timesOf)).toEqual([
      'Court 1 2026-04-21 19:00 20:30',
      'Court 2 2026-04-21 19:00 20:30',
      'Court 1 2026-04-21 20:30 22:00',
    ]);
    expect(matchesOf(1).slice(0, 2).map(scoreOf)).toEqual(['6-3 6-7 6-4', '3-6 7-6 4-6']);
    expect(
      matchesOf(1)
        .map(({ status }) => status)
        .lastIndexOf('final'),
    ).toBe(8);
  });

  it('moves a match to another day if one of its players already has a match', async () => {
    await withScheduling({ gapBetweenRoundsDays: 0 });
    expect(matchesOf(1).map(({ scheduledDate }) => scheduledDate?.slice(-2))).toEqual(
      ['21', '22', '23', '24', '25', '26', '27'].flatMap((day) => [day, day]),
    );
    expect(matchesOf(1).at(-1)?.schedulingMeta?.note).toBe(
      'Used fallback default slot. Shifted from the round date to avoid a same-day player conflict.',
    );
  });

  it('schedules matches when their players are available', async () => {
    const availability = TestBed.inject(PlayerAvailabilityService);
    const free = async (player: string, startTime: string, endTime: string) => {
      const userId = playersOf(1).find(({ displayName }) => displayName === player)!.userId;
      const slots = [{ id: 'a', dayOfWeek: 2, startTime, endTime, active: true }];
      await availability.saveAvailability({ id: userId, leagueId, seasonId, userId, slots });
    };
    const firstRound = () => matchesOf(1).slice(0, 2);

    await free('Jogador 1', '20:00', '22:00');
    await free('Jogador 4', '20:15', '23:00');
    expect(
      firstRound().map(({ scheduledStartTime, schedulingMeta }) => `${scheduledStartTime} ${schedulingMeta?.mode}`),
    ).toEqual(['20:15 division_shared', '20:15 division_shared']);

    await free('Jogador 4', '08:00', '10:00');
    expect(firstRound().map(({ schedulingMeta }) => schedulingMeta?.unavailablePlayerNames ?? [])).toEqual([
      [],
      ['Jogador 4'],
    ]);
  });

  it('counts a result once an admin has confirmed it, and posts it to the players', async () => {
    const steps = TestBed.inject(MatchStepsService);
    const chat = TestBed.inject(ChatService);
    const { getStandingsForDivision } = TestBed.inject(StandingsService);
    const pointsOf = (id: string) =>
      getStandingsForDivision(division(3)).find(({ playerId }) => playerId === id)?.totalPoints;
    const before = pointsOf('ana');
    const match = matchesOf(3).find(({ status }) => status === 'scheduled')!;
    const score = [6, 6].map((teamA) => ({ teamA, teamB: 3 }));
    const says = (text: string): WorkflowMessage => ({ kind: 'announcement', text });
    const channel = chat.ensureMatchChannel({
      leagueId,
      matchId: match.id,
      title: 'Jogo',
      participantUserIds: ['ana'],
    });
    const told = () => chat.getMessagesForChannelId(channel.id).map(({ text }) => text);
    chat.startRealtimeChatForLeague(leagueId);
    const about = says('Bom jogo!');
    const submitted = await steps.submitResult({ match, channel, about, score });
    expect(matchesOf(3).find(({ id }) => id === match.id)).toMatchObject({ status: 'submitted', score });
    await steps.decideResult({ match: submitted, decision: 'validate', tells: () => [says('Final')] });
    expect(matchesOf(3).find(({ id }) => id === match.id)?.status).toBe('final');
    expect(pointsOf('ana')).toBeGreaterThan(before!);
    await expect.poll(() => chat.getChannelById(channel.id)?.status).toBe('archived');
    await chat.ensureLatestMessagesForChannel(channel.id);
    expect(told()).toEqual(['Bom jogo!', expect.stringContaining('6-3 · 6-3'), 'Final']);
  });

  it('has no matches after a reset of its season', async () => {
    const data = TestBed.inject(FirebaseDataService);
    await data.resetSeasonCompetitionData({ leagueId, seasonId, setupStatus: 'divisions_ready' });
    expect([matchesOf(1), playersOf(1)].map(({ length }) => length)).toEqual([0, 8]);
    await withSettings({ roundsPerSeason: 9 });
    // Generating a calendar sets this mode, too.
    await TestBed.inject(DocumentStore).write(leaguePath(leagueId), { dataMode: 'real' });
    expect([matchesOf(1), playersOf(1)].map(({ length }) => length)).toEqual([0, 8]);
  });

  it('gives users the role of their profile in each club', async () => {
    const roles = async () =>
      (await TestBed.inject(DocumentStore).find({ collection: 'userClubAccess/ana/clubs' })).map(
        ({ fields }) => fields['role'],
      );
    expect(await roles()).toEqual(['member', 'member']);
    TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'ana', adminRole: 'super_admin' }));
    await expect.poll(roles).toEqual(['club_owner', 'club_owner']);
  });

  it('restores the built-in leagues when the last one is deleted', async () => {
    TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'ana', adminRole: 'super_admin' }));
    const data = TestBed.inject(FirebaseDataService);
    const leagues = async () =>
      (await TestBed.inject(FirebaseReadService).getAccessibleLeagues('ana')).map(nameOfLeague);
    await expect.poll(leagues).toEqual(['Liga Corvel', 'Liga Varzino']);
    await data.changeLeague('liga-corvel', { name: 'Liga Nova' });
    await data.deleteLeagueCascade(leagueId);
    expect(await leagues()).toEqual(['Liga Nova']);
    await data.deleteLeagueCascade('liga-corvel');
    expect(await leagues()).toEqual(['Liga Corvel', 'Liga Varzino']);
    expect(matchesOf(1)).toHaveLength(14);
  });

  it('adds, changes and moves players', async () => {
    const members = TestBed.inject(DivisionMembershipService);
    const added = members.addLocalMemberToDivision(' Eva  Pinto ', division(1), '', 'Evita');
    expect(added).toMatchObject({ displayName: 'Eva  Pinto', accountStatus: 'local', leagueStatus: 'active' });
    await expect.poll(() => playersOf(1).map(nameOf)).toContain('Eva  Pinto');
    expect(members.addLocalMemberToDivision('eva pinto', division(2), '', 'evita')).toBeUndefined();

    const [first] = playersOf(2);
    expect(members.updateLocalMemberAccountSettings(first!.id, { leagueStatus: 'substitute' })?.role).toBe('player');
    await expect.poll(() => playersOf(2).find(({ id }) => id === first!.id)?.leagueStatus).toBe('substitute');
    members.moveMemberToDivision(added!.id, division(2));
    await expect.poll(() => playersOf(2).map(nameOf)).toContain('Eva  Pinto');
    expect(playersOf(1)).toHaveLength(8);
  });

  it('stores the calendar that the service generates', () => {
    const matches = TestBed.inject(MatchService);
    const withoutIds = ({ id, score, scheduledDate, status }: Match) => ({ id, score, scheduledDate, status });
    expect(matches.buildMockMatchesForDivision(division(2)).map(withoutIds)).toEqual(matchesOf(2).map(withoutIds));
  });

  it('creates and joins a friendly match', async () => {
    const store = TestBed.inject(DocumentStore);
    const channelId = `${leagueId}__global`;
    await store.write(`chats/${channelId}`, {
      ...{ leagueId, type: 'global', title: 'Geral', status: 'active', friendlyMatchesEnabled: true },
      ...{ chatSchemaVersion: 2, counterEpoch: 'a', messageCount: 3 },
    });
    await store.write(`chatChannelMemberships/${channelId}__ana`, { userId: 'ana', canRead: true, canWrite: true });
    const games = TestBed.inject(FriendlyMatchService);
    games.ensureLeagueSubscription(leagueId);
    const startsAt = new Date(Date.now() + 86_400_000).toISOString();
    const game = { leagueId, channelIds: [channelId], startsAt, capacity: 4, level: 'm3', type: 'friendly' } as const;
    expect((await games.createFriendlyMatch(game)).channelId).toBe(channelId);
    await expect.poll(() => games.getMatchesForLeague(leagueId)).toMatchObject([{ creatorName: 'Ana Reis' }]);
    expect((await store.read(`chats/${channelId}`))?.fields).toMatchObject({ messageCount: 4 });

    const { id } = games.getMatchesForLeague(leagueId)[0]!;
    await games.toggleParticipation(id, false);
    await expect.poll(() => games.getMatch(id)?.participantUserIds).toEqual([]);
    const refused = games.createFriendlyMatch({ ...game, channelIds: ['gone'] });
    await expect(refused).rejects.toMatchObject({ code: 'functions/permission-denied' });
  });

  it('keeps a changed match until the app restarts', async () => {
    const matches = TestBed.inject(MatchService);
    const match = matchesOf(1).at(-1)!;
    await matches.change({ divisionId: match.divisionId, matchId: match.id }, () => ({ courtName: 'Court 9' }));
    await matches.refreshDivisionMatches(match.divisionId);
    expect(matches.getMatchById(match.divisionId, match.id)?.courtName).toBe('Court 9');

    TestBed.resetTestingModule();
    await openDemo();
    expect(matchesOf(1).at(-1)?.courtName).toBe('Court 2');
  });
});
