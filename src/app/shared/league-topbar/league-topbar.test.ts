import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';

import { ClubContextService } from '../../core/selection/club-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { aLeague } from '../../core/data/leagues/league.fixture';
import type { League } from '../../core/data/leagues/league.record';
import { aClubAccount } from '../../core/data/clubs/club-account.fixture';
import type { AccessibleClubAccount } from '../../core/data/clubs/club-account.record';
import { aUserProfile } from '../../core/data/people/user-profile.fixture';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { SupportSessionService } from '../../core/session/support-session.service';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import type { LeagueTopbarChange } from './league-picker.topic';
import { LeagueTopbarComponent } from './league-topbar.component';
import { buildGroups, getSelectedLogoCandidate, type LogoCandidate, type OpenContext } from './league-topbar.rules';
import { selectedLogoTopic } from '../selected-logo.topic';

const club = (id: string, fields: Partial<AccessibleClubAccount> = {}): AccessibleClubAccount => ({
  ...aClubAccount({ id, name: `Clube ${id}` }),
  currentUserRole: 'member',
  ...fields,
});
const league = (id: string, clubId: string | undefined, fields: Partial<League> = {}): League =>
  aLeague({ id, name: `Liga ${id}`, clubAccountId: clubId, ...fields });

const context = (fields: Partial<OpenContext>): OpenContext => ({
  club: null,
  league: null,
  clubs: [],
  leagues: [],
  ...fields,
});

describe('choice of clubs and leagues', () => {
  const shown = (fields: Partial<OpenContext>): string[] =>
    buildGroups(context(fields)).map(({ clubName, clubOption, leagueOptions }) =>
      [clubName, ...[clubOption ?? [], leagueOptions].flat().map(({ id, active }) => (active ? `${id}*` : id))].join(
        ' ',
      ),
    );

  it('lists leagues below their club, and a club alone where it has none', () => {
    const clubs = [club('B'), club('A')];
    const leagues = [league('2', 'B'), league('off', 'B', { active: false }), league('1', 'B')];
    expect(shown({ clubs, leagues, league: leagues[0] })).toEqual(['Clube A club:A', 'Clube B 2* 1']);
    expect(shown({ clubs, leagues, club: clubs[1] })).toEqual(['Clube A club:A*', 'Clube B 2 1']);
    expect(shown({ clubs, leagues, league: leagues[1] })).toEqual(['Clube A club:A', 'Clube B off* 2 1']);
  });

  it('names the club of a league that no listed club owns, if it has one', () => {
    const clubs = [club('Z', { status: 'suspended' })];
    const leagues = [league('1', 'Z', { clubName: 'Zona' }), league('2', undefined), league('3', undefined)];
    expect(shown({ clubs, leagues })).toEqual([' 2', ' 3', 'Zona 1']);
  });
});

describe('logo of the bar', () => {
  it('is that of the club, even if only one of its leagues has it, or else that of the league', () => {
    const open = league('1', 'A', { logoUrl: 'league', logoStoragePath: 'league-file' });
    const sister = league('2', 'A', { clubLogoUrl: 'sister', clubLogoStoragePath: 'sister-file' });
    const of = (fields: Partial<OpenContext>) => getSelectedLogoCandidate(context({ league: open, ...fields }));
    expect(of({})).toEqual({ url: 'league', storagePath: 'league-file' });
    expect(of({ club: club('A'), leagues: [sister, open] })).toEqual({ url: 'sister', storagePath: 'sister-file' });
    expect(of({ club: club('A'), clubs: [club('A', { logoUrl: ' club ' })], leagues: [sister] }).url).toBe('club');
  });

  it('is requested once, even if it fails to load, and not shown if another one is selected meanwhile', async () => {
    const answers: ((address: string) => void)[] = [];
    const addressOf = vi.fn((_path: string) => new Promise<string>((resolve) => answers.push(resolve)));
    const wanted = signal<LogoCandidate>({ url: 'gone', storagePath: 'file' });
    const logo = TestBed.runInInjectionContext(() => selectedLogoTopic(wanted, addressOf));
    TestBed.tick();
    expect([logo.url(), addressOf.mock.calls.length]).toEqual(['gone', 0]);

    logo.handleSelectedLogoLoadError();
    answers[0]!('also gone');
    await vi.waitFor(() => expect(logo.url()).toBe('also gone'));
    logo.handleSelectedLogoLoadError();
    expect([logo.url(), addressOf.mock.calls.length]).toEqual(['', 1]);

    wanted.set({ url: '', storagePath: 'slow' });
    TestBed.tick();
    wanted.set({ url: 'next', storagePath: '' });
    answers[1]!('late');
    await new Promise((resolve) => setTimeout(resolve));
    expect(logo.url()).toBe('next');
  });
});

