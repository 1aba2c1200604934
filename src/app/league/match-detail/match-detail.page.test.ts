import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap, Router } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';

import { emptyTexts } from '../../../testing/texts';
import { CurrentUserService } from '../../core/session/current-user.service';
import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { aLeague } from '../../core/data/leagues/league.fixture';
import { aMatch } from '../../core/data/matches/match.fixture';
import type { Match } from '../../core/data/matches/match.record';
import { aUserProfile } from '../../core/data/people/user-profile.fixture';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { ChatService } from '../../domain/chat/chat.service';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { MatchService } from '../../domain/matches/match.service';
import { DialogsService } from '../../shared/dialogs.service';
import { MatchDetailPage } from './match-detail.page';
import { matchDetailTexts } from './match-detail.texts';

const planned = aMatch({ status: 'scheduled', courtName: 'Campo 1', scheduledDate: '2026-05-12' });

interface Visit {
  /** "Ana" plays, "Rita" manages, "Eva" does neither. */
  readonly who?: 'Ana' | 'Rita' | 'Eva';
  readonly match?: Partial<Match>;
  readonly setsPerMatch?: number;
  readonly divisionId?: string;
}

describe('the match page', () => {
  let write: ReturnType<typeof spyOnWrites>;
  let toast: ReturnType<typeof spyOnToasts>;
  const spyOnWrites = () => vi.spyOn(TestBed.inject(FirebaseDataService), 'upsertMatch').mockResolvedValue();
  const spyOnToasts = () => vi.spyOn(TestBed.inject(DialogsService), 'toast').mockResolvedValue();
  const stored = (match: Partial<Match>) =>
    vi.spyOn(TestBed.inject(FirebaseReadService), 'getMatchById').mockResolvedValue({ ...planned, ...match });

  async function open({ who = 'Ana', match = {}, setsPerMatch = 3, divisionId = planned.divisionId }: Visit = {}) {
    const paramMap = convertToParamMap({ divisionId, matchId: planned.id });
    const snapshot = { paramMap, queryParamMap: convertToParamMap({}) };
    TestBed.configureTestingModule({
      providers: [provideIonicAngular(), { provide: ActivatedRoute, useValue: { snapshot } }],
    });
    const league = aLeague();
    const structureSettings = { ...league.structureSettings, setsPerMatch };
    TestBed.inject(LeagueContextService).setAvailableLeagues([{ ...league, structureSettings }]);
    TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: who.toLowerCase(), name: who, email: '' }));
    Object.assign(TestBed.inject(GlobalAdminAccessService), { canAccessAdmin: () => who === 'Rita' });
    const members = ['Ana', 'Bruno', 'Carla', 'Duarte'].map((displayName) =>
      aDivisionMember({ id: displayName, userId: displayName.toLowerCase(), displayName }),
    );
    TestBed.inject(DivisionMembershipService).setSeasonMembers(planned.seasonId, members);
    TestBed.inject(MatchService).setSeasonMatches(planned.seasonId, [{ ...planned, ...match }]);
    const chat = TestBed.inject(ChatService);
    vi.spyOn(chat, 'persistMatchChannel').mockResolvedValue();
    vi.spyOn(chat, 'ensureLatestMessagesForChannel').mockResolvedValue();
    vi.spyOn(chat, 'sendSystemMessage').mockResolvedValue();
    write = spyOnWrites();
    toast = spyOnToasts();
    stored(match);
    const navigate = vi.spyOn(TestBed.inject(Router), 'navigate').mockResolvedValue(true);
    const fixture = TestBed.createComponent(MatchDetailPage);
    await fixture.whenStable();
    return { page: fixture.componentInstance, view: fixture.nativeElement as HTMLElement, fixture, navigate };
  }

  function type(page: MatchDetailPage, score: string): void {
    for (const [index, set] of score.split(' ').entries()) {
      for (const [side, games] of [
        ['teamA', set[0]],
        ['teamB', set[2]],
      ] as const) {
        const target = Object.assign(document.createElement('input'), { value: games });
        page.onSetScoreChange(index, side, { target } as unknown as Event);
      }
    }
  }
  const scoreOf = (page: MatchDetailPage) => page.match()?.score?.map(({ teamA, teamB }) => `${teamA}-${teamB}`);

  afterEach(() => localStorage.clear());

  it('keeps a result that could not be stored as it was typed, for another try', async () => {
    const { page } = await open();
    type(page, '6-4 6-6');
    expect(await page.submitMockResult()).toBe(false);
    expect(page.saveError()).toBe('Set 2: um set não pode terminar empatado.');
    expect(write).not.toHaveBeenCalled();

    type(page, '6-4 6-3');
    write.mockRejectedValueOnce(new Error('sem rede'));
    expect(await page.submitMockResult()).toBe(false);
    expect(page.saveError()).toBe('sem rede');
    expect(page.match()?.status).toBe('scheduled');
    expect(scoreOf(page)).toEqual(['6-4', '6-3', '0-0']);
    expect(page.canSubmitMock()).toBe(true);

    expect(await page.submitMockResult()).toBe(true);
    expect(write.mock.lastCall?.[0]).toMatchObject({ status: 'submitted', workflowMeta: { submittedByUserId: 'ana' } });
    expect(scoreOf(page)).toEqual(['6-4', '6-3']);
  });

  it('never turns back what others have stored since', async () => {
    const { page } = await open();
    type(page, '6-0 6-0');
    stored({ status: 'final', score: [{ teamA: 4, teamB: 6 }] });
    expect(await page.submitMockResult()).toBe(false);
    expect(write).not.toHaveBeenCalled();
    expect(page.match()?.status).toBe('final');
    expect(scoreOf(page)).toEqual(['4-6']);
    expect(toast).toHaveBeenCalledWith('Este jogo já está finalizado.');
  });

  it('stores a door code or a date without the sets that are still being typed', async () => {
    const { page } = await open({ who: 'Rita' });
    type(page, '6-0');
    stored({ entryCode: '1', workflowMeta: { upcomingPublishedAt: '2026-05-01' } });
    await page.saveEntryCodeFromActions();
    await page.saveMatchToFirestore();
    for (const [match] of write.mock.calls) {
      expect(match).toMatchObject({ status: 'scheduled', workflowMeta: { upcomingPublishedAt: '2026-05-01' } });
      expect(match.score).toBeUndefined();
      expect(match.entryCode).toBeUndefined();
    }
    expect(write.mock.calls.map(([, options]) => options)).toEqual([undefined, { deleteEmptySchedule: true }]);
    expect(scoreOf(page)?.[0]).toBe('6-0');
  });

  it('takes a result of five sets where the league plays five', async () => {
    const { page } = await open({ setsPerMatch: 5 });
    expect(page.setIndexes()).toHaveLength(5);
    type(page, '6-4 4-6 6-4 4-6 6-4');
    expect(await page.submitMockResult()).toBe(true);
    expect(write.mock.lastCall?.[0].score).toHaveLength(5);
  });

  it.each<[Visit['who'], Match['status'], string]>([
    ['Eva', 'scheduled', ''],
    ['Ana', 'scheduled', 'Criar chat, Submeter resultado'],
    ['Ana', 'submitted', 'Criar chat, Aceitar resultado'],
    ['Ana', 'final', ''],
    ['Rita', 'scheduled', 'Criar chat, Publicar jogo, Submeter resultado, Alterar data, Inserir cód. porta'],
    ['Rita', 'confirmed', 'Criar chat, Publicar jogo, Alterar data, Inserir cód. porta, Validar resultado'],
    ['Rita', 'final', 'Publicar jogo, Alterar data, Inserir cód. porta'],
  ])('offers %s, when the match is %s: %s', async (who, status, offered) => {
    const { view, fixture } = await open({ who, match: { status } });
    view.querySelector<HTMLElement>('app-match-actions .toggle')?.click();
    await fixture.whenStable();
    const items = [...view.querySelectorAll('[role=menuitem]')].map((item) => item.textContent?.trim());
    expect(items.join(', ')).toBe(offered);
  });

  it('says in passing what has no place on it', async () => {
    const { page, view, fixture } = await open({ who: 'Rita' });
    view.querySelector<HTMLElement>('app-match-actions .toggle')?.click();
    await fixture.whenStable();
    view.querySelectorAll<HTMLElement>('[role=menuitem]')[1]?.click();
    expect(page.publicationModalOpen()).toBe(false);
    expect(toast).toHaveBeenCalledExactlyOnceWith(
      'Ativa “Publicar jogos e resultados” nos Detalhes de pelo menos um canal.',
    );
  });

  it('leaves for the league that is open when the match is of another one', async () => {
    const { navigate } = await open({ divisionId: 'outra-liga-season-1-division-1' });
    expect(navigate).toHaveBeenCalledExactlyOnceWith(['/app/league']);
  });

  it('keeps a result in the demo, where nothing is stored', async () => {
    vi.spyOn(FirebaseAuthService.prototype, 'isConfigured').mockReturnValue(false);
    const { page } = await open();
    type(page, '6-4 6-3');
    expect(await page.submitMockResult()).toBe(true);
    expect(page.match()?.status).toBe('submitted');
    expect(scoreOf(page)).toEqual(['6-4', '6-3']);
    expect(page.canAcceptSubmittedResult()).toBe(false);
    expect(write).not.toHaveBeenCalled();
  });

  it('has all of its texts in each language', () => {
    expect(emptyTexts(matchDetailTexts)).toEqual([]);
    expect(Object.keys(matchDetailTexts['es-ES'])).toHaveLength(81);
  });
});
