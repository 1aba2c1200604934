import { TestBed } from '@angular/core/testing';

import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { aMatch } from '../../core/data/matches/match.fixture';
import type { Match, MatchSetScore } from '../../core/data/matches/match.record';
import { DivisionMembershipService } from '../divisions/division-membership.service';
import { playerNamesOf } from './match-players.rules';
import { MatchResultFlowService } from './match-result-flow.service';
import { MatchService } from './match.service';

const divisionId = 'liga-season-1-division-1';
const reference = { divisionId, matchId: 'jogo' };
const sets = (...games: [number, number][]): MatchSetScore[] => games.map(([teamA, teamB]) => ({ teamA, teamB }));
const won = sets([6, 4], [6, 3]);

const open = (...matches: Partial<Match>[]): MatchService => {
  const service = TestBed.inject(MatchService);
  service.setSeasonMatches(
    'liga-season-1',
    matches.map((fields) => aMatch({ id: 'jogo', divisionId, seasonId: 'liga-season-1', ...fields })),
  );
  return service;
};

describe('match changes', () => {
  let upsertMatch: ReturnType<typeof spyOnWrites>;
  const spyOnWrites = () => vi.spyOn(TestBed.inject(FirebaseDataService), 'upsertMatch').mockResolvedValue(undefined);
  beforeEach(() => {
    upsertMatch = spyOnWrites();
  });

  it('a new result takes back what was decided about the last one', async () => {
    const matches = open({
      status: 'conflict',
      workflowMeta: { conflictReason: 'Errado', confirmedByName: 'Rita', upcomingPublishedAt: '2026-05-01' },
    });
    const submittedAt = '2026-05-02T20:00:00.000Z';
    const match = await matches.submitResultFromChat({ ...reference, score: won, submittedByName: ' ', submittedAt });
    expect(match).toMatchObject({ status: 'submitted', score: won });
    expect(match.workflowMeta).toEqual({ submittedByName: 'Jogador', submittedAt, upcomingPublishedAt: '2026-05-01' });
    expect(matches.getMatchById(divisionId, 'jogo')).toBe(match);
    expect(upsertMatch).toHaveBeenCalledExactlyOnceWith(match);
  });

  it('sets that somebody has typed and not sent are neither stored nor laid over a sent result', async () => {
    const matches = open({ status: 'scheduled' }, { id: 'outro', status: 'submitted', score: won });
    const typed = TestBed.inject(MatchResultFlowService);
    for (const id of ['jogo', 'outro']) typed.updateSetScore(id, 0, 1, 6);
    expect(matches.getMatchById(divisionId, 'jogo')?.score?.[0]).toEqual({ teamA: 1, teamB: 6 });
    expect(matches.getMatchById(divisionId, 'outro')?.score).toEqual(won);

    await matches.recordChatPublication({ ...reference, kind: 'upcoming', channelIds: ['c'], publishedByName: 'Rita' });
    expect(upsertMatch.mock.calls[0]?.[0].score).toBeUndefined();
  });

  it('an admin confirms the submitted score', async () => {
    const match = await open({ status: 'submitted', score: won }).finalizeResultFromChat({
      ...reference,
      score: [],
      validatedByName: 'Rita',
    });
    expect(match).toMatchObject({ status: 'final', score: won });
    expect(match.workflowMeta).toMatchObject({ confirmedByName: 'Rita', finalizedByName: 'Rita' });
  });

  it.each([
    [
      'Jogo não encontrado.',
      (matches: MatchService) => matches.submitResultFromChat({ ...reference, matchId: 'x', score: won }),
    ],
    [
      'Este jogo já está finalizado.',
      (matches: MatchService) => matches.submitResultFromChat({ ...reference, score: won }),
    ],
    ['Preenche pelo menos um set do resultado.', (matches: MatchService) => matches.finalizeResultFromChat(reference)],
    [
      'A alteração de data não tem uma nova data/hora válida.',
      (matches: MatchService) => matches.applyScheduleChangeFromChat(reference),
    ],
    [
      'Jogador de origem e substituto são obrigatórios.',
      (matches: MatchService) =>
        matches.replacePlayerInOpenMatches({ divisionId, replacedPlayerName: 'Ana', replacementPlayerName: ' ' }),
    ],
  ])('%s', async (message, change) => {
    await expect(change(open({ status: 'final' }))).rejects.toThrow(message);
    expect(upsertMatch).not.toHaveBeenCalled();
  });

  it('stays on screen when it could not be stored, and says so', async () => {
    upsertMatch.mockRejectedValue(new Error('sem rede'));
    const matches = open({});
    await expect(matches.submitResultFromChat({ ...reference, score: won })).rejects.toThrow('sem rede');
    expect(matches.getMatchById(divisionId, 'jogo')?.status).toBe('submitted');
  });

  it('one player has one substitution, whatever name the request uses', async () => {
    TestBed.inject(DivisionMembershipService).setSeasonMembers('liga-season-1', [
      aDivisionMember({ divisionId, displayName: 'Ana Lopes', formerNames: ['Ana'] }),
    ]);
    const matches = open({});
    const requestedAt = '2026-05-02T20:00:00.000Z';
    await matches.registerSubstituteRequest({ ...reference, replacedPlayerName: 'Ana Lopes', requestedAt });
    await matches.assignSubstitute({ ...reference, replacedPlayerName: ' ANA ', substitutePlayerName: 'Zita' });
    const match = await matches.registerSubstituteRequest({
      ...reference,
      replacedPlayerName: 'Ana',
      requestedByName: 'Rui',
    });
    expect(match.substitutions).toEqual([
      expect.objectContaining({
        id: 'jogo__substitution__ana',
        status: 'assigned',
        replacedPlayerName: 'Ana',
        substitutePlayerName: 'Zita',
        requestedByName: 'Rui',
        requestedAt,
        origin: 'player_request',
      }),
    ]);
  });

  it('a replaced player leaves the matches to come, not those played', async () => {
    const teamB = { player1Name: 'João Silva', player2Name: 'Rui' };
    const matches = open(
      { id: 'a', teamB },
      { id: 'b', teamB, status: 'submitted' },
      { id: 'c', teamB, score: won },
      { id: 'd' },
    );
    const changed = await matches.replacePlayerInOpenMatches({
      divisionId,
      replacedPlayerName: 'joao  silva',
      replacementPlayerName: 'Zita',
    });
    expect(changed.map(({ id }) => id)).toEqual(['a']);
    expect(matches.getMatchesForDivision(divisionId).map((match) => playerNamesOf(match)[2])).toEqual([
      'Zita',
      'João Silva',
      'João Silva',
      'Carla',
    ]);
  });

  const played = { scheduledDate: '2026-05-05', scheduledStartTime: '19:00', scheduledEndTime: '20:30' };

  it.each([
    [played, '21:00', '22:30'],
    [played, '23:30', '01:00'],
    [{}, '21:00', '22:30'],
    [{ ...played, scheduledEndTime: '19:45' }, '21:00', '21:45'],
  ])('a new start keeps the length of the match', async (schedule, start, end) => {
    const request = { ...reference, scheduledDate: '2026-05-07', scheduledStartTime: start };
    const match = await open(schedule).requestScheduleChangeFromChat(request);
    expect(match.rescheduleMeta?.proposedScheduledEndTime).toBe(end);
  });

  it('a date is asked for, asked for again, and changed', async () => {
    const matches = open({ ...played, courtName: 'Campo 1' });
    await matches.requestScheduleChangeFromChat({
      ...reference,
      scheduledDate: '2026-05-07',
      scheduledStartTime: '21:00',
    });
    const asked = await matches.requestScheduleChangeFromChat({
      ...reference,
      scheduledDate: '2026-05-08',
      scheduledStartTime: '20:00',
    });
    expect(asked).toMatchObject(played);
    expect(asked.rescheduleMeta).toMatchObject({ originalScheduledDate: '2026-05-05', originalCourtName: 'Campo 1' });

    const changed = await matches.applyScheduleChangeFromChat(reference);
    expect(changed).toMatchObject({
      scheduledDate: '2026-05-08',
      scheduledStartTime: '20:00',
      scheduledEndTime: '21:30',
    });
    expect(changed.rescheduleMeta).toMatchObject({ status: 'scheduled', resolvedByName: 'Admin' });

    const again = await matches.applyScheduleChangeFromChat({ ...reference, scheduledStartTime: '10:00' });
    expect(again).toMatchObject({
      scheduledDate: '2026-05-08',
      scheduledStartTime: '10:00',
      scheduledEndTime: '11:30',
    });
  });

  it('remembers in which chats it was announced', async () => {
    const match = await open({ workflowMeta: { submittedByName: 'Ana' } }).recordChatPublication({
      ...reference,
      kind: 'result',
      channelIds: ['a', 'b', 'a', ''],
      publishedByName: 'Rita',
    });
    expect(match.workflowMeta).toMatchObject({ submittedByName: 'Ana', resultPublishedChannelIds: ['a', 'b'] });
  });
});
