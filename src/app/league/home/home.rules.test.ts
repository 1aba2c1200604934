import { aRound } from '../../core/data/competition/round.fixture';
import { mapFriendlyMatch, type FriendlyMatch } from '../../core/data/matches/friendly-match.record';
import { aMatch } from '../../core/data/matches/match.fixture';
import type { Match } from '../../core/data/matches/match.record';
import { peopleOnCourt } from '../../core/names/match-player-name.rules';
import { addDays, localDate } from '../../core/tools/calendar.rules';
import { homeTexts } from '../../i18n/home.texts';
import { buildAttentionItems, groupAttentionItems, type Waiting } from './attention.rules';
import {
  buildMatchSlotPrimary,
  shownSlot,
  sortHomeMatches,
  toHomeFriendlyMatchCardItem,
  toHomeMatchCardItem,
  upcomingPreview,
  type HomeMatchCardItem,
} from './home-cards.rules';
import { homePageTexts, type HomeWords } from './home-cards.texts';
import { findOpenGames, isOpenGameInPeriod, openGameTime } from './open-games/open-games.rules';

const wordsIn = (language: HomeWords['language']): HomeWords => ({
  language,
  shared: homeTexts[language],
  page: homePageTexts[language],
});
const words = wordsIn('pt-PT');

const cardOf = (match: Partial<Match>, known?: Partial<Parameters<typeof toHomeMatchCardItem>[1]>) => {
  const players = peopleOnCourt(aMatch(match));
  return toHomeMatchCardItem(aMatch(match), { currentDivisionName: 'Divisão 2', players, ...known }, words);
};

const duarte = { name: 'Duarte' };

const aFriendlyMatch = (fields: Record<string, unknown>): FriendlyMatch =>
  mapFriendlyMatch('f', {
    leagueId: 'liga',
    creatorUserId: 'ana',
    startsAt: '2030-05-04T18:00:00.000Z',
    capacity: 4,
    level: 'm3',
    status: 'open',
    participants: ['Ana', 'Bruno', 'Carla'].map((displayName) => ({ userId: displayName, displayName })),
    publications: [{ channelId: 'geral', channelTitle: 'Geral', messageId: 'm' }],
    ...fields,
  })!;

describe('card of a match', () => {
  it('shows the players, a substitute and what is not decided yet', () => {
    const card = cardOf(
      {
        scheduledDate: '2030-05-04',
        courtName: ' ',
        score: [
          { teamA: 6, teamB: 4 },
          { teamA: 7, teamB: 5 },
        ],
        rescheduleMeta: { status: 'requested' },
      },
      {
        round: aRound({ name: 'Round 2', number: 2 }),
        players: [{ name: '(Sub) Eva Couto' }, { name: 'Bruno' }, { name: 'Carla', avatarUrl: ' carla.webp ' }, duarte],
      },
    );
    expect(card).toMatchObject({
      roundName: 'Jornada 2',
      divisionName: 'Divisão 2',
      courtName: 'Campo por definir',
      statusLabel: 'Pedido de adiamento',
      rescheduleRequested: true,
      scoreLabel: '6-4 · 7-5',
      playersLabel: '(Sub) Eva Couto / Bruno vs Carla / Duarte',
      teamAPlayers: [{ name: '(Sub) Eva Couto', initials: 'EC' }, { name: 'Bruno' }],
      teamBPlayers: [
        { name: 'Carla', avatarUrl: 'carla.webp' },
        { name: 'Duarte', initials: 'D' },
      ],
    });
    expect(card.slotPrimary).toMatch(/04.* · Hora por definir$/);
  });

  it.each([
    [
      { scheduledDate: 'a combinar', scheduledStartTime: '19:00', scheduledEndTime: '20:30' },
      'a combinar · 19:00 - 20:30',
    ],
    [{ scheduledStartTime: '19:00' }, 'Data por definir · 19:00'],
    [{}, 'Data por definir · Hora por definir'],
  ])('shows the slot %o', (slot, label) => expect(buildMatchSlotPrimary(aMatch(slot), words)).toBe(label));

  it('shows "today" only on the page: the chat and the cache keep the date', () => {
    const today = localDate(new Date());
    const { slotPrimary } = cardOf({ scheduledDate: today, scheduledStartTime: '19:00' });
    const readOn = (day: string) => shownSlot({ slotPrimary }, { ...words, today: day });
    expect(slotPrimary).toContain(`${today.slice(8)}/${today.slice(5, 7)} · 19:00`);
    expect([-1, 0, 1, 2].map((days) => readOn(addDays(today, days)))).toEqual([
      'Amanhã · 19:00',
      'Hoje · 19:00',
      'Ontem · 19:00',
      slotPrimary,
    ]);
  });

  it('splits the players of a friendly match into two teams, the larger one first', () => {
    const card = toHomeFriendlyMatchCardItem(aFriendlyMatch({ type: 'event', publications: [] }), wordsIn('en-GB'));
    expect(card).toMatchObject({ courtName: 'M3', statusLabel: 'Event', playersLabel: 'Ana, Bruno, Carla' });
    expect([card.teamAPlayers.length, card.friendlySourceChannelId]).toEqual([2, undefined]);
  });
});

