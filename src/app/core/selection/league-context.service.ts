import { inject, Injectable, signal } from '@angular/core';

import { normalizeLeague, type League } from '../data/leagues/league.record';
import { builtInLeagues } from './built-in-leagues';
import { pickActiveOrFirstLeague } from './league-club.rules';
import { uniqueById } from '../tools/lists';
import { localKeep } from '../tools/storage';

const selectedKey = 'tovalo-selected-league-id';

/** Whether the last run ended with a league open. */
export const remembersLeague = (): boolean => localKeep.read(selectedKey) !== undefined;

/** The leagues that the user may open, and the one that is open. A restart opens it again. */
@Injectable({ providedIn: 'root' })
export class LeagueContextService {
  private readonly builtIn = inject(builtInLeagues);
  private readonly available = signal(this.builtIn);
  private readonly selected = signal<League | null>(this.keptLeague() ?? pickActiveOrFirstLeague(this.available()));

  readonly availableLeagues = this.available.asReadonly();
  readonly selectedLeague = this.selected.asReadonly();

  /** The open league stays open while it is among the new ones. */
  setAvailableLeagues(leagues: readonly League[]): void {
    this.list(leagues.length === 0 ? this.builtIn : leagues);
    const open = this.getLeagueById(this.selected()?.id ?? '');
    this.select(open ?? this.keptLeague() ?? pickActiveOrFirstLeague(this.available()));
  }

  /** A support session leaves no trace: the league kept for the next start stays the user's own. */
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
    if (!selected || selected.id === updated.id) this.select(updated);
  }

  removeLeague(leagueId: string): void {
    this.available.update((leagues) => leagues.filter((league) => league.id !== leagueId));
    if (this.selected()?.id === leagueId) this.select(pickActiveOrFirstLeague(this.available()));
  }

  private list(leagues: readonly League[]): void {
    this.available.set(leagues.map(normalizeLeague));
  }

  private keptLeague(): League | null {
    return this.getLeagueById(localKeep.read(selectedKey) ?? '');
  }

  private select(league: League | null): void {
    this.selected.set(league);
    localKeep.keep(selectedKey, league?.id);
  }
}
