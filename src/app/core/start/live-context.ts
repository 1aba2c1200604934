import { computed, effect, inject, untracked } from '@angular/core';

import { areLiveQueriesBehind } from '../connection/caught-up';
import { FirebaseReadService } from '../data/firebase-read.service';
import type { League } from '../data/leagues/league.record';
import { known, liveAnswer } from '../data/live-records';
import { ClubContextService } from '../selection/club-context.service';
import { LeagueContextService } from '../selection/league-context.service';
import { CurrentUserService } from '../session/current-user.service';

/**
 * Calls `apply` with each new answer of the server. Calls it with the last answer again if the selected club or league
 * changes, such as after a save.
 */
function applyLive<T>(answer: () => T | undefined, apply: (answer: T) => void): void {
  let last: T | undefined;
  effect(() => {
    const found = answer();
    // On a slow connection, the last answer can be older than what this device has saved.
    if (found === undefined || (found === last && areLiveQueriesBehind())) return;
    last = found;
    untracked(() => apply(found));
  });
}

const ifSelected = <T extends { readonly id: string }>(
  record: T | undefined,
  selected: { readonly id: string } | null,
): T | undefined => (record?.id === selected?.id ? record : undefined);

/**
 * Keeps the selected club and league up to date. Admins also get all leagues of the club; other users only have those
 * in which they play.
 */
export function followContext(isTooEarly = () => false): void {
  const read = inject(FirebaseReadService);
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const { currentUser } = inject(CurrentUserService);

  const isFollowed = computed(() => currentUser() !== null && !isTooEarly());
  const clubId = computed(() => (isFollowed() ? clubs.selectedClub()?.id : undefined));
  const runsClub = computed(() => (clubs.selectedClub()?.currentUserRole ?? 'member') !== 'member');
  const leagueId = computed(() => (isFollowed() ? leagues.selectedLeague()?.id : undefined));

  const club = liveAnswer(() => (clubId() ? read.followClubAccount(clubId()!) : undefined));
  applyLive(
    () => ifSelected(known(club()), clubs.selectedClub()),
    (stored) => clubs.updateClub({ ...clubs.selectedClub(), ...stored }),
  );

  const league = liveAnswer(() => (leagueId() ? read.followLeague(leagueId()!) : undefined));
  applyLive(
    () => ifSelected(known(league()), leagues.selectedLeague()),
    (stored) => leagues.updateLeague(stored),
  );

  const ofClub = liveAnswer<{ readonly id: string; readonly stored: readonly League[] }>(() => {
    const id = runsClub() ? clubId() : undefined;
    return id ? (found, failed) => read.followLeaguesForClub(id)((stored) => found({ id, stored }), failed) : undefined;
  });
  applyLive(
    () => {
      // A deleted league stays listed while it is selected.
      leagueId();
      return known(ofClub());
    },
    ({ id, stored }) => leagues.setLeaguesOfClub(id, stored),
  );
}
