import { computed, effect, inject, untracked } from '@angular/core';

import { FirebaseReadService } from '../data/firebase-read.service';
import type { League } from '../data/leagues/league.record';
import { known, liveAnswer } from '../data/live-records';
import { ClubContextService } from '../selection/club-context.service';
import { LeagueContextService } from '../selection/league-context.service';
import { CurrentUserService } from '../session/current-user.service';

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
  effect(() => {
    const stored = known(club());
    const selected = untracked(clubs.selectedClub);
    if (stored && stored.id === selected?.id) untracked(() => clubs.updateClub({ ...selected, ...stored }));
  });

  const league = liveAnswer(() => (leagueId() ? read.followLeague(leagueId()!) : undefined));
  effect(() => {
    const stored = known(league());
    if (stored && stored.id === untracked(leagues.selectedLeague)?.id) untracked(() => leagues.updateLeague(stored));
  });

  const ofClub = liveAnswer<{ readonly id: string; readonly stored: readonly League[] }>(() => {
    const id = runsClub() ? clubId() : undefined;
    return id ? (found, failed) => read.followLeaguesForClub(id)((stored) => found({ id, stored }), failed) : undefined;
  });
  effect(() => {
    const answer = known(ofClub());
    if (answer) untracked(() => leagues.setLeaguesOfClub(answer.id, answer.stored));
  });
}
