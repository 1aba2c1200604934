/*
 * Renders the league page against records held in memory and checks what a signed-in member sees.
 * The read functions declared at the top of the describe block stand behind the mocked follow
 * methods, so a test changes the data by assigning another function, before the page opens or
 * afterwards for later reads. Opening the page installs the mocks, sets the user and two leagues,
 * creates the component and waits until the lower cards exist. The rosters and read functions are
 * shared by the tests, so they are set back to their defaults before each one.
 */
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { Router } from '@angular/router';

import { answeredBy } from '../../../testing/answered-reads';
import { CurrentUserService } from '../../core/session/current-user.service';
import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { aDivision } from '../../core/data/competition/division.fixture';
import { aSeason } from '../../core/data/competition/season.fixture';
import type { Season } from '../../core/data/competition/season.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { getDefaultLeagueStructureSettings } from '../../core/data/leagues/league-structure.record';
import { aLeague } from '../../core/data/leagues/league.fixture';
import { aMatch } from '../../core/data/matches/match.fixture';
import type { Match } from '../../core/data/matches/match.record';
import { aUserProfile } from '../../core/data/people/user-profile.fixture';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { LeagueMembershipService } from '../../core/rights/league-membership.service';
import { ChatService } from '../../domain/chat/chat.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { LeaguePage } from './league.page';

/**
 * The id doubles as the name, so a test can compare the heading with the id. The count of 3 fits
 * the three divisions that the default division read returns.
 */
const leagueNamed = (id: string) =>
  aLeague({ id, name: id, structureSettings: { ...getDefaultLeagueStructureSettings(), divisionsCount: 3 } });
/**
 * Has to build the same ids as the default season and division reads: order 2 in verao gives
 * verao-season-1-division-2. The rosters are keyed by these ids.
 */
const divisionId = (leagueId: string, order: number) => `${leagueId}-season-1-division-${order}`;
/**
 * The given fields are spread last and win over the defaults, so a member is displayed under the
 * user id unless a test passes a displayName.
 */
const member = (division: string, userId: string, fields: Partial<DivisionMember> = {}): DivisionMember =>
  aDivisionMember({ id: `${division}-${userId}`, divisionId: division, userId, displayName: userId, ...fields });