describe('order of cards', () => {
  const card = (id: string, startsAtSortValue: number, roundNumber = 0, playersLabel = '') =>
    ({ id, startsAtSortValue, roundNumber, playersLabel }) as HomeMatchCardItem;
  const someDay = cardOf({}).startsAtSortValue;
  const ids = (cards: readonly HomeMatchCardItem[]) => cards.map(({ id }) => id).join(' ');

  it('is by time, then by round and players, with undated matches as the latest', () => {
    const cards = [card('undated', someDay), card('b', 1, 2, 'B'), card('a', 1, 2, 'A'), card('first', 1, 1, 'C')];
    expect(ids(sortHomeMatches(cards, 'ascending'))).toBe('first a b undated');
    expect(ids(sortHomeMatches(cards, 'descending'))).toBe('undated first a b');
  });

  it('shows the next three of all kinds', () => {
    const league = [card('league', 5), card('undated', someDay)];
    expect(ids(upcomingPreview(league, [card('friendly', 5), card('late', 9)], [card('training', 5)]))).toBe(
      'league friendly training',
    );
    expect(ids(upcomingPreview(league, [], [card('training', 9)]))).toBe('league training undated');
  });
});

describe('list of open tasks', () => {
  const nothing: Waiting = {
    pendingReschedules: [],
    needingResult: [],
    sentScoreOf: () => undefined,
    needingAcceptance: [],
    needingSubstitute: [],
    waitingForAdmin: [],
    unreadMessages: 0,
    stepsOf: () => [],
    roundNameOf: (roundId) => (roundId === 'known' ? 'Jornada 2' : undefined),
  };
  const [later, sooner] = [
    aMatch({ id: 'later', scheduledDate: '2030-05-05', roundId: 'known' }),
    aMatch({ id: 'sooner', scheduledDate: '2030-05-04', roundId: '' }),
  ];

  it('is ordered, and links each task to its page', () => {
    const items = buildAttentionItems(
      {
        ...nothing,
        pendingReschedules: [later, sooner],
        needingResult: [later, sooner],
        needingAcceptance: [{ ...later, workflowMeta: { submittedByName: ' ' } }],
        needingSubstitute: [later],
        waitingForAdmin: [sooner],
        unreadMessages: 1,
      },
      words,
    );
    expect(items.map(({ id, tone, body }) => `${id} ${tone} ${body}`)).toEqual([
      'reschedule:later warning Tens 2 pedidos de reagendamento pendentes.',
      'submit-result:sooner danger O jogo da Jornada precisa de resultado ou revisão.',
      'submit-result:later danger O jogo da Jornada 2 precisa de resultado ou revisão.',
      'accept-result:later warning Um jogador submeteu o resultado para o jogo da Jornada 2. Confirma o resultado.',
      'choose-substitute:later warning O jogo da Jornada 2 espera que escolhas um substituto.',
      'waiting-admin:sooner info O resultado submetido da Jornada está à espera de confirmação do Administrador da Liga.',
      'messages info Tens 1 mensagem por ler.',
    ]);
    expect(items[0]?.link).toEqual(['/app/league/division', later.divisionId, 'match', 'later']);
    expect(groupAttentionItems(items).map(({ title, items }) => `${title} ${items.length}`)).toEqual([
      'Reagendamento pendente 1',
      'Resultado a submeter 2',
      'Resultado por confirmar 1',
      'Substituto por escolher 1',
      'À espera do admin 1',
      'Mensagens novas 1',
    ]);
  });

  it('offers for each task the step that deals with it, although the match waits for several', () => {
    const stepsOf = () => ['answer_date', 'submit', 'choose_substitute'] as const;
    const tasks = { pendingReschedules: [later], needingResult: [later], needingSubstitute: [later] };
    const stepsIn = (waiting: Partial<Waiting>) =>
      buildAttentionItems({ ...nothing, ...tasks, ...waiting }, words).map(({ title, step }) => `${title}: ${step}`);
    expect(stepsIn({ stepsOf })).toEqual([
      'Reagendamento pendente: answer_date',
      'Resultado a submeter: submit',
      'Substituto por escolher: choose_substitute',
    ]);
    // The player who has asked for another date waits for the others.
    expect(stepsIn({ stepsOf: () => ['submit'], needingSubstitute: [] })).toEqual([
      'Reagendamento pendente: undefined',
      'Resultado a submeter: submit',
    ]);
  });

  it('is empty without tasks', () => expect(buildAttentionItems(nothing, words)).toEqual([]));
});

describe('open games', () => {
  const now = Date.parse('2030-05-04T12:00:00.000Z');
  const found = (fields: Record<string, unknown>, ...channels: string[]) =>
    findOpenGames([aFriendlyMatch(fields)], channels.length > 0 ? channels : ['geral'], now);

  it('are in the future, have a free spot and are announced in a channel of the user', () => {
    const announced = ['secreto', 'padel', 'geral'].map((channelId) => ({ channelId, messageId: `in ${channelId}` }));
    expect(found({ publications: announced }, 'geral', 'padel')).toMatchObject([{ messageId: 'in padel' }]);
    expect(found({}, 'outro')).toEqual([]);
    expect(found({ participants: [...'abcd'].map((userId) => ({ userId })) })).toEqual([]);
    expect(found({ startsAt: new Date(now - 60_000).toISOString() })).toEqual([]);
    expect(found({ status: 'closed' })).toEqual([]);
  });

  it.each([
    ['2030-05-04T00:00', 'today', 'Hoje, 04/05, 00:00'],
    ['2030-05-04T23:59', 'today', 'Hoje, 04/05, 23:59'],
    ['2030-05-05T00:00', 'tomorrow', 'Amanhã, 05/05, 00:00'],
    ['2030-05-06T00:00', 'upcoming', 'segunda-feira, 06/05, 00:00'],
  ] as const)('at %s are listed under "%s"', (startsAt, period, label) => {
    const noon = new Date('2030-05-04T12:00');
    const periods = (['today', 'tomorrow', 'upcoming'] as const).filter((one) =>
      isOpenGameInPeriod(startsAt, one, noon),
    );
    expect(periods).toEqual([period]);
    expect(openGameTime(startsAt, noon, 'pt-PT', words.page)).toBe(label);
  });
});
