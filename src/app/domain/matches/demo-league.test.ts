import { TestBed } from '@angular/core/testing';

import { CurrentUserService } from '../../core/session/current-user.service';
import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import {
  getDefaultLeagueStructureSettings,
  type LeagueScheduling,
} from '../../core/data/leagues/league-structure.record';
import type { Match } from '../../core/data/matches/match.record';
import { aUserProfile } from '../../core/data/people/user-profile.fixture';
import { localDate } from '../../core/tools/calendar.rules';
import { demoLeagues } from '../../core/selection/demo-leagues';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { MatchService } from './match.service';
import { PlayerAvailabilityService } from './player-availability.service';
import { RoundService } from './round.service';
import { SeasonContextService } from '../seasons/season-context.service';

const seasonId = 'liga-varzino-season-1';
const division = (number: number) => `${seasonId}-division-${number}`;

const openDemo = () => {
  vi.spyOn(TestBed.inject(FirebaseReadService), 'isConfigured').mockReturnValue(false);
  TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'ana', name: 'Ana Reis' }));
  TestBed.inject(LeagueContextService).setAvailableLeagues(demoLeagues);
};

const withSettings = (changes: Partial<ReturnType<typeof getDefaultLeagueStructureSettings>>) => {
  const structureSettings = { ...getDefaultLeagueStructureSettings(), ...changes };
  TestBed.inject(LeagueContextService).updateLeague({ ...demoLeagues[0]!, structureSettings });
};
const withScheduling = (changes: Partial<LeagueScheduling>) =>
  withSettings({ scheduling: { ...getDefaultLeagueStructureSettings().scheduling, ...changes } });

const nameOf = ({ displayName }: { displayName: string }) => displayName;
const timesOf = ({ courtName, scheduledDate, scheduledStartTime, scheduledEndTime }: Match) =>
  [courtName, scheduledDate, scheduledStartTime, scheduledEndTime].join(' ');
const scoreOf = ({ score = [] }: Match) => score.map(({ teamA, teamB }) => `${teamA}-${teamB}`).join(' ');