describe('league page', () => {
  // Members by division id. A division without an entry reads as an empty list, which is how
  // division 3 gets no visible players.
  const rosters = new Map<string, DivisionMember[]>();
  let readMembers = async (id: string): Promise<DivisionMember[]> => rosters.get(id) ?? [];
  // Gives each division one final match with an empty score, so no match is open and the tables
  // stay at 0 points.
  const finalMatchOf = async (id: string): Promise<Match[]> => [
    aMatch({ id: `${id}-round-1-match-1`, divisionId: id, roundId: `${id}-round-1`, status: 'final', score: [] }),
  ];
  let readMatches = finalMatchOf;
  const firstSeason = async (leagueId: string) => [aSeason({ id: `${leagueId}-season-1`, leagueId })];
  let readSeasons: (leagueId: string) => Promise<Season[]> = firstSeason;
  // Kept in a variable, unlike the other answers, because a later test calls renew() on it. The
  // arrow function looks up readSeasons at each call, so a reassigned function takes effect.
  const seasons = answeredBy((id) => readSeasons(id));
  const threeDivisions = async (seasonId: string) =>
    [1, 2, 3].map((order) =>
      aDivision({ id: `${seasonId}-division-${order}`, seasonId, order, name: `Divisão ${order}` }),
    );
  let readDivisions = threeDivisions;

  // The reads are replaced before the user, the leagues and the page are set up; otherwise a
  // service could start a real read in between.
  async function open() {
    const read = TestBed.inject(FirebaseReadService);
    vi.spyOn(TestBed.inject(LeagueMembershipService), 'refreshOwnMembership').mockResolvedValue();
    vi.spyOn(TestBed.inject(ChatService), 'refreshLeagueMessages').mockResolvedValue();
    vi.spyOn(read, 'getSeasonTransitionSummaryForLeague').mockResolvedValue(undefined);
    vi.spyOn(read, 'followSeasons').mockImplementation(seasons.follow);
    vi.spyOn(read, 'followDivisions').mockImplementation(answeredBy((id) => readDivisions(id)).follow);
    vi.spyOn(read, 'followRounds').mockImplementation(answeredBy(async () => []).follow);
    vi.spyOn(read, 'followPenalties').mockImplementation(answeredBy(async () => []).follow);
    vi.spyOn(read, 'followDivisionMembers').mockImplementation(answeredBy((id) => readMembers(id)).follow);
    // Searches the rosters of both leagues, so ana gets two places: division 2 of verao and
    // division 2 of noturna.
    vi.spyOn(read, 'followPlacesOfUsers').mockImplementation(
      answeredBy(async (userId) => [...rosters.values()].flat().filter((one) => one.userId === userId)).follow,
    );
    vi.spyOn(read, 'followMatches').mockImplementation(answeredBy((id) => readMatches(id)).follow);

    TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'ana', name: 'Ana', language: 'en-GB' }));
    // The tests rely on the first league, verao, being shown without an explicit selection.
    TestBed.inject(LeagueContextService).setAvailableLeagues([leagueNamed('verao'), leagueNamed('noturna')]);
    const fixture = TestBed.createComponent(LeaguePage);
    // There is no Ionic outlet here to call this hook. Without it the page counts as not shown,
    // and its effect would not load the overview.
    fixture.componentInstance.ionViewWillEnter();
    await TestBed.inject(LeagueDataSyncService).ensureActiveSeasonOverviewFresh('verao');
    const element: HTMLElement = fixture.nativeElement;
    // The lower cards render in the second frame.
    await vi.waitUntil(() => element.querySelector('app-league-ranking-card'), { timeout: 10_000 });
    await fixture.whenStable();
    // innerText leaves out elements with display: none, so the hidden one of two name forms is not
    // read. Runs of white space become one space, which keeps the expected texts independent of
    // the line breaks in the templates.
    const texts = (selector: string) =>
      [...element.querySelectorAll<HTMLElement>(selector)].map((found) => found.innerText.trim().replace(/\s+/g, ' '));
    // Clicks the first button that contains the text, and throws if there is none. A partial text
    // is enough, so "Div 1" would also match "Div 10"; with three divisions it is unambiguous.
    const press = async (text: string) => {
      [...element.querySelectorAll('button')].find((button) => button.textContent!.includes(text))!.click();
      await fixture.whenStable();
    };
    return { page: fixture.componentInstance, fixture, element, texts, press };
  }

  beforeEach(() => {
    localStorage.clear();
    rosters.clear();
    readMembers = async (id) => rosters.get(id) ?? [];
    readMatches = finalMatchOf;
    readSeasons = firstSeason;
    readDivisions = threeDivisions;
    // The user plays in division 2, not in division 1. This way the tests can tell "own division
    // first" from "first division first".
    for (const league of ['verao', 'noturna']) {
      const [first, second] = [divisionId(league, 1), divisionId(league, 2)];
      rosters.set(first, [member(first, `${league} first`)]);
      rosters.set(second, [member(second, 'ana', { displayName: 'Ana', nickname: 'Aninhas' }), member(second, 'gil')]);
    }
    TestBed.configureTestingModule({ providers: [provideIonicAngular()] });
  });

  // The row headers of the table body hold the player names.
  const players = 'app-standings-card tbody th';

  it("shows the user's division first, and another one after a tap on it in the list of leaders", async () => {
    const { texts, press } = await open();
    // Aninhas is the nickname of ana, which the table prefers to the display name; gil has no
    // nickname set here and appears under the display name.
    expect(texts(players)).toEqual(['Aninhas', 'gil']);
    expect(texts('app-standings-card .pill')).toEqual(['My division']);
    expect(texts('app-division-leaders-card li')).toEqual([
      'Div 1 — 0 Pts',
      'Div 2 — 0 Pts',
      'Div 3 No visible players 0 Pts',
    ]);

    // Choosing the completed matches first makes the next step meaningful: selecting a division
    // has to bring back the open matches.
    await press('Completed matches');
    await press('Div 1');
    expect([texts(players), texts('app-standings-card .pill')]).toEqual([['verao first'], ['Division 1']]);
    expect(texts('app-games-card [aria-pressed=true]')).toEqual(['Open matches 0']);
    expect(texts('app-games-card .state p')).toEqual(['All matches of this division have a result.']);
    // The performance card stays with the user's own division 2 while the table shows division 1.
    expect(texts('app-performance-card .pill')).toEqual(['Division 2']);
  });

  it('marks only the row of the user if another player has the same name', async () => {
    const second = divisionId('verao', 2);
    // Two kinds of equal names: Ana and Ána differ only in the accent and get numbers, while the
    // two players called Mano can be told apart by their display names.
    rosters.set(second, [
      member(second, 'other', { displayName: 'Ána' }),
      member(second, 'ana', { displayName: 'Ana' }),
      member(second, 'tiago', { displayName: 'Tiago Couto', nickname: 'Mano' }),
      member(second, 'rui', { displayName: 'Rui Lobo', nickname: 'Mano' }),
    ]);
    const { element, texts } = await open();
    // sort() compares code units, so Ána comes after Mano and not next to Ana.
    expect(texts(players).sort()).toEqual(['Ana (1)', 'Mano (Rui Lobo)', 'Mano (Tiago Couto)', 'Ána (2)']);
    expect(element.querySelectorAll('app-standings-card tr[aria-current]')).toHaveLength(1);
  });

  it('leaves room for points with decimals', async () => {
    const score = [
      { teamA: 6, teamB: 4 },
      { teamA: 6, teamB: 3 },
    ];
    readMatches = async (id) => [aMatch({ divisionId: id, status: 'final', score })];
    const { element, fixture } = await open();
    const { structureSettings, ...league } = leagueNamed('verao');
    // One match is played, so 10.25 for presence plus 2 more points from it gives the 12.25
    // expected below.
    const settings = { ...structureSettings, presencePoints: 10.25 };
    // The settings change after the page has loaded, so the points have to be computed again from
    // matches that are already there.
    TestBed.inject(LeagueContextService).updateLeague({ ...league, structureSettings: settings });
    await fixture.whenStable();
    const points = element.querySelector<HTMLElement>('td.points')!;
    expect(points.innerText).toBe('12.25');
    // A scrollWidth above the clientWidth would mean that the number is wider than its cell.
    expect(points.scrollWidth).toBeLessThanOrEqual(points.clientWidth);
  });

  it('shows a loading state for a league without cached lists', async () => {
    const { fixture, texts } = await open();
    // A promise that never settles keeps the members of noturna unread, so the loading state stays
    // for as long as the test looks at it.
    readMembers = () => new Promise(() => undefined);
    TestBed.inject(LeagueContextService).selectLeague(leagueNamed('noturna'));
    await fixture.whenStable();
    expect([texts(players), texts('app-loading-league strong').length]).toEqual([[], 1]);
  });

  it('keeps its cards and shows a loading state while a new season is read', async () => {
    const { element, fixture, texts } = await open();
    const [seasonId, leagueId] = ['verao-season-2', 'verao'];
    const first = aDivision({ id: `${seasonId}-division-1`, seasonId, order: 1 });
    rosters.set(first.id, [member(first.id, 'ana'), member(first.id, 'gil')]);
    // The old season is returned as closed beside the new one, so the page has to move to the new
    // season by itself.
    readSeasons = async () => [
      aSeason({ id: 'verao-season-1', leagueId, status: 'closed' }),
      aSeason({ id: seasonId, leagueId }),
    ];
    // The delay leaves a time in which the new season is known but its divisions are not. Without
    // it the loading state might pass before it is rendered.
    readDivisions = async () => {
      await new Promise((resolve) => setTimeout(resolve, 100));
      return [first];
    };
    const cards = () => element.querySelectorAll('.page > *').length;
    const before = cards();
    const seen = new Set<string>();
    // Notes each distinct state on the way, as the number of cards followed by the loading text.
    // Checking only the end would miss cards that vanish for a moment.
    const changes = new MutationObserver(() => {
      seen.add(`${cards()} ${texts('app-standings-card .state strong, app-standings-card p.state').join()}`);
    });
    changes.observe(element, { childList: true, subtree: true, characterData: true });
    // Makes the followed season list answer again, now through the new readSeasons.
    seasons.renew();
    await expect.poll(() => texts(players)).toEqual(['ana', 'gil']);
    await fixture.whenStable();
    changes.disconnect();
    // A Set drops repeats and keeps the order of insertion, so this demands exactly two states in
    // this order: loading, then no loading text, both with the full number of cards.
    expect([...seen]).toEqual([`${before} Loading league data...`, `${before} `]);
  });

  it('shows why another division could not be read, beside the own numbers, and retries', async () => {
    const first = divisionId('verao', 1);
    // Only division 1 fails. The user's own division 2 is still read, so its numbers can stand
    // beside the error.
    readMembers = async (id) => (id === first ? Promise.reject(new Error('sem rede')) : (rosters.get(id) ?? []));
    const { texts, press } = await open();
    expect(texts(players)).toHaveLength(2);
    await press('Div 1');
    // The message of the error takes the place of the table, and the card with the matches is
    // absent.
    expect([texts('app-standings-card .state p'), texts('app-games-card')]).toEqual([['sem rede'], []]);
    expect(texts('app-performance-card dd')).toEqual(['—', '0', '0', '0', '0', '0']);
    expect(texts('app-division-leaders-card li')[1]).toBe('Div 2 — 0 Pts');
    // The read has to work again before the button is pressed, because the retry starts a new load
    // at once.
    readMembers = async (id) => rosters.get(id) ?? [];
    await press('Try again');
    await expect.poll(() => texts(players)).toEqual(['verao first']);
  });

  it('shows no leader of a division whose matches could not be read', async () => {
    const first = divisionId('verao', 1);
    // Division 1 fails and division 2 has an empty list of matches. The first shows just its name,
    // while the second still shows a leader with 0 points.
    readMatches = async (id) => (id === first ? Promise.reject(new Error('sem rede')) : []);
    const { texts } = await open();
    expect(texts('app-division-leaders-card li').slice(0, 2)).toEqual(['Div 1', 'Div 2 — 0 Pts']);
  });

  it('shows the league selected in the top bar, and goes home if the club has none', async () => {
    const { page, fixture, press, texts } = await open();
    // Moves the focus away from the own division, so that the return to it after the change of
    // league can be seen.
    await press('Div 1');
    const [leagues, sync] = [TestBed.inject(LeagueContextService), TestBed.inject(LeagueDataSyncService)];
    const noturna = leagueNamed('noturna');
    // Loads noturna beforehand, so that its names can be expected without polling.
    await sync.ensureLeagueFresh('noturna');
    leagues.selectLeague(noturna);
    // The handler reads only the league of the change, so any club will do.
    const change = { previousLeagueId: 'verao', previousClubId: '', club: expect.anything() };
    page.onLeagueTopbarLeagueChanged({ ...change, league: noturna });
    await fixture.whenStable();
    expect([texts('h1'), texts(players)]).toEqual([['noturna'], ['Aninhas', 'gil']]);

    // Replaces the navigation, for which no route is set up here, and records the target.
    const navigate = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
    leagues.clearSelectedLeague();
    page.onLeagueTopbarLeagueChanged({ ...change, league: null });
    expect(navigate).toHaveBeenCalledExactlyOnceWith('/app/home');
  });
});
