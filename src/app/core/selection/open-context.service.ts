import { computed, inject, Injectable, linkedSignal } from '@angular/core';

import { discardCache } from '../connection/backend-connection';
import { lastAnswers } from '../data/last-answers';
import { normalizeLeague } from '../data/leagues/league.record';
import type { UserAccess } from '../data/leagues/user-access';
import { cellOfUser } from '../session/cell-of-user';
import { SupportSessionService } from '../session/support-session.service';
import { uniqueById } from '../tools/lists';
import { safeLocalStorage } from '../tools/storage';
import { builtInLeagues } from './built-in-leagues';
import { closedSince, openContextOf, type Choice, type ContextClub, type OpenContext } from './open-context.rules';

const clubKey = 'tovalo-selected-club-id';
const leagueKey = 'tovalo-selected-league-id';

/** Whether a league was open at the end of the last run. */
export const remembersLeague = (): boolean => safeLocalStorage.read(leagueKey) !== undefined;

const storedChoice = (): Choice => ({
  clubId: safeLocalStorage.read(clubKey)?.trim(),
  leagueId: safeLocalStorage.read(leagueKey)?.trim(),
});

/** The open club and league. They follow from what the user may open, and from what they have chosen. */
@Injectable({ providedIn: 'root' })
export class OpenContextService {
  private readonly support = inject(SupportSessionService);
  private readonly builtIn = inject(builtInLeagues);
  private readonly answer = cellOfUser<UserAccess | undefined>(() => undefined);

  /** Whether it is known what the user may open. */
  readonly isKnown = computed(() => this.answer() !== undefined);
  readonly access = computed((): UserAccess => {
    const { clubs, leagues, former } = this.answer() ?? { clubs: [], leagues: [] };
    return { clubs, leagues: (leagues.length === 0 ? this.builtIn : leagues).map(normalizeLeague), former };
  });
  /** What is open stays open after the next answer, if possible. */
  readonly open = linkedSignal<UserAccess, OpenContext>({
    source: this.access,
    computation: (access, last) => openContextOf(access, storedChoice(), last?.value),
  });

  /** Takes the latest answer. Deletes the data on this device of what is closed to the user now. */
  take(access: UserAccess): void {
    const closed = this.support.active() ? [] : closedSince(this.access(), access);
    for (const id of closed) lastAnswers.forgetAbout(id);
    if (closed.length > 0) discardCache();
    this.replace(access);
    const { clubId } = storedChoice();
    // While the chosen club is closed, it stays stored, unless the user chooses another one.
    if (!access.clubs.some(({ id, closed }) => closed && id === clubId)) this.store();
  }

  /** Replaces a part of the answer until the next one. */
  replace(part: Partial<UserAccess>): void {
    this.answer.update((last) => ({ clubs: [], leagues: [], ...last, ...part }));
  }

  /** Opens a league with its club, or a club. It may be so new that the last answer lacks it. */
  choose(wanted: OpenContext): void {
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

  /** Stores what is open for the next start. */
  store(): void {
    // What is open in a support session is not stored: the next start opens a club of the user.
    if (this.support.active()) return;
    const { club, league } = this.open();
    safeLocalStorage.write(clubKey, club?.id);
    safeLocalStorage.write(leagueKey, league?.id);
  }
}