describe('the demo league', () => {
  beforeEach(() => {
    localStorage.clear();
    openDemo();
  });

  it('closes a season and opens the next one', () => {
    const seasons = TestBed.inject(SeasonContextService);
    const today = localDate();
    expect(seasons.closeActiveSeasonAndCreateNext('liga-varzino')).toMatchObject({ name: 'Época 2', startDate: today });
    expect(seasons.getSeasonsForLeague('liga-varzino').map(({ name, status }) => `${name} ${status}`)).toEqual([
      'Época 2 active',
      'Época 1 closed',
      'Época Piloto closed',
    ]);
    expect(seasons.getActiveSeasonForLeague('liga-corvel')?.name).toBe('Season 1');
  });

  it('seats the user among generated players', () => {
    const members = TestBed.inject(DivisionMembershipService);
    expect(members.getMembersForDivision(division(2)).map(nameOf).at(-1)).toBe('Jogador 16');
    expect(members.getMembersForDivision(division(3)).map(nameOf).slice(0, 2)).toEqual(['Ana Reis', 'Jogador 18']);
    expect(members.getMembersForDivision(`${seasonId}-player-pool`)).toEqual([]);
    expect(members.getMembershipForUserInLeague('ana', 'liga-varzino')?.divisionId).toBe(division(3));
  });

  it('keeps an edited roster on the device', () => {
    const members = TestBed.inject(DivisionMembershipService);
    const [first, second] = members.getMembersForDivision(division(1));
    members.removeLocalMember(first!.id);
    members.moveMemberToDivision(second!.id, division(2));
    expect(members.addLocalMemberToDivision(' João  Sá ', division(1))?.id).toContain('-jo-o-s-');
    expect(members.addLocalMemberToDivision('joão sá', division(2))).toBeUndefined();
    expect(members.addLocalMemberToDivision('João Sá', division(2), undefined, 'Joca')).toBeDefined();

    TestBed.resetTestingModule();
    openDemo();
    const reloaded = TestBed.inject(DivisionMembershipService);
    TestBed.tick();
    expect(reloaded.members().map(nameOf)).toEqual(expect.arrayContaining(['João  Sá', 'Ana Reis', 'Jogador 80']));
    expect(reloaded.getMembersForDivision(division(1)).map(nameOf)).toEqual([
      ...[3, 4, 5, 6, 7, 8].map((number) => `Jogador ${number}`),
      'João  Sá',
    ]);
    expect(reloaded.getMembersForDivision(division(2)).map(nameOf).slice(-2)).toEqual(['Jogador 2', 'João Sá']);
  });

  it('is the only one whose roster changes on the device alone', () => {
    vi.spyOn(TestBed.inject(FirebaseReadService), 'isConfigured').mockReturnValue(true);
    const members = TestBed.inject(DivisionMembershipService);
    const ana = aDivisionMember({ divisionId: division(1), displayName: 'Ana' });
    members.setSeasonMembers(seasonId, [ana]);
    members.moveMemberToDivision(ana.id, division(2));
    expect(members.addLocalMemberToDivision('Zita', division(1))).toBeUndefined();
    expect(members.updateLocalMemberAccountSettings(ana.id, { leagueStatus: 'inactive' })).toBeUndefined();
    expect(members.members()).toEqual([ana]);
  });

  it('dates its rounds without a time zone', () => {
    const rounds = TestBed.inject(RoundService);
    expect(rounds.getRoundsForDivision(division(1))).toHaveLength(7);
    expect(rounds.getRoundById(`${division(1)}-round-3`)).toMatchObject({
      name: 'Jornada 3',
      scheduledDate: '2026-05-05',
    });
  });

  it('plays three rounds in waves on two courts', () => {
    withSettings({ playersPerDivision: 14 });
    const matches = TestBed.inject(MatchService).getMatchesForDivision(division(1));
    expect(matches).toHaveLength(21);
    expect(matches.slice(0, 3).map(timesOf)).toEqual([
      'Court 1 2026-04-21 19:00 20:30',
      'Court 2 2026-04-21 19:00 20:30',
      'Court 1 2026-04-21 20:30 22:00',
    ]);
    expect(matches.slice(0, 2).map(scoreOf)).toEqual(['6-3 6-7 6-4', '3-6 7-6 4-6']);
    expect(matches.map(({ status }) => status).lastIndexOf('final')).toBe(8);
  });

  it('moves matches away from days on which their players are taken', () => {
    withScheduling({ gapBetweenRoundsDays: 0 });
    const matches = TestBed.inject(MatchService);
    expect(matches.getMatchesForDivision(division(1)).map(({ scheduledDate }) => scheduledDate?.slice(-2))).toEqual(
      ['21', '22', '23', '24', '25', '26', '27'].flatMap((day) => [day, day]),
    );
    expect(matches.getMatchesForDivision(division(1)).at(-1)?.schedulingMeta?.note).toBe(
      'Used fallback default slot. Shifted from the round date to avoid a same-day player conflict.',
    );
  });

  it('meets when the players can', async () => {
    const availability = TestBed.inject(PlayerAvailabilityService);
    const players = TestBed.inject(DivisionMembershipService).getMembersForDivision(division(1));
    const free = async (place: number, startTime: string, endTime: string) => {
      const userId = players[place]!.userId;
      const slots = [{ id: 'a', dayOfWeek: 2, startTime, endTime, active: true }];
      await availability.saveAvailability({ id: userId, leagueId: 'liga-varzino', seasonId, userId, slots });
    };
    const firstRound = () => TestBed.inject(MatchService).getMatchesForDivision(division(1)).slice(0, 2);

    await free(0, '20:00', '22:00');
    await free(3, '20:15', '23:00');
    expect(
      firstRound().map(({ scheduledStartTime, schedulingMeta }) => `${scheduledStartTime} ${schedulingMeta?.mode}`),
    ).toEqual(['20:15 division_shared', '20:15 division_shared']);

    await free(3, '08:00', '10:00');
    expect(firstRound().map(({ schedulingMeta }) => schedulingMeta?.unavailablePlayerNames)).toEqual([
      [],
      ['Jogador 4'],
    ]);
  });

  it('shows what was changed here, until the division is read again or other people play in it', async () => {
    const matches = TestBed.inject(MatchService);
    const match = matches.getMatchesForDivision(division(1)).at(-1)!;
    await matches.persistMatchUpdate({ ...match, courtName: 'Court 9' });
    expect(matches.getMatchById(match.divisionId, match.id)?.courtName).toBe('Court 9');

    matches.upsertLocalMatch({ ...match, courtName: 'Court 9', teamA: { player1Name: 'Zita', player2Name: 'Rui' } });
    expect(matches.getMatchById(match.divisionId, match.id)?.courtName).toBe('Court 2');

    await matches.persistMatchUpdate({ ...match, courtName: 'Court 9' });
    await matches.refreshDivisionMatches(match.divisionId);
    expect(matches.getMatchById(match.divisionId, match.id)?.courtName).toBe('Court 2');
  });
});
