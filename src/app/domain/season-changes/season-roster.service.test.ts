import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openLeague } from '../../../testing/opened-league';
import { openWorld } from '../../../testing/open-world';
import { CodedError } from '../../core/connection/failure.rules';
import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { ChatService } from '../chat/chat.service';
import { matchParticipants } from '../match-workflow/match-channel';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { playersOf } from '../../core/names/match-seats.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import { clock } from '../../core/tools/clock';
import { MatchService } from '../matches/match.service';
import { RosterNewsService } from './roster-news.service';
import { SeasonRosterService } from './season-roster.service';
import { StandingsService } from '../standings/standings.service';

openWorld();

async function openRoster(leagueId: string) {
  const season = await openLeague(leagueId);
  return { season, roster: TestBed.inject(SeasonRosterService), divisionId: `${season.id}-division-1` };
}

const memberNamed = (divisionId: string, name: string): DivisionMember =>
  TestBed.inject(DivisionMembershipService)
    .getMembersForDivision(divisionId)
    .find(({ displayName }) => displayName === name)!;

const namesIn = (divisionId: string) =>
  TestBed.inject(DivisionMembershipService)
    .getMembersForDivision(divisionId)
    .map(({ displayName }) => displayName)
    .sort();

describe('the season roster', () => {
  beforeEach(() => hook('POST', 'reset', { seed: 'clube' }));

  it('can be locked once every division is full', async () => {
    const { season, roster } = await openRoster('liga-noturna');
    expect(roster.getRosterLockState(season).source).toBe('open');
    await roster.lockRoster(season);

    const again = await openRoster('liga-noturna');
    expect(again.roster.getRosterLockState(again.season)).toMatchObject({ locked: true, source: 'manual' });
    expect(again.season.rosterLockedByName).toBe('Olga Dias');
  });

  it('keeps the place of a player who leaves, and requests a substitute in each open match', async () => {
    const { season, roster, divisionId } = await openRoster('liga-de-verao');
    const ana = memberNamed(divisionId, 'Ana Reis');
    const result = await roster.withdrawPlayer(ana, 'inactive', ' Lesão ');
    expect(result).toMatchObject({ requestsCreated: 2, requestFailures: 0 });
    expect(roster.getRosterCapacityState(season)).toMatchObject({ missingSlots: 1, complete: false });

    const again = await openRoster('liga-de-verao');
    const withdrawn = memberNamed(again.divisionId, 'Ana Reis');
    // All members of the league can read the place, so the reason is in another document.
    expect(withdrawn.seasonRosterExit).toMatchObject({ reason: undefined, performedByName: 'Olga Dias' });
    expect(await hook('GET', `documents/seasonExitReasons/${ana.id}`)).toMatchObject({ data: { reason: 'Lesão' } });
    const rows = TestBed.inject(StandingsService).getStandingsForDivision(divisionId);
    expect(rows.map(({ playerName, totalPoints, rosterRole }) => `${playerName} ${totalPoints} ${rosterRole}`)).toEqual(
      ['Bruno Sá 3 player', 'Carla Pinto 1 player', 'Duarte Luz 1 player', 'Ana Reis 3 withdrawn', 'Sub 0 season_sub'],
    );
    await expect(again.roster.withdrawPlayer(withdrawn, 'inactive')).rejects.toThrow('já foi retirado');
    await expect(again.roster.withdrawPlayer(memberNamed(divisionId, 'Sub'), 'inactive')).rejects.toThrow('lugar Sub');

    const match = TestBed.inject(MatchService).getMatchesForDivision(divisionId).at(-1)!;
    expect(match.substitutions).toMatchObject([
      { status: 'requested', replacedPlayerName: 'Ana Reis', partnerPlayerName: 'Duarte Luz' },
    ]);
    const [channel] = await TestBed.inject(FirebaseReadService).getChatChannelsByIds([
      match.substitutions![0]!.sourceChannelId!,
    ]);
    expect(channel).toMatchObject({ status: 'active', title: 'Sub / Duarte Luz vs Bruno Sá / Carla Pinto' });
    expect(channel?.participantUserIds).toEqual(expect.arrayContaining(['duarte', 'bruno', 'carla']));
    expect(channel?.participantUserIds).not.toContain('ana');
    const members = TestBed.inject(DivisionMembershipService).getMembersForDivision(divisionId);
    expect(matchParticipants(match, members).participantNames).toEqual(channel?.participantNames);
    const [message] = await TestBed.inject(FirebaseReadService).getLatestMessagesForChannel(channel!.id, 5);
    expect(message).toMatchObject({ systemKind: 'substitute_requested', text: expect.stringContaining('Ana Reis') });
  });

  it('counts no request for a match in which the leaving player already has a substitute', async () => {
    const { roster, divisionId } = await openRoster('liga-de-verao');
    const ana = memberNamed(divisionId, 'Ana Reis');
    const matches = TestBed.inject(MatchService);
    await matches.assignSubstitute({
      divisionId,
      matchId: matches.getMatchesForDivision(divisionId).at(-1)!.id,
      replacedPlayerId: personIdOf(ana),
      replacedPlayerName: ana.displayName,
      substitutePlayerId: 'zita',
      substitutePlayerName: 'Zita Vale',
    });
    const result = await roster.withdrawPlayer(ana, 'inactive');
    expect(result).toMatchObject({ requestsCreated: 1, requestFailures: 0 });
  });

  it('gives a withdrawn player the place back, as long as a "Sub" keeps it', async () => {
    const { roster, divisionId } = await openRoster('liga-de-verao');
    const before = namesIn(divisionId);
    await roster.withdrawPlayer(memberNamed(divisionId, 'Ana Reis'), 'inactive');

    const again = await openRoster('liga-de-verao');
    const withdrawn = memberNamed(divisionId, 'Ana Reis');
    expect(again.roster.canReturn(withdrawn)).toBe(true);
    expect(again.roster.getReplacedMember(memberNamed(divisionId, 'Sub'))).toEqual(withdrawn);
    for (let tries = 0; tries < 2; tries++) {
      expect(await again.roster.returnPlayer(withdrawn)).toMatchObject({ leagueStatus: 'active' });
    }
    await expect(again.roster.returnPlayer({ ...withdrawn, id: `${withdrawn.id}-nobody` })).rejects.toThrow(
      'já não está nesta época',
    );

    await openRoster('liga-de-verao');
    expect(namesIn(divisionId)).toEqual(before);
    expect(memberNamed(divisionId, 'Ana Reis')).toMatchObject({ leagueStatus: 'active', seasonRosterExit: undefined });
    const match = TestBed.inject(MatchService).getMatchesForDivision(divisionId).at(-1)!;
    expect(match.substitutions).toMatchObject([{ status: 'cancelled', replacedPlayerName: 'Ana Reis' }]);
    const [channel] = await TestBed.inject(FirebaseReadService).getChatChannelsByIds([
      match.substitutions![0]!.sourceChannelId!,
    ]);
    expect(channel).toMatchObject({ title: 'Ana Reis / Duarte Luz vs Bruno Sá / Carla Pinto' });
    expect(channel?.participantUserIds).toContain('ana');
  });

  it('lets the next admin post the substitute requests that are missing after a lost connection', async () => {
    const { roster, divisionId } = await openRoster('liga-de-verao');
    vi.spyOn(TestBed.inject(ChatService), 'tellOnce').mockRejectedValue(new CodedError('unavailable'));
    const result = await roster.withdrawPlayer(memberNamed(divisionId, 'Ana Reis'), 'substitute');
    expect(result).toMatchObject({ requestsCreated: 0, requestFailures: 2 });

    await openRoster('liga-de-verao');
    const asked = async () => {
      const messages = await hook<{ data: Record<string, unknown> }[]>('GET', 'collections/messages');
      return messages.filter(({ data }) => data['systemKind'] === 'substitute_requested').length;
    };
    const postMissingRequests = () =>
      TestBed.inject(RosterNewsService).askForThoseLeft(TestBed.inject(MatchService).getMatchesForDivision(divisionId));
    await postMissingRequests();
    expect(await asked()).toBe(0);
    const later = vi.spyOn(clock, 'now').mockReturnValue(new Date(Date.now() + 120_000));
    await postMissingRequests();
    later.mockRestore();
    expect(await asked()).toBe(2);
  });

  it('replaces a player who has not played yet by a free one', async () => {
    const seasonId = 'liga-noturna-season-1';
    const poolId = `${seasonId}-player-pool`;
    const matchId = `${seasonId}-division-1-round-1-match-1`;
    await hook('PUT', `documents/matches/${matchId}`, {
      seasonId,
      divisionId: `${seasonId}-division-1`,
      roundId: `${seasonId}-division-1-round-1`,
      teamA: { player1Name: 'Ana Reis', player2Name: 'Bruno Sá' },
      teamB: { player1Name: 'Carla Pinto', player2Name: 'Duarte Luz' },
      status: 'scheduled',
    });
    await hook('PUT', 'documents/divisionMembers/zita', {
      ...aDivisionMember({ divisionId: poolId, userId: 'zita', displayName: 'Zita Vale', leagueStatus: 'substitute' }),
      seasonRosterExit: { status: 'withdrawn', destination: 'substitute', effectiveAt: '2026-05-01T10:00:00.000Z' },
    });
    const { roster, divisionId } = await openRoster('liga-noturna');
    const ana = memberNamed(divisionId, 'Ana Reis');
    const zita = memberNamed(poolId, 'Zita Vale');
    expect(roster.getEligibleDirectReplacements(ana)).toEqual([zita]);
    await expect(roster.directReplacePlayer(ana, memberNamed(divisionId, 'Bruno Sá'), 'inactive')).rejects.toThrow(
      'fora das divisões',
    );
    const chat = TestBed.inject(ChatService);
    const channel = chat.ensureMatchChannel({
      leagueId: 'liga-noturna',
      matchId,
      title: 'Jogo',
      participantUserIds: ['ana', 'bruno', 'carla', 'duarte'],
      participantNames: ['Ana Reis', 'Bruno Sá', 'Carla Pinto', 'Duarte Luz'],
    });
    await chat.persistMatchChannel(channel);
    await roster.directReplacePlayer(ana, zita, 'substitute');
    expect(chat.getChannelById(chat.getMatchChannelId('liga-noturna', matchId))).toMatchObject({
      title: 'Zita Vale / Bruno Sá vs Carla Pinto / Duarte Luz',
      participantUserIds: ['bruno', 'carla', 'duarte', 'zita'],
    });

    await openRoster('liga-noturna');
    expect(namesIn(divisionId)).toEqual(['Bruno Sá', 'Carla Pinto', 'Duarte Luz', 'Zita Vale']);
    expect(namesIn(poolId)).toEqual(['Ana Reis']);
    expect(memberNamed(divisionId, 'Zita Vale')).toMatchObject({ leagueStatus: 'active', seasonRosterExit: undefined });
    const [match] = TestBed.inject(MatchService).getMatchesForDivision(divisionId);
    expect(playersOf(match!).map(({ name }) => name)[0]).toBe('Zita Vale');
  });
});
