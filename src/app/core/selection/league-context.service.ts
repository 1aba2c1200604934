import { computed, inject, Injectable } from '@angular/core';

import { normalizeLeague, type League } from '../data/leagues/league.record';
import { sameContent, uniqueById } from '../tools/lists';
import { pickActiveOrFirstLeague } from './league-club.rules';
import { OpenContextService } from './open-context.service';

/** The leagues that the user may open, and the selected one. Its club is selected with it. */
@Injectable({ providedIn: 'root' })
export class LeagueContextService {
  readonly context = inject(OpenContextService);

  readonly availableLeagues = computed(
    (): readonly League[] => {
      const { leagues, former = [] } = this.context.access();
      const { league } = this.context.open();
      return [...leagues, ...former.filter(({ id }) => id === league?.id)];
    },
    { equal: sameContent },
  );
  readonly selectedLeague = computed(() => this.context.open().league ?? null, { equal: sameContent });

  /** Replaces the list until the next answer. The selected league stays selected if it is still available. */
  setAvailableLeagues(leagues: readonly League[]): void {
    this.context.replace({ leagues, former: [] });
    this.context.store();
  }

  /** No page calls this. */
  setAvailableLeaguesForPlatformSupport(leagues: readonly League[]): void {
    this.context.replace({ leagues, former: [] });
    this.selectLeagueForPlatformSupport(pickActiveOrFirstLeague(this.context.access().leagues));
  }

  /** No page calls this. */
  resetToMockLeagues(): void {
    this.setAvailableLeagues([]);
  }

  selectLeague(league: League): void {
    this.context.choose({ club: this.context.open().club, league: normalizeLeague(league) });
  }

  /** Does nothing if the league is closed to the user. */
  selectLeagueById(leagueId: string): void {
    const league = this.getLeagueById(leagueId);
    if (league) this.selectLeague(league);
  }

  /** No page calls this. */
  selectLeagueForPlatformSupport(league: League | null): void {
    this.context.open.update(({ club }) => ({ club, league: league ? normalizeLeague(league) : undefined }));
  }

  clearSelectedLeague(): void {
    this.context.clear('league');
  }

  getLeagueById(leagueId: string): League | null {
    return this.availableLeagues().find((league) => league.id === leagueId) ?? null;
  }

  /** Shows a changed league until the next answer. No page calls this. */
  updateLeague(league: League): void {
    this.setAvailableLeagues(uniqueById([...this.availableLeagues(), league]));
  }

  /** No page calls this. */
  removeLeague(leagueId: string): void {
    this.setAvailableLeagues(this.availableLeagues().filter((league) => league.id !== leagueId));
  }
}
