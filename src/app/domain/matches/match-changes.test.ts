/*
 * Tests the changes of matches through `MatchService`, from the call down to what the backend has
 * stored. `open` fills the backend and the cache of the service with the same matches; a test can
 * then change the backend alone, which imitates another user who was faster. Many tests check both
 * sides: the stored match, and the one that the service shows. Refused or failed changes must
 * leave no trace in the stored match, and the messages are compared in Portuguese because the
 * language is fixed before each test.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { storeMatches } from '../../../testing/stored-matches';
import { aMatch } from '../../core/data/matches/match.fixture';
import type { Match, MatchSetScore } from '../../core/data/matches/match.record';
import type { AppLanguage } from '../../core/language/app-language';
import { AppLanguageService } from '../../core/language/app-language.service';
import { playersOf } from '../../core/names/match-seats.rules';
import { MatchResultFlowService } from './match-result-flow.service';
import { MatchService } from './match.service';

const divisionId = 'liga-season-1-division-1';
const reference = { divisionId, matchId: 'jogo' };
/**
 * Short form for scores: `sets([6, 4], [6, 3])` gives two sets, with the games of team A first.
 */
const sets = (...games: [number, number][]): MatchSetScore[] => games.map(([teamA, teamB]) => ({ teamA, teamB }));
const won = sets([6, 4], [6, 3]);

const ana = { replacedPlayerId: 'ana', replacedPlayerName: 'Ana' };
const zita = { substitutePlayerId: 'zita', substitutePlayerName: 'Zita' };

/**
 * Assigned by `open`, so a test has to call that before it uses `backend`.
 */
let backend: ReturnType<typeof storeMatches>;
// Test files share the storage of the browser, which includes the language.
beforeEach(() =>
  TestBed.overrideProvider(AppLanguageService, { useValue: { language: signal<AppLanguage>('pt-PT') } }),
);
/**
 * Fields given later win, so a test can override the id `jogo` when it needs several matches. The
 * cache is filled directly, without a read from the backend.
 */
const open = (...matches: Partial<Match>[]): MatchService => {
  const service = TestBed.inject(MatchService);
  const held = matches.map((fields) => aMatch({ id: 'jogo', divisionId, seasonId: 'liga-season-1', ...fields }));
  backend = storeMatches(held);
  service.setSeasonMatches('liga-season-1', held);
  return service;
};

