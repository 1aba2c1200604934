import { inject, Injectable, signal } from '@angular/core';

import type { League } from '../data/leagues/league.record';
import type { AccessibleClubAccount, ClubAccount } from '../data/clubs/club-account.record';
import { SupportSessionService } from '../session/support-session.service';
import { getLeagueClubId, isSelectableClub } from './league-club.rules';
import { StoredChoice } from './stored-choice';
import { sameContent, uniqueById } from '../tools/lists';
import { dictionaryOrder } from '../language/text-order';

/** A club with the role of the user in it. The role is known only for clubs in the user's own list. */
export type ContextClub = ClubAccount & Partial<Pick<AccessibleClubAccount, 'currentUserRole' | 'closed'>>;

/** The clubs that the user may open, and the selected one, which is stored for the next start. */
@Injectable({ providedIn: 'root' })
export class ClubContextService {
  private readonly support = inject(SupportSessionService);
  private readonly choice = new StoredChoice('tovalo-selected-club-id');
  private readonly available = signal<readonly ContextClub[]>([], { equal: sameContent });
  private readonly selected = signal<ContextClub | null>(null, { equal: sameContent });

  readonly availableClubs = this.available.asReadonly();
  readonly selectedClub = this.selected.asReadonly();
  /** The id of the selected club, or else of the one that was selected when the app last ran. */
  readonly chosenId = (): string | undefined => this.selected()?.id ?? this.choice.read();

  /** Stores a closed club as the user's choice. */
  readonly storeClosedChoice = (clubId: string | undefined): void =>
    this.choice.storeClosed(clubId, this.selected()?.id);

  /** Replaces the list of clubs. The selected club stays selected if it is still available. */
  setAvailableClubs(clubs: readonly ContextClub[]): void {
    this.list(clubs);
    const selectable = this.available().filter(isSelectableClub);
    const named = (id: string | undefined) => selectable.find((club) => club.id === id);
    this.select(named(this.selected()?.id) ?? named(this.choice.read()) ?? selectable[0] ?? null);
  }

  /** Opens the club of a support session. The selection is not stored: the next start opens a club of the user. */
  setAvailableClubsForPlatformSupport(clubs: readonly ContextClub[]): void {
    this.list(clubs);
    this.selected.set(this.available()[0] ?? null);
  }

  /** Returns false if the club cannot be selected. */
  selectClub(club: ContextClub): boolean {
    if (!isSelectableClub(club)) return false;
    this.select(club);
    return true;
  }

  selectClubById(clubId: string): boolean {
    const club = this.find(clubId);
    return club !== undefined && this.selectClub(club);
  }

  updateClub(club: ContextClub): void {
    this.list([...this.available(), club]);
    if (this.selected()?.id === club.id) this.selected.set(club);
  }

  /** Selects the club of a league. Returns false if that club cannot be selected. */
  selectClubForLeague(league: League): boolean {
    const clubId = getLeagueClubId(league);
    return clubId !== '' && (this.selected()?.id === clubId || this.selectClubById(clubId));
  }

  selectClubForPlatformSupport(clubId: string): boolean {
    const club = this.find(clubId);
    if (club) this.selected.set(club);
    return club !== undefined;
  }

  clear(): void {
    this.available.set([]);
    this.select(null);
  }

  private find(clubId: string): ContextClub | undefined {
    return this.available().find((club) => club.id === clubId);
  }

  private list(clubs: readonly ContextClub[]): void {
    this.available.set(uniqueById(clubs).sort((a, b) => dictionaryOrder(a.name, b.name)));
  }

  private select(club: ContextClub | null): void {
    this.selected.set(club);
    // The club of a support session is not stored: the next start opens one of the user.
    if (!club || !this.support.active()) this.choice.store(club?.id);
  }
}
