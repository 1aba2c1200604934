import { inject, Injectable, signal } from '@angular/core';

import { normalizeLeague, type League } from '../data/leagues/league.record';
import { SupportSessionService } from '../session/support-session.service';
import { builtInLeagues } from './built-in-leagues';
import { filterLeaguesByClub, getLeagueClubId, pickActiveOrFirstLeague } from './league-club.rules';
import { StoredChoice } from './stored-choice';
import { sameContent, uniqueById } from '../tools/lists';
import { safeLocalStorage } from '../tools/storage';

const selectedKey = 'tovalo-selected-league-id';

/** Whether a league was selected at the end of the last run. */
export const remembersLeague = (): boolean => safeLocalStorage.read(selectedKey) !== undefined;

/** The leagues that the user may open, and the selected one, which is stored for the next start. */
@Injectable({ providedIn: 'root' })
export class LeagueContextService {
  private readonly support = inject(SupportSessionService);
  private readonly choice = new StoredChoice(selectedKey);
  private readonly builtIn = inject(builtInLeagues);
  private readonly available = signal(this.builtIn, { equal: sameContent });
  private readonly selected = signal<League | null>(this.storedLeague() ?? pickActiveOrFirstLeague(this.available()), {
    equal: sameContent,
  });

  readonly availableLeagues = this.available.asReadonly();
  readonly selectedLeague = this.selected.asReadonly();
  /** The id of the selected league, or else of the one that was selected when the app last ran. */
  readonly chosenId = (): string | undefined => this.selected()?.id ?? this.choice.read();

  /** Stores a closed league as the user's choice. */
  readonly storeClosedChoice = (leagueId: string | undefined): void =>
    this.choice.storeClosed(leagueId, this.selected()?.id);

  /** Replaces the list of leagues. The selected league stays selected if it is still available. */
  setAvailableLeagues(leagues: readonly League[]): void {
    this.list(leagues);
    const open = this.getLeagueById(this.selected()?.id ?? '');
    this.select(open ?? this.storedLeague() ?? pickActiveOrFirstLeague(this.available()));
  }

  /** Replaces the list of leagues, and selects one of them or none. */
  listAndSelect(leagues: readonly League[], selected: League | undefined): void {
    this.list(leagues);
    this.select(selected ? normalizeLeague(selected) : null);
  }

  /** Opens a league of a support session. The selection is not stored: the next start opens a league of the user. */
  setAvailableLeaguesForPlatformSupport(leagues: readonly League[]): void {
    this.list(leagues);
    this.selected.set(pickActiveOrFirstLeague(this.available()));
  }

  /** No page calls this. */
  resetToMockLeagues(): void {
    this.setAvailableLeagues([]);
  }

  selectLeague(league: League): void {
    this.select(normalizeLeague(league));
  }

  selectLeagueForPlatformSupport(league: League): void {
    this.selected.set(normalizeLeague(league));
  }

  clearSelectedLeague(): void {
    this.select(null);
  }

  getLeagueById(leagueId: string): League | null {
    return this.available().find((league) => league.id === leagueId) ?? null;
  }

  updateLeague(league: League): void {
    const updated = normalizeLeague(league);
    this.available.update((leagues) => uniqueById([...leagues, updated]));
    const selected = this.selected();
    if (!selected) this.select(updated);
    else if (selected.id === updated.id) this.selected.set(updated);
  }

  removeLeague(leagueId: string): void {
    this.available.update((leagues) => leagues.filter((league) => league.id !== leagueId));
    const selected = this.selected();
    if (selected?.id !== leagueId) return;
    // The selected club stays, so the next league must belong to it.
    this.select(pickActiveOrFirstLeague(filterLeaguesByClub(this.available(), getLeagueClubId(selected))));
  }

  private list(leagues: readonly League[]): void {
    this.available.set((leagues.length === 0 ? this.builtIn : leagues).map(normalizeLeague));
  }

  private storedLeague(): League | null {
    return this.getLeagueById(this.choice.read() ?? '');
  }

  private select(league: League | null): void {
    this.selected.set(league);
    // The league of a support session is not stored: the next start opens one of the user.
    if (!league || !this.support.active()) this.choice.store(league?.id);
  }
}