describe('match changes', () => {
  // The conflict, the confirmation and the approvals belonged to the old score and must go, while
  // the record of the upcoming post stays. `toEqual` on the whole metadata proves that nothing
  // else is left. The blank name becomes `Jogador`.
  it('a new result clears the decisions about the last one', async () => {
    const matches = open({
      status: 'conflict',
      workflowMeta: {
        conflictReason: 'Errado',
        confirmedByName: 'Rita',
        approvedByUserIds: ['bruno'],
        upcomingPublishedAt: '2026-05-01',
      },
    });
    const submittedAt = '2026-05-02T20:00:00.000Z';
    const match = await matches.submitResultFromChat({ ...reference, score: won, submittedByName: ' ', submittedAt });
    expect(match).toMatchObject({ status: 'submitted', score: won });
    expect(match.workflowMeta).toEqual({ submittedByName: 'Jogador', submittedAt, upcomingPublishedAt: '2026-05-01' });
    expect(matches.getMatchById(divisionId, 'jogo')).toBe(match);
    expect(backend.stored('jogo')).toEqual(match);
  });

  // The typed set lives in the result flow until it is submitted. Recording a publication writes
  // the same match, so it would be the moment for an unfinished score to slip into the backend.
  it('ignore sets that were typed, but not submitted', async () => {
    const matches = open({ status: 'scheduled' });
    TestBed.inject(MatchResultFlowService).updateSetScore('jogo', 0, 1, 6);
    expect(matches.getMatchById(divisionId, 'jogo')?.score).toBeUndefined();
    await matches.recordChatPublication({ ...reference, kind: 'upcoming', channelIds: ['c'], publishedByName: 'Rita' });
    expect(backend.stored('jogo')?.score).toBeUndefined();
  });

  // `read` is the match as the user last saw it. Another user then submits a result, so saving the
  // old copy is refused, while choosing a substitute is still possible and must keep the result
  // that was submitted meanwhile.
  it('apply to the stored match, not to the cached one', async () => {
    const matches = open({ status: 'scheduled', entryCode: '4711' });
    const [read] = matches.getMatchesForDivision(divisionId);
    const workflowMeta = { submittedByName: 'Bruno' };
    // Changes the backend alone, so the cache still holds the scheduled match.
    backend.put({ ...read!, status: 'submitted', score: won, workflowMeta, updatedAt: '2026-05-02T20:00:00.000Z' });
    await expect(matches.persistMatchUpdate({ ...read!, courtName: 'Campo 2' })).rejects.toThrow('Bruno já submeteu');
    await matches.assignSubstitute({ ...reference, ...ana, ...zita });
    // Taken from the cache after the substitute was stored, so it is up to date and can be saved.
    // The missing `entryCode` must be removed from the stored match too, not filled in again from
    // the old one.
    const { entryCode: _, ...withoutCode } = matches.getMatchById(divisionId, 'jogo')!;
    await matches.persistMatchUpdate({ ...withoutCode, courtName: 'Campo 2' });
    expect(backend.stored('jogo')).toMatchObject({
      status: 'submitted',
      score: won,
      entryCode: undefined,
      courtName: 'Campo 2',
      substitutions: [{ substitutePlayerName: 'Zita' }],
      workflowMeta,
    });
  });

  // The refusal names the person if the metadata has a name, and otherwise gives the state of the
  // match. The last check shows that a refusal also updates the cache, so the user sees the match
  // that caused it.
  it.each<[Partial<Match>, string]>([
    [{ status: 'final', workflowMeta: { finalizedByName: 'Rita' } }, 'Rita já validou este jogo.'],
    [{ status: 'final' }, 'Este jogo já está finalizado.'],
    [
      { status: 'submitted', workflowMeta: { submittedByName: 'Bruno' } },
      'Bruno já submeteu um resultado para este jogo.',
    ],
  ])('refuse a late result, and show the current match: %o', async (fields, reason) => {
    const matches = open({ status: 'scheduled' });
    const [read] = matches.getMatchesForDivision(divisionId);
    backend.put({ ...read!, ...fields });
    await expect(matches.submitResultFromChat({ ...reference, score: won, submittedByUserId: 'ana' })).rejects.toThrow(
      reason,
    );
    expect(matches.getMatchById(divisionId, 'jogo')?.status).toBe(fields.status);
  });

  // The empty score means that the admin entered none. It must not replace the submitted one,
  // which becomes the final result.
  it('an admin confirms the submitted score', async () => {
    const match = await open({ status: 'submitted', score: won }).finalizeResultFromChat({
      ...reference,
      score: [],
      validatedByName: 'Rita',
    });
    expect(match).toMatchObject({ status: 'final', score: won });
    expect(match.workflowMeta).toMatchObject({ confirmedByName: 'Rita', finalizedByName: 'Rita' });
  });

  // Each row names the expected message and the call that must cause it. All of them run against a
  // final match.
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
        matches.replacePlayerInOpenMatches({ divisionId, replacedPlayerId: 'ana', replacement: { id: '', name: '' } }),
    ],
  ])('%s', async (message, change) => {
    const matches = open({ status: 'final' });
    // Compared with `toBe` and not `toEqual`, so even storing an equal copy would fail the test.
    const before = backend.stored('jogo');
    await expect(change(matches)).rejects.toThrow(message);
    expect(backend.stored('jogo')).toBe(before);
  });

  // The change fails after the service was asked for it, and the cached match must still be
  // scheduled. Showing the result early would make an unsaved score look stored.
  it('are not shown if the backend has not stored them', async () => {
    const matches = open({});
    backend.change.mockRejectedValue(new Error('sem rede'));
    await expect(matches.submitResultFromChat({ ...reference, score: won })).rejects.toThrow('sem rede');
    expect(matches.getMatchById(divisionId, 'jogo')?.status).toBe('scheduled');
  });

  // The first request calls her Ana Lopes, but the name in the match wins. The id is built from
  // the player's id, so all three calls meet in one entry. The second request adds `Rui` but
  // changes neither the assigned status nor the time of the first request.
  it('a player has one substitution, even if requests use different names', async () => {
    const matches = open({});
    const requestedAt = '2026-05-02T20:00:00.000Z';
    await matches.registerSubstituteRequest({ ...reference, ...ana, replacedPlayerName: 'Ana Lopes', requestedAt });
    await matches.assignSubstitute({ ...reference, ...ana, ...zita });
    const match = await matches.registerSubstituteRequest({
      ...reference,
      ...ana,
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

  // Zita already plays for Ana, so choosing her for Bruno is refused with the name of the person
  // who chose her, and no second entry is stored.
  it('a substitute replaces only one player of a match', async () => {
    const matches = open({});
    await matches.assignSubstitute({ ...reference, ...ana, ...zita, assignedByName: 'Rui' });
    const again = matches.assignSubstitute({
      ...{ ...reference, ...zita },
      ...{ replacedPlayerId: 'bruno', replacedPlayerName: 'Bruno' },
    });
    await expect(again).rejects.toThrow('Rui já escolheu Zita para este jogo.');
    expect(backend.stored('jogo')?.substitutions).toHaveLength(1);
  });

  it('a replaced player leaves open matches, but not those with a result', async () => {
    // Two players are called João Silva. Only one of them is replaced.
    const teamB = { player1Name: 'João Silva', player1Id: 'joao-1', player2Name: 'João Silva', player2Id: 'joao-2' };
    // Match `a` is the one that can change: `b` has a submitted result, `c` is still scheduled but
    // has a score, and `d` doesn't include the player.
    const matches = open(
      { id: 'a', teamB },
      { id: 'b', teamB, status: 'submitted' },
      { id: 'c', teamB, score: won },
      { id: 'd' },
    );
    const changed = await matches.replacePlayerInOpenMatches({
      divisionId,
      replacedPlayerId: 'joao-1',
      replacement: { id: 'zita', name: 'Zita' },
    });
    expect(changed.map(({ id }) => id)).toEqual(['a']);
    // Index 2 is the first player of team B. In `a` that is now Zita, while `b` and `c` keep João
    // Silva.
    expect(
      matches.getMatchesForDivision(divisionId).map((match) => playersOf(match).map(({ name }) => name)[2]),
    ).toEqual(['Zita', 'João Silva', 'João Silva', 'Carla']);
  });

  const played = { scheduledDate: '2026-05-05', scheduledStartTime: '19:00', scheduledEndTime: '20:30' };

  // The first two rows keep 90 minutes, and 23:30 plus 90 passes midnight to 01:00. Without times
  // the usual 90 minutes apply. The last match lasts 45 minutes, so 21:00 gives 21:45.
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

  it('a date is requested, requested again, and changed', async () => {
    const matches = open({ ...played, courtName: 'Campo 1' });
    await matches.requestScheduleChangeFromChat({
      ...reference,
      scheduledDate: '2026-05-07',
      scheduledStartTime: '21:00',
    });
    // The second request replaces the proposal, but the recorded original must still be the date
    // before the first one.
    const asked = await matches.requestScheduleChangeFromChat({
      ...reference,
      scheduledDate: '2026-05-08',
      scheduledStartTime: '20:00',
    });
    // A request alone doesn't move the match.
    expect(asked).toMatchObject(played);
    expect(asked.rescheduleMeta).toMatchObject({ originalScheduledDate: '2026-05-05', originalCourtName: 'Campo 1' });

    // No date is given, so the latest proposal applies: 8 May at 20:00, with an end 90 minutes
    // later.
    const changed = await matches.applyScheduleChangeFromChat(reference);
    expect(changed).toMatchObject({
      scheduledDate: '2026-05-08',
      scheduledStartTime: '20:00',
      scheduledEndTime: '21:30',
    });
    expect(changed.rescheduleMeta).toMatchObject({ status: 'scheduled', resolvedByName: 'Admin' });

    // Gives just a start, so the date stays. The stored end of 21:30 belongs to the start at 20:00
    // and can't be reused: 10:00 plus 90 minutes is 11:30.
    const again = await matches.applyScheduleChangeFromChat({ ...reference, scheduledStartTime: '10:00' });
    expect(again).toMatchObject({
      scheduledDate: '2026-05-08',
      scheduledStartTime: '10:00',
      scheduledEndTime: '11:30',
    });
  });

  // The call even gives the new date itself, but the score decides: the date stays and the open
  // request is rejected rather than left waiting.
  it('keep the date of a match that has a result, and reject its reschedule request', async () => {
    const asked = { status: 'requested', requestedAt: '2026-05-01', proposedScheduledDate: '2026-06-08' } as const;
    const score = [{ teamA: 6, teamB: 2 }];
    const matches = open({ scheduledDate: '2026-05-05', status: 'submitted', score, rescheduleMeta: asked });
    const changed = await matches.applyScheduleChangeFromChat({ ...reference, scheduledDate: '2026-06-08' });
    expect(changed).toMatchObject({ scheduledDate: '2026-05-05', rescheduleMeta: { status: 'rejected' } });
  });

  // The repeated and the empty channel id are dropped, and the name of the submitter survives
  // beside the new fields.
  it('store the channels in which a match was published', async () => {
    const match = await open({ workflowMeta: { submittedByName: 'Ana' } }).recordChatPublication({
      ...reference,
      kind: 'result',
      channelIds: ['a', 'b', 'a', ''],
      publishedByName: 'Rita',
    });
    expect(match.workflowMeta).toMatchObject({ submittedByName: 'Ana', resultPublishedChannelIds: ['a', 'b'] });
  });
});
