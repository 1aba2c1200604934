import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap, Router } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import type { User } from 'firebase/auth';

import { refusal, refusals } from '../../../testing/refusals';
import { storeMatches } from '../../../testing/stored-matches';
import { emptyTexts } from '../../../testing/texts';
import { fieldNamed, openDialog, press, shown, typeInto } from '../../../testing/touch';
import { CurrentUserService } from '../../core/session/current-user.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { aChatChannel } from '../../core/data/chat/chat-channel.fixture';
import { aChatMessage } from '../../core/data/chat/chat-message.fixture';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import { aLeague } from '../../core/data/leagues/league.fixture';
import { aMatch } from '../../core/data/matches/match.fixture';
import { mapMatch, type Match } from '../../core/data/matches/match.record';
import { aUserProfile } from '../../core/data/people/user-profile.fixture';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { ChatService } from '../../domain/chat/chat.service';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { MatchService } from '../../domain/matches/match.service';
import { DialogsService } from '../../shared/dialogs.service';
import { MatchDetailPage } from './match-detail.page';
import { matchDetailTexts } from './match-detail.texts';

const planned = aMatch({ status: 'scheduled', courtName: 'Campo 1', scheduledDate: '2026-05-12' });
const coming = '2099-01-01';

interface Visit {
  /** "Ana" plays, "Rita" manages, "Eva" does neither. */
  readonly who?: 'Ana' | 'Rita' | 'Eva';
  readonly match?: Partial<Match>;
  readonly setsPerMatch?: number;
  readonly divisionId?: string;
  /** The query parameter of a link to this page. */
  readonly focus?: string;
  /** The messages that are already in the match's channel. */
  readonly told?: readonly ChatMessage[];
  /** The channels of the league. */
  readonly channels?: ChatChannel[];
}

