import { computed, inject, Injectable } from '@angular/core';

import type { League } from '../data/leagues/league.record';
import type { AccessibleClubAccount } from '../data/clubs/club-account.record';
import { dictionaryOrder } from '../language/text-order';
import { sameContent, uniqueById } from '../tools/lists';
import { getLeagueClubId, isSelectableClub, leagueBelongsToClub } from './league-club.rules';
import type { ContextClub } from './open-context.rules';
import { OpenContextService } from './open-context.service';

export type { ContextClub } from './open-context.rules';

/** The clubs that the user may open, and the selected one. Its league is selected with it, if it has any. */
@Injectable({ providedIn: 'root' })
export class ClubContextService {
  private readonly context = inject(OpenContextService);

  readonly availableClubs = computed((): readonly ContextClub[] => this.context.access().clubs, { equal: sameContent });
  readonly selectedClub = computed(() => this.context.open().club ?? null, { equal: sameContent });

  /**
   * Replaces the list of clubs until the next answer. The selected club stays selected if it is still available. No page
   * calls this.
   */
  setAvailableClubs(clubs: readonly ContextClub[]): void {
    this.list(clubs);
    this.context.store();
  }

  /** No page calls this. */
  setAvailableClubsForPlatformSupport(clubs: readonly ContextClub[]): void {
    this.list(clubs);
    this.context.open.set({ club: this.availableClubs()[0] });
  }

  /** Returns false if the club cannot be selected. */
  selectClub(club: ContextClub): boolean {
    if (!isSelectableClub(club)) return false;
    const { league } = this.context.open();
    this.context.choose({ club, league: league && leagueBelongsToClub(league, club.id) ? league : undefined });
    return true;
  }

  selectClubById(clubId: string): boolean {
    const club = this.find(clubId);
    return club !== undefined && this.selectClub(club);
  }

  /** No page calls this. */
  updateClub(club: ContextClub): void {
    this.setAvailableClubs([...this.availableClubs(), club]);
  }

  /** Selects the club of a league. Returns false if that club cannot be selected. No page calls this. */
  selectClubForLeague(league: League): boolean {
    const clubId = getLeagueClubId(league);
    return clubId !== '' && (this.selectedClub()?.id === clubId || this.selectClubById(clubId));
  }

  /** No page calls this. */
  selectClubForPlatformSupport(clubId: string): boolean {
    const club = this.find(clubId);
    if (club) this.context.open.update(({ league }) => ({ club, league }));
    return club !== undefined;
  }

  clear(): void {
    this.context.replace({ clubs: [] });
    this.context.clear('club');
  }

  private list(clubs: readonly ContextClub[]): void {
    const sorted = uniqueById(clubs).sort((a, b) => dictionaryOrder(a.name, b.name));
    this.context.replace({ clubs: sorted as AccessibleClubAccount[] });
  }

  private find(clubId: string): ContextClub | undefined {
    return this.availableClubs().find((club) => club.id === clubId);
  }
}
