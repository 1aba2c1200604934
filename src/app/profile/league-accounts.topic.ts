import { computed, effect, inject, untracked } from '@angular/core';
import { Router } from '@angular/router';

import { LeagueContextService } from '../core/selection/league-context.service';
import { LeagueMembershipService } from '../core/rights/league-membership.service';
import { leagueAccountsOf } from './profile.rules';
import type { ProfileSceneTopic } from './profile-scene.topic';

export function leagueAccountsTopic({ userId, availableLeagues, selectedLeague }: ProfileSceneTopic) {
  const leagues = inject(LeagueContextService);
  const memberships = inject(LeagueMembershipService);
  const router = inject(Router);

  const playerLeagueAccounts = computed(() => {
    const user = userId();
    return user ? leagueAccountsOf(user, availableLeagues(), memberships.memberships(), selectedLeague()?.id) : [];
  });

  const leagueIds = computed(() => (userId() ? availableLeagues().map(({ id }) => id) : []), {
    equal: (a, b) => a.join('|') === b.join('|'),
  });
  effect(() => {
    userId();
    for (const id of leagueIds()) void untracked(() => memberships.refreshOwnMembership(id));
  });

  const openClubDiscovery = () => router.navigate(['/select-league'], { queryParams: { discover: '1' } });

  return { playerLeagueAccounts, selectLeagueAccount: (id: string) => leagues.selectLeagueById(id), openClubDiscovery };
}