describe('the match page', () => {
  let backend: ReturnType<typeof storeMatches>;
  let toast: ReturnType<typeof spyOnToasts>;
  const spyOnToasts = () => vi.spyOn(TestBed.inject(DialogsService), 'toast').mockResolvedValue();
  const stored = () => backend.stored(planned.id);

  async function open({
    who = 'Ana',
    match = {},
    setsPerMatch = 3,
    divisionId = planned.divisionId,
    focus,
    told = [],
    channels = [],
  }: Visit = {}) {
    const paramMap = convertToParamMap({ divisionId, matchId: planned.id });
    const snapshot = { paramMap, queryParamMap: convertToParamMap(focus ? { focus } : {}) };
    TestBed.configureTestingModule({
      providers: [provideIonicAngular(), { provide: ActivatedRoute, useValue: { snapshot } }],
    });
    const league = aLeague();
    const structureSettings = { ...league.structureSettings, setsPerMatch };
    TestBed.inject(LeagueContextService).setAvailableLeagues([{ ...league, structureSettings }]);
    TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: who.toLowerCase(), name: who, email: '' }));
    const account = { uid: who.toLowerCase() } as User;
    vi.spyOn(TestBed.inject(FirebaseAuthService), 'getCurrentFirebaseUser').mockReturnValue(account);
    Object.assign(TestBed.inject(GlobalAdminAccessService), {
      canAccessAdmin: () => who === 'Rita',
      role: () => (who === 'Rita' ? 'league_admin' : 'player'),
    });
    const members = ['Ana', 'Bruno', 'Carla', 'Duarte'].map((displayName) =>
      aDivisionMember({ id: displayName, userId: displayName.toLowerCase(), displayName }),
    );
    TestBed.inject(DivisionMembershipService).setSeasonMembers(planned.seasonId, members);
    TestBed.inject(MatchService).setSeasonMatches(planned.seasonId, [{ ...planned, ...match }]);
    const chat = TestBed.inject(ChatService);
    vi.spyOn(chat, 'persistMatchChannel').mockResolvedValue();
    vi.spyOn(chat, 'ensureLatestMessagesForChannel').mockResolvedValue();
    vi.spyOn(chat, 'tellOnce').mockResolvedValue();
    vi.spyOn(chat, 'answerChannelsForLeague').mockReturnValue(channels);
    vi.spyOn(chat, 'getChannelsForLeague').mockReturnValue(channels);
    if (told.length > 0) vi.spyOn(chat, 'getMessagesForChannelId').mockReturnValue([...told]);
    backend = storeMatches([{ ...planned, ...match }]);
    toast = spyOnToasts();
    const navigate = vi.spyOn(TestBed.inject(Router), 'navigate').mockResolvedValue(true);
    const fixture = TestBed.createComponent(MatchDetailPage);
    if (focus) fixture.componentInstance.ionViewWillEnter();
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
        page.result.onSetScoreChange(index, side, { target } as unknown as Event);
      }
    }
  }
  const scoreOf = (page: MatchDetailPage) =>
    page.result
      .setIndexes()
      .map((set) => `${page.result.getSetTeamAScore(set)}-${page.result.getSetTeamBScore(set)}`)
      .join(' ');
  const notices = (view: HTMLElement) =>
    [...view.querySelectorAll('.unsent .notice')].map((notice) => notice.textContent?.trim());

  afterEach(() => localStorage.clear());

  it('keeps a typed result that could not be stored', async () => {
    const { page, view, fixture } = await open();
    type(page, '6-4 6-6');
    expect(await page.result.submitResult()).toBe(false);
    expect(page.feedback.saveError()).toBe('Set 2: um set não pode terminar empatado.');
    expect(backend.change).not.toHaveBeenCalled();

    type(page, '6-4 6-3');
    backend.change.mockRejectedValueOnce(new Error('sem rede'));
    expect(await page.result.submitResult()).toBe(false);
    expect(page.feedback.saveError()).toBe('sem rede');
    expect(page.scene.match()).toMatchObject({ status: 'scheduled', score: undefined });
    expect(scoreOf(page)).toBe('6-4 6-3 0-0');
    await fixture.whenStable();
    expect(notices(view)).toEqual(['O teu resultado 6-4 · 6-3 ainda não foi enviado.', 'sem rede']);

    view.querySelector<HTMLElement>('.unsent .button')?.click();
    await expect.poll(() => stored()?.status).toBe('submitted');
    expect(stored()).toMatchObject({ score: [{}, {}], workflowMeta: { submittedByUserId: 'ana' } });
    await expect.poll(() => notices(view)).toEqual([]);
  });

  it('previews the points of three typed sets before they are sent', async () => {
    const { page, view, fixture } = await open();
    const points = () => [...view.querySelectorAll('app-impact-card .total')].map((total) => total.textContent);
    type(page, '6-4 6-3');
    await fixture.whenStable();
    expect(points()).toEqual([]);
    type(page, '6-4 3-6 6-2');
    await fixture.whenStable();
    expect(points()).toHaveLength(4);
  });

  it('offers to change or to discard an invalid result', async () => {
    const { page, view, fixture } = await open();
    type(page, '6-4 3-6');
    await fixture.whenStable();
    expect(notices(view)).toEqual(['O teu resultado 6-4 · 3-6 não está completo: assim não pode ser enviado.']);
    await press(view, 'Alterar');
    expect(page.result.resultModalOpen()).toBe(true);
    page.result.closeResultModal();
    await fixture.whenStable();
    await press(view, 'Descartar');
    await expect.poll(() => notices(view)).toEqual([]);
  });

  it('names the winner by the typed sets before a match in conflict becomes final', async () => {
    const rejected = [6, 6].map((teamA) => ({ teamA, teamB: 2 }));
    const { page, fixture } = await open({ who: 'Rita', match: { status: 'conflict', score: rejected } });
    type(page, '2-6 3-6');
    page.result.openResultModalFromActions();
    await fixture.whenStable();
    await press(await openDialog(), 'Confirmar resultado');
    expect(stored()?.status).toBe('conflict');
    const winner = () =>
      document.querySelector('dialog.app-dialog:modal .summary > :last-child dd')?.textContent?.trim();
    await expect.poll(winner).toBe('Carla / Duarte');
    await press(await openDialog(), 'Validar');
    await expect.poll(() => stored()?.status).toBe('final');
    expect(stored()?.score?.[0]).toMatchObject({ teamA: 2, teamB: 6 });
  });

  it('says who has submitted a result first, and that the typed one was not sent', async () => {
    const { page, view, fixture } = await open();
    type(page, '6-0 6-0');
    const score = [{ teamA: 4, teamB: 6 }];
    backend.put({
      ...planned,
      status: 'submitted',
      score,
      workflowMeta: { submittedByName: 'Bruno', submittedByUserId: 'bruno' },
    });
    expect(await page.result.submitResult()).toBe(false);
    expect(stored()?.score).toEqual(score);
    // The notice says it, so there is no error as well.
    expect(page.feedback.saveError()).toBeNull();
    await fixture.whenStable();
    expect(notices(view)[0]).toBe('Bruno já submeteu um resultado para este jogo. O teu 6-0 · 6-0 não foi enviado.');
  });

  it('says that a decision failed, also if a typed result is too late', async () => {
    const { page, fixture } = await open({ who: 'Rita' });
    type(page, '6-0 6-0');
    backend.put({ ...planned, status: 'submitted', score: [6, 6].map((teamB) => ({ teamA: 4, teamB })) });
    TestBed.inject(MatchService).upsertLocalMatch(stored()!);
    await fixture.whenStable();
    expect(page.result.whyTooLate()).toContain('não foi enviado');
    backend.change.mockRejectedValueOnce(new Error('sem rede'));
    expect(await page.result.confirmResult()).toBe(false);
    expect(page.feedback.saveError()).toBe('sem rede');
  });

  it('does not report the own result as too late while the response is on its way', async () => {
    const { page, view, fixture } = await open();
    const store = backend.change.getMockImplementation()!;
    let respond: () => void = () => undefined;
    backend.change.mockImplementationOnce(async (...change) => {
      const found = await store(...change);
      // The live query is faster than the response.
      TestBed.inject(MatchService).upsertLocalMatch(stored()!);
      await new Promise<void>((resolve) => (respond = resolve));
      return found;
    });
    type(page, '6-4 6-3');
    const submitted = page.result.submitResult();
    await expect.poll(() => page.scene.match()?.status).toBe('submitted');
    await fixture.whenStable();
    expect(notices(view)).toEqual([]);
    respond();
    expect(await submitted).toBe(true);
  });

  it('stores a door code and a date without the typed result, and keeps them for a retry', async () => {
    const { page } = await open({ who: 'Rita' });
    type(page, '6-0');
    page.schedule.onScheduledDateInput(typed('2026-05-14'));
    page.schedule.onEntryCodeInput(typed(' 4711 '));
    backend.put({ ...planned, courtName: 'Campo 2', workflowMeta: { upcomingPublishedAt: '2026-05-01' } });
    backend.change.mockRejectedValueOnce(new Error('sem rede'));
    await page.schedule.saveMatchToFirestore();
    expect(page.feedback.saveError()).toBe('sem rede');
    expect(page.schedule.editableEntryCode()).toBe(' 4711 ');

    await page.schedule.saveMatchToFirestore();
    expect(stored()).toMatchObject({
      status: 'scheduled',
      score: undefined,
      entryCode: '4711',
      scheduledDate: '2026-05-14',
      courtName: 'Campo 2',
      workflowMeta: { upcomingPublishedAt: '2026-05-01' },
    });
    expect(scoreOf(page)).toBe('6-0 0-0 0-0');
  });

  const typed = (value: string) =>
    ({ target: Object.assign(document.createElement('textarea'), { value }) }) as unknown as Event;

  interface Step {
    readonly visit: Visit;
    /** The dialog in which the step takes place. Undefined if the step takes place on the page itself. */
    readonly dialogOf?: string;
    readonly first?: string;
    /** The values to type, by the name of the field. */
    readonly typed?: Readonly<Record<string, string>>;
    readonly send: string;
    readonly stores: Partial<Match>;
    /** After a passing failure, the device keeps the step and sends it later. */
    readonly isSentLater?: true;
  }
  const sets = (...games: readonly (readonly [number, number])[]) => games.map(([teamA, teamB]) => ({ teamA, teamB }));
  const submitted: Partial<Match> = {
    status: 'submitted',
    score: sets([6, 4], [6, 3]),
    workflowMeta: { submittedByUserId: 'bruno', submittedAt: '2026-05-12T20:00:00.000Z' },
  };
  const twoSets = {
    'Set 1 · Ana / Bruno': '6',
    'Set 1 · Carla / Duarte': '2',
    'Set 2 · Ana / Bruno': '6',
    'Set 2 · Carla / Duarte': '1',
  };
  const result: Step = {
    visit: {},
    dialogOf: 'Submeter resultado',
    typed: twoSets,
    send: 'Submeter resultado',
    stores: { status: 'submitted', score: sets([6, 2], [6, 1]) },
    isSentLater: true,
  };
  const steps: Readonly<Record<string, Step>> = {
    'a result': result,
    'another result': { ...result, visit: { match: { ...submitted, status: 'conflict' } } },
    'an acceptance': {
      visit: { match: submitted },
      send: 'Aceitar resultado',
      stores: { status: 'submitted', workflowMeta: { ...submitted.workflowMeta, approvedByUserIds: ['ana'] } },
    },
    'a rejection': {
      visit: { who: 'Rita', match: submitted },
      dialogOf: 'Validar resultado',
      first: 'Recusar',
      typed: { 'Nota para o chat': 'Foi 6-2.' },
      send: 'Enviar recusa',
      stores: { status: 'conflict' },
    },
    'a validation': {
      visit: { who: 'Rita', match: submitted },
      dialogOf: 'Validar resultado',
      send: 'Validar',
      stores: { status: 'final' },
    },
    'a door code': {
      visit: { who: 'Rita' },
      dialogOf: 'Inserir cód. porta',
      typed: { 'Cód. porta': '4711' },
      send: 'Guardar alterações',
      stores: { entryCode: '4711' },
    },
    'a date': {
      visit: { who: 'Rita' },
      dialogOf: 'Alterar data',
      typed: { 'Data do jogo': '2026-05-14', 'Hora de início': '20:00', 'Nota manual': 'Chuva.' },
      send: 'Guardar alterações',
      stores: { scheduledDate: '2026-05-14', scheduledStartTime: '20:00' },
    },
  };
  it.each(Object.entries(steps))(
    'keeps %s after a refusal, shows the reason beside the button, and retries with one tap',
    async (_, { visit, dialogOf, first, typed: entries = {}, send, stores, isSentLater }) => {
      const { page, view, fixture } = await open(visit);
      if (dialogOf) {
        await press(view, 'Ações');
        await press(view, dialogOf);
      }
      const place = dialogOf ? await openDialog() : view;
      if (first) await press(place, first);
      for (const [name, value] of Object.entries(entries)) await typeInto(place, name, value);

      const before = stored();
      const failures = refusals.filter(({ code }) => !isSentLater || code === 'permission-denied');
      for (const { code, reason } of failures) {
        backend.change.mockRejectedValueOnce(refusal(code));
        await press(place, send);
        await expect.poll(page.feedback.saving).toBe(false);
        await expect.poll(() => place.querySelector('[role=alert]')?.textContent, { message: code }).toContain(reason);
        const kept = Object.keys(entries).map((name) => [name, fieldNamed(place, name)?.value]);
        expect(Object.fromEntries(kept), code).toEqual(entries);
        expect(stored()).toBe(before);
      }
      expect(toast).not.toHaveBeenCalled();
      await press(place, send);
      await expect.poll(stored).toMatchObject(stores);
      await fixture.whenStable();
      expect(place.querySelector('[role=alert]')).toBeNull();
      expect(backend.change).toHaveBeenCalledTimes(failures.length + 1);
    },
  );

  it.each([
    ['Ana', 'accepts', []],
    ['Rita', 'validates', ['1-2', '11-15', 'Carla / Duarte']],
  ] as const)('shows %s, who %s a result, the games of each pair', async (who, _, sums) => {
    const score = sets([4, 6], [6, 3], [1, 6]);
    const { view } = await open({ who, match: { ...submitted, score } });
    if (who === 'Rita') {
      await press(view, 'Ações');
      await press(view, 'Validar resultado');
    }
    const place = who === 'Rita' ? await openDialog() : view;
    const rows = await shown(() => {
      const found = [...place.querySelectorAll<HTMLTableRowElement>('app-score-board tbody tr')];
      return found.length > 0 ? found : undefined;
    });
    const read = rows.map(({ cells }) => [...cells].map((cell) => cell.innerText.trim().split('\n').at(-1)));
    expect(read).toEqual([
      ['Ana / Bruno', '4', '6', '1'],
      ['Carla / Duarte', '6', '3', '6'],
    ]);
    expect([...place.querySelectorAll('.summary dd')].map((sum) => sum.textContent)).toEqual(sums);
  });

  const asked: Partial<Match> = {
    scheduledStartTime: '19:00',
    scheduledEndTime: '20:30',
    rescheduleMeta: {
      status: 'requested',
      requestedAt: '2026-05-10T10:00:00.000Z',
      proposedScheduledDate: '2026-05-15',
      proposedScheduledStartTime: '20:00',
      proposedScheduledEndTime: '21:30',
    },
  };
  const requestedAt = '2026-05-10T10:00:00.000Z';
  const answers = (...agreeing: readonly string[]): ChatMessage[] => [
    aChatMessage({ id: 'asked', senderUserId: 'ana', step: { happened: 'schedule_requested', about: requestedAt } }),
    ...agreeing.map((senderUserId) =>
      aChatMessage({ id: senderUserId, senderUserId, step: { happened: 'schedule_approved', about: requestedAt } }),
    ),
  ];
  it.each([
    ['sets the agreed day', {}, 'scheduled', '2026-05-15'],
    [
      'keeps the current day',
      { 'Data do jogo': '2026-05-12', 'Hora de início': '19:00', 'Hora de fim': '20:30' },
      'rejected',
      '2026-05-12',
    ],
  ])('an admin %s after all players agree on another one, and closes the request', async (_, typed, status, day) => {
    const { view, fixture } = await open({
      who: 'Rita',
      match: asked,
      told: answers('bruno', 'carla', 'duarte'),
    });
    expect(view.textContent).toContain('sexta, 15/05 · 20:00 - 21:30');
    await press(view, 'Ações');
    await press(view, 'Alterar data');
    const dialog = await openDialog();
    await expect.poll(() => fieldNamed(dialog, 'Data do jogo')?.value).toBe('2026-05-15');
    for (const [name, value] of Object.entries(typed)) await typeInto(dialog, name, value);
    await press(dialog, 'Guardar alterações');
    await expect.poll(() => stored()?.rescheduleMeta?.status).toBe(status);
    expect(stored()).toMatchObject({ scheduledDate: day, rescheduleMeta: { resolvedByUserId: 'rita' } });
    await fixture.whenStable();
    expect(view.textContent).not.toContain('Nova data pedida');
  });

  it.each<[string, (dialog: Element) => Promise<void>]>([
    ['a note', (dialog) => typeInto(dialog, 'Nota manual', 'Levem bolas.')],
    ['another court', (dialog) => press(dialog, 'Campo 2')],
  ])('%s changes neither the day nor the open request of the players', async (_, change) => {
    const { view } = await open({ who: 'Rita', match: asked, told: answers('bruno') });
    await press(view, 'Ações');
    await press(view, 'Alterar data');
    const dialog = await openDialog();
    expect(fieldNamed(dialog, 'Data do jogo')?.value).toBe('2026-05-12');
    await change(dialog);
    await press(dialog, 'Guardar alterações');
    await expect.poll(() => stored()?.schedulingMeta?.manuallyAdjusted).toBe(true);
    expect(stored()).toMatchObject({ scheduledDate: '2026-05-12', rescheduleMeta: { status: 'requested' } });
  });

  it('corrects the date of a final match, but not to a future one, and needs no channel for it', async () => {
    const { view } = await open({ who: 'Rita', match: { ...submitted, status: 'final' } });
    await press(view, 'Ações');
    await press(view, 'Alterar data');
    const dialog = await openDialog();
    await typeInto(dialog, 'Data do jogo', '2099-05-12');
    await press(dialog, 'Guardar alterações');
    await expect.poll(() => dialog.querySelector('[role=alert]')?.textContent).toContain('não pode ser no futuro');
    expect(backend.change).not.toHaveBeenCalled();

    await typeInto(dialog, 'Data do jogo', '2026-05-11');
    await press(dialog, 'Guardar alterações');
    await expect.poll(() => stored()?.scheduledDate).toBe('2026-05-11');
    expect(TestBed.inject(ChatService).persistMatchChannel).not.toHaveBeenCalled();
  });

  it('asks once before it submits a result for a future match', async () => {
    const { page } = await open({ match: { scheduledDate: '2101-05-12', scheduledStartTime: '19:00' } });
    const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValueOnce(false);
    type(page, '6-4 6-3');
    expect(await page.result.submitResult()).toBe(false);
    expect(confirm.mock.lastCall?.[0].message).toContain('quinta, 12/05/2101 · 19:00');
    expect(stored()?.status).toBe('scheduled');

    confirm.mockResolvedValueOnce(true);
    backend.change.mockRejectedValueOnce(new Error('sem rede'));
    expect(await page.result.submitResult()).toBe(false);
    expect(await page.result.submitResult()).toBe(true);
    expect(confirm).toHaveBeenCalledTimes(2);
  });

  it('reports that nothing was changed, and offers the requested day with one tap', async () => {
    const { view } = await open({ who: 'Rita', match: asked, told: answers('bruno') });
    await press(view, 'Ações');
    await press(view, 'Alterar data');
    const dialog = await openDialog();
    await press(dialog, 'Guardar alterações');
    await expect.poll(() => dialog.querySelector('[role=alert]')?.textContent).toContain('Ainda não mudaste nada');
    expect(backend.change).not.toHaveBeenCalled();

    const first = () => dialog.querySelector('app-slot-suggestion');
    await expect.poll(() => first()?.textContent ?? '').toContain('sexta, 15/05 · 20:00 - 21:30');
    const unsaved = 'Existem alterações pendentes por guardar.';
    expect(dialog.textContent).not.toContain(unsaved);
    await press(first()!, 'Aplicar');
    await expect.poll(() => dialog.textContent).toContain(unsaved);
    await press(dialog, 'Guardar alterações');
    await expect.poll(() => stored()?.scheduledDate).toBe('2026-05-15');
  });

  it('moves the end of a match with its start, also after an offered day was closed and withdrawn', async () => {
    const { view } = await open({ who: 'Rita', match: asked, told: answers('bruno', 'carla', 'duarte') });
    const openSchedule = async () => {
      await press(view, 'Ações');
      await press(view, 'Alterar data');
      return openDialog();
    };
    const first = await openSchedule();
    await expect.poll(() => fieldNamed(first, 'Data do jogo')?.value).toBe('2026-05-15');
    await press(first, 'Fechar');
    const withdrawn = { ...planned, ...asked, rescheduleMeta: undefined };
    TestBed.inject(MatchService).setSeasonMatches(planned.seasonId, [withdrawn]);
    const again = await openSchedule();
    await typeInto(again, 'Hora de início', '18:00');
    await expect.poll(() => fieldNamed(again, 'Hora de fim')?.value).toBe('19:30');
  });

  it.each<[string, Visit, string]>([
    ['submit', {}, 'Submeter resultado'],
    ['conflict', { who: 'Rita', match: { ...submitted, status: 'conflict' } }, 'Submeter resultado'],
    ['validate', { who: 'Rita', match: submitted }, 'Validar resultado'],
    ['scheduling', { who: 'Rita' }, 'Alterar data'],
    ['set_date', { who: 'Rita' }, 'Alterar data'],
  ])('a link with the focus "%s" opens that action', async (focus, visit, heading) => {
    await open({ ...visit, focus });
    expect((await openDialog()).textContent).toContain(heading);
  });

  it.each([
    [1, 'Preenche os sets jogados.'],
    [3, 'Preenche os sets jogados. Se o jogo terminou em dois sets, deixa o terceiro vazio.'],
    [5, 'Preenche os sets jogados.'],
  ])(
    'has a field for each set, and says what to fill in, if a match has up to %i sets',
    async (setsPerMatch, words) => {
      await open({ setsPerMatch, focus: 'submit' });
      const dialog = await openDialog();
      expect(dialog.querySelector('p.soft')?.textContent).toBe(words);
      expect(dialog.querySelectorAll('app-score-fields input')).toHaveLength(2 * setsPerMatch);
    },
  );

  it('a link opens only the page if the user may not take its action', async () => {
    await open({ who: 'Eva', focus: 'scheduling' });
    expect(document.querySelector('dialog[open]')).toBeNull();
  });

  it('restores a typed result after a restart, until it is stored or another one is submitted', async () => {
    const restart = async (match: Partial<Match> = {}, who: Visit['who'] = 'Ana') => {
      TestBed.resetTestingModule();
      const { page, view } = await open({ match, who });
      return { page, unsent: notices(view) };
    };
    const { page } = await open();
    type(page, '6-4 6-3');
    const again = await restart();
    expect(again.unsent).toEqual(['O teu resultado 6-4 · 6-3 ainda não foi enviado.']);
    expect(await again.page.result.submitResult()).toBe(true);
    expect((await restart()).unsent).toEqual([]);

    type((await restart()).page, '6-4 6-3');
    const overtaken = { ...submitted, workflowMeta: { ...submitted.workflowMeta, submittedByName: 'Bruno' } };
    expect((await restart(overtaken)).unsent).toEqual([
      'Bruno já submeteu um resultado para este jogo. O teu 6-4 · 6-3 não foi enviado.',
    ]);
    expect((await restart()).unsent).toEqual([]);

    type((await restart()).page, '6-4 6-3');
    const exit = {
      id: 's',
      origin: 'season_withdrawal',
      replacedPlayerId: 'ana',
      replacedPlayerName: 'Ana',
      requestedAt: '2026-05-12T10:00:00Z',
    };
    const { substitutions } = mapMatch('', { substitutions: [exit] });
    expect((await restart({ substitutions })).unsent).toEqual([
      'Já não jogas este jogo. O teu 6-4 · 6-3 não foi enviado.',
    ]);
    expect((await restart()).unsent).toEqual([]);

    type((await restart()).page, '6-4 6-3');
    TestBed.inject(CurrentUserService).clearCurrentUser();
    // Another user of this device doesn't see the result, and its author keeps it.
    expect((await restart({}, 'Rita')).unsent).toEqual([]);
    expect((await restart()).unsent).toEqual(['O teu resultado 6-4 · 6-3 ainda não foi enviado.']);
  });

  it.each<[Match['status'], string, string | undefined]>([
    ['scheduled', 'request', 'Ana pediu substituto. Enquanto ninguém for escolhido, Ana joga e pontua.'],
    ['conflict', 'request', 'Ana pediu substituto. Enquanto ninguém for escolhido, Ana joga e pontua.'],
    ['submitted', 'request', 'Ana pediu substituto. Ninguém foi escolhido, por isso Ana pontua neste jogo.'],
    ['submitted', 'season_withdrawal', undefined],
  ])('says in a %s match what an open %s of a player means', async (status, origin, told) => {
    const player = { replacedPlayerId: 'ana', replacedPlayerName: 'Ana' };
    const request = { id: 's', origin, ...player, requestedAt: '2026-05-12T10:00:00Z' };
    const { substitutions } = mapMatch('', { substitutions: [request] });
    const { page } = await open({ match: { status, substitutions } });
    const [card] = page.labels.substitutionCards();
    expect(card && `${card.summary} ${card.scoringNote}`).toBe(told);
  });

  it('accepts five sets if the league plays five', async () => {
    const { page } = await open({ setsPerMatch: 5 });
    expect(page.result.setIndexes()).toHaveLength(5);
    type(page, '6-4 4-6 6-4 4-6 6-4');
    expect(await page.result.submitResult()).toBe(true);
    expect(stored()?.score).toHaveLength(5);
  });

  it.each<[Visit['who'], Match['status'], string, scheduledDate?: string]>([
    ['Eva', 'scheduled', ''],
    ['Ana', 'scheduled', 'Criar chat, Submeter resultado'],
    ['Ana', 'submitted', 'Criar chat, Aceitar resultado'],
    ['Ana', 'final', ''],
    [
      'Rita',
      'scheduled',
      'Criar chat, Publicar jogo, Submeter resultado, Escolher substituto, Alterar data, Inserir cód. porta',
      coming,
    ],
    [
      'Rita',
      'scheduled',
      'Criar chat, Submeter resultado, Escolher substituto, Alterar data, Inserir cód. porta',
      '2020-01-01',
    ],
    ['Rita', 'confirmed', 'Criar chat, Alterar data, Inserir cód. porta, Validar resultado', coming],
    ['Rita', 'final', 'Publicar jogo, Alterar data, Inserir cód. porta'],
  ])('offers %s these actions of a %s match: %s', async (who, status, offered, scheduledDate) => {
    const { view, fixture } = await open({ who, match: { status, ...(scheduledDate && { scheduledDate }) } });
    view.querySelector<HTMLElement>('app-match-actions .toggle')?.click();
    await fixture.whenStable();
    const items = [...view.querySelectorAll('[role=menuitem]')].map((item) => item.textContent?.trim());
    expect(items.join(', ')).toBe(offered);
  });

  it('publishes a match to the channel of its own division', async () => {
    const divisionId = planned.divisionId.replace(/1$/, '2');
    const channels = [planned.divisionId, divisionId].map((id, index) =>
      aChatChannel({
        ...{ id, divisionId: id, title: `Divisão ${index + 1}` },
        ...{ type: 'division', status: 'active', matchPublicationsEnabled: true },
      }),
    );
    const { page } = await open({
      who: 'Rita',
      divisionId,
      match: { divisionId, scheduledDate: coming },
      channels,
    });
    page.publication.openPublicationModalFromActions();
    expect([...page.publication.selectedPublicationChannelIds()]).toEqual([divisionId]);
  });

  it('says why a match can’t be published if it gets a result while the admin is choosing chats', async () => {
    const channel = aChatChannel({ divisionId: planned.divisionId, type: 'division', matchPublicationsEnabled: true });
    const { page } = await open({ who: 'Rita', match: { scheduledDate: coming }, channels: [channel] });
    page.publication.openPublicationModalFromActions();
    const { workflowMeta } = submitted;
    const changed = { ...planned, ...submitted, workflowMeta: { ...workflowMeta, submittedByName: 'Bruno' } };
    TestBed.inject(MatchService).setSeasonMatches(planned.seasonId, [changed]);
    await page.publication.publishMatchFromDetails();
    expect(page.publication.publicationModalOpen()).toBe(false);
    expect(toast).toHaveBeenCalledExactlyOnceWith('Bruno já submeteu um resultado para este jogo.');
  });

  it('shows a message without a place on the page as a toast', async () => {
    const { page, view, fixture } = await open({ who: 'Rita', match: { scheduledDate: coming } });
    view.querySelector<HTMLElement>('app-match-actions .toggle')?.click();
    await fixture.whenStable();
    view.querySelectorAll<HTMLElement>('[role=menuitem]')[1]?.click();
    expect(page.publication.publicationModalOpen()).toBe(false);
    expect(toast).toHaveBeenCalledExactlyOnceWith(
      'Ativa “Publicar jogos e resultados” nos Detalhes de pelo menos um canal.',
    );
  });

  it('opens the chat at the request for a substitute although the channels are still loading', async () => {
    const player = { replacedPlayerId: 'bruno', replacedPlayerName: 'Bruno' };
    const request = { id: 'pedido', ...player, requestedAt: '2026-05-01', sourceChannelId: 'chat' };
    const { substitutions } = mapMatch('', { substitutions: [request] });
    const { page, navigate } = await open({ who: 'Rita', match: { scheduledDate: coming, substitutions } });
    await page.chat.chooseSubstituteInChat();
    const messageId = expect.stringMatching(/^chat.*substitute-requested.*pedido/) as string;
    expect(navigate.mock.lastCall?.[1]?.queryParams).toMatchObject({ messageId });
  });

  it('opens the selected league if the match belongs to another one', async () => {
    const { navigate } = await open({ divisionId: 'outra-liga-season-1-division-1' });
    expect(navigate).toHaveBeenCalledExactlyOnceWith(['/app/league']);
  });

  it('has all of its texts in each language', () => {
    expect(emptyTexts(matchDetailTexts)).toEqual([]);
    expect(Object.keys(matchDetailTexts['es-ES'])).toHaveLength(77);
  });
});
