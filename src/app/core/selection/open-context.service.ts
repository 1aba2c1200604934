import { computed, inject, Injectable, linkedSignal } from '@angular/core';

import { discardCache } from '../connection/backend-connection';
import { lastAnswers } from '../data/last-answers';
import { normalizeLeague, type League } from '../data/leagues/league.record';
import type { UserAccess } from '../data/leagues/user-access';
import { cellOfUser } from '../session/cell-of-user';
import { SupportSessionService } from '../session/support-session.service';
import { uniqueById } from '../tools/lists';
import { safeLocalStorage } from '../tools/storage';
import { builtInLeagues } from './built-in-leagues';
import { closedSince, openContextOf, type Choice, type ContextClub, type OpenContext } from './open-context.rules';

const keys = { club: 'tovalo-selected-club-id', league: 'tovalo-selected-league-id' } as const;

/** Whether a league was open at the end of the last run. */
export const remembersLeague = (): boolean => safeLocalStorage.read(keys.league) !== undefined;

const isHalfStored = ({ setupStatus }: League): boolean => setupStatus === 'season_draft';

const storedChoice = (): Choice => ({
  clubId: safeLocalStorage.read(keys.club)?.trim(),
  leagueId: safeLocalStorage.read(keys.league)?.trim(),
});

/** The open club and league. They depend on what the user may open, and on the user's last choice. */
@Injectable({ providedIn: 'root' })
export class OpenContextService {
  private readonly support = inject(SupportSessionService);
  private readonly builtIn = inject(builtInLeagues);
  private readonly answer = cellOfUser<UserAccess | undefined>(() => undefined);
  /** What was open before a partial answer, until the next complete one. */
  private readonly before = cellOfUser<UserAccess | undefined>(() => undefined);
  /** A league that the user has just joined, until it is open. */
  private readonly joinedLeagueId = cellOfUser(() => '');
  /** Only read at the start, because other tabs store theirs in the same place. */
  private chosen = storedChoice();

  /** Whether it is known what the user may open. */
  readonly isKnown = computed(() => this.answer() !== undefined);
  readonly access = computed((): UserAccess => {
    const { clubs, leagues, former } = this.answer() ?? { clubs: [], leagues: [] };
    const open = leagues.filter((league) => !isHalfStored(league));
    return { clubs, leagues: (leagues.length === 0 ? this.builtIn : open).map(normalizeLeague), former };
  });
  /** Leagues that an earlier release has stored only in part. */
  readonly halfStored = computed(() => this.answer()?.leagues.filter(isHalfStored) ?? []);
  /** What is open stays open after the next answer, if possible. */
  readonly open = linkedSignal<UserAccess, OpenContext>({
    source: this.access,
    computation: (access, last) => openContextOf(access, this.chosen, last?.value),
  });

  /**
   * Whether a club that is closed to the user has this league. If neither the league nor its club is known, it may belong
   * to any closed club.
   */
  isLeagueClosed(leagueId: string, clubId?: string): boolean {
    const { clubs, leagues, former = [] } = this.access();
    if ([...leagues, ...former].some(({ id }) => id === leagueId)) return false;
    return clubs.some(({ id, closed }) => closed && (!clubId || id === clubId));
  }

  /** Takes the latest answer. Deletes the data on this device of what is closed to the user now. */
  take(access: UserAccess): void {
    this.keep(access);
    this.openJoined();
  }

  private keep(access: UserAccess): void {
    const before = this.before() ?? this.access();
    this.before.set(access.isPartial ? before : undefined);
    if (access.isPartial) return this.answer.set(access);
    const closed = this.support.active() ? [] : closedSince(before, access);
    for (const id of closed) lastAnswers.forgetAbout(id);
    if (closed.length > 0) discardCache();
    this.answer.set(access);
    const { clubId, leagueId } = this.chosen;
    const next = openContextOf(this.access(), this.chosen);
    const isOpen = next.club?.id === clubId && next.league?.id === leagueId;
    const isClosed = access.clubs.some((club) => club.closed && club.id === clubId);
    // The choice of the user stays stored while its club is closed, and after it has opened again.
    if (!isOpen && !isClosed) this.store();
  }

  /** Replaces a part of the answer until the next one. */
  replace(part: Partial<UserAccess>): void {
    this.answer.update((last) => ({ clubs: [], leagues: [], ...last, ...part }));
  }

  /**
   * Opens a league that the user has just joined. The server may only list it later: it then opens at once, unless the
   * user has chosen another one.
   */
  openOnceListed(leagueId: string): void {
    this.joinedLeagueId.set(leagueId);
    this.openJoined();
  }

  private openJoined(): void {
    const league = this.access().leagues.find(({ id }) => id === this.joinedLeagueId());
    if (league) this.choose({ club: this.open().club, league });
  }

  /** Opens a league with its club, or a club. It may be so new that the last answer lacks it. */
  choose(wanted: OpenContext): void {
    this.joinedLeagueId.set('');
    const { clubs, leagues, former } = this.access();
    const withNew = <T extends { readonly id: string }>(listed: readonly T[], chosen?: T) =>
      uniqueById(chosen ? [chosen, ...listed] : listed);
    const openable = {
      clubs: withNew<ContextClub>(clubs, wanted.club),
      leagues: withNew(leagues, wanted.league),
      former,
    };
    this.open.set(openContextOf(openable, {}, wanted));
    this.store();
  }

  /** Clears the open club or league, also for the next start. */
  clear(part: keyof typeof keys): void {
    this.open.update((open) => ({ ...open, [part]: undefined }));
    this.chosen = { ...this.chosen, [`${part}Id`]: undefined };
    safeLocalStorage.write(keys[part], undefined);
  }

  /** Stores what is open for the next start. */
  store(): void {
    // What is open in a support session is not stored: the next start opens a club of the user.
    if (this.support.active()) return;
    const { club, league } = this.open();
    this.chosen = { clubId: club?.id, leagueId: league?.id };
    safeLocalStorage.write(keys.club, club?.id);
    safeLocalStorage.write(keys.league, league?.id);
  }
}