describe('league top bar', () => {
  const [verao, noturna, areia] = [league('verao', 'A'), league('noturna', 'A'), league('areia', 'B')];
  const found = { clubs: [club('A'), club('B')], leagues: [verao, noturna, areia] };
  const ensureLeagueFresh = vi.fn(async () => undefined);

  function setUp(open: League) {
    localStorage.clear();
    sessionStorage.clear();
    ensureLeagueFresh.mockClear();
    TestBed.configureTestingModule({
      providers: [{ provide: LeagueDataSyncService, useValue: { ensureLeagueFresh } }],
    });
    const clubs = TestBed.inject(ClubContextService);
    const leagues = TestBed.inject(LeagueContextService);
    TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ language: 'en-GB' }));
    clubs.setAvailableClubs(found.clubs);
    leagues.setAvailableLeagues(found.leagues);
    leagues.selectLeague(open);

    const fixture = TestBed.createComponent(LeagueTopbarComponent);
    const changes: (LeagueTopbarChange & { readonly selected?: string })[] = [];
    fixture.componentInstance.leagueChanged.subscribe((change) =>
      changes.push({ ...change, selected: leagues.selectedLeague()?.id }),
    );
    const element: HTMLElement = fixture.nativeElement;
    const tap = async (name: string) => {
      const buttons = [...element.querySelectorAll('button')];
      buttons.find((button) => button.textContent?.includes(name))!.click();
      await fixture.whenStable();
    };
    const selected = () => `${clubs.selectedClub()?.id} ${leagues.selectedLeague()?.id}`;
    return { fixture, element, tap, changes, selected, clubs, leagues };
  }

  it('selects another league, notifies the page, and then refreshes the league', async () => {
    const { fixture, tap, changes, selected } = setUp(verao);
    await fixture.whenStable();
    await tap('Liga verao');
    await tap('Liga areia');
    expect(selected()).toBe('B areia');
    expect(changes).toMatchObject([
      { previousClubId: 'A', previousLeagueId: 'verao', club: { id: 'B' }, league: { id: 'areia' }, selected: 'areia' },
    ]);
    expect(ensureLeagueFresh).toHaveBeenCalledExactlyOnceWith('areia');
  });

  it('removes the club of a link from the address, so that a reload keeps the new choice', async () => {
    TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', children: [] }])] });
    const { fixture, tap } = setUp(verao);
    const router = TestBed.inject(Router);
    await router.navigateByUrl('/app/home?clubId=A');
    await fixture.whenStable();
    await tap('Liga verao');
    await tap('Liga areia');
    expect(router.url).toBe('/app/home');
  });

  it('changes nothing if the selected league is chosen again', async () => {
    const { fixture, element, tap, changes } = setUp(verao);
    await fixture.whenStable();
    await tap('Liga verao');
    expect(element.querySelector('app-league-picker')).not.toBeNull();
    await tap('Current');
    expect([element.querySelector('app-league-picker'), changes.length]).toEqual([null, 0]);
  });

  it('stays in the club of a support session, and stores nothing of it', async () => {
    const { fixture, tap, selected, clubs, leagues } = setUp(areia);
    const expiresAt = new Date(Date.now() + 60_000).toISOString();
    const session = {
      id: 's',
      clubId: 'A',
      clubName: 'A',
      actorUserId: 'ana',
      reason: '',
      status: 'active',
      expiresAt,
    };
    TestBed.inject(SupportSessionService).activate(session);
    clubs.setAvailableClubsForPlatformSupport([club('A')]);
    leagues.setAvailableLeaguesForPlatformSupport([verao, noturna]);
    await fixture.whenStable();
    await tap('Liga verao');
    await tap('Liga noturna');
    expect(selected()).toBe('A noturna');
    expect(localStorage.getItem('tovalo-selected-league-id')).toBe('areia');
  });
});
