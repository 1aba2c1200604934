import { computed, effect, inject, Injectable, untracked } from '@angular/core';

import { cellOfUser } from '../session/cell-of-user';
import { ClubContextService } from '../selection/club-context.service';
import { CurrentUserService } from '../session/current-user.service';
import type { LeagueMember } from '../data/competition/league-member.record';
import { FirebaseReadService } from '../data/firebase-read.service';
import { injectDataService } from '../data/lazy-data-service';
import type { UserProfile } from '../data/people/user-profile.record';
import { getLeagueClubId } from '../selection/league-club.rules';
import { LeagueContextService } from '../selection/league-context.service';
import { globalLeagueAdmin, mergeLeagueMembers } from './league-membership.rules';
import { nowText } from '../tools/time';

/** The members of the leagues that were opened during this run. */
@Injectable({ providedIn: 'root' })
export class LeagueMembershipService {
  private readonly read = inject(FirebaseReadService);
  private readonly data = injectDataService();
  private readonly clubs = inject(ClubContextService);
  private readonly leagues = inject(LeagueContextService);
  private readonly currentUser = inject(CurrentUserService).currentUser;

  private readonly loaded = cellOfUser<readonly LeagueMember[]>(() => []);
  readonly memberships = this.loaded.asReadonly();
  private questions = 0;
  /** The number of the latest answered read, by league. Answers to reads with a lower number are stale. */
  private readonly answered = new Map<string, number>();

  constructor() {
    const membershipKey = computed(() => {
      const league = this.leagues.selectedLeague();
      const user = this.currentUser();
      return league && user ? `${league.id}:${user.id}:${user.adminRole ?? 'legacy'}` : '';
    });
    effect(() => {
      if (membershipKey()) void untracked(() => this.refreshOwnMembership(this.leagues.selectedLeague()?.id ?? ''));
    });
  }

  getMembershipForLeague(leagueId: string, userId: string): LeagueMember | null {
    const isWanted = (member: LeagueMember) =>
      member.leagueId === leagueId && member.userId === userId && member.status === 'active';
    return this.memberships().find(isWanted) ?? null;
  }

  /** Reads all members of a league. Never fails: after an error, the members that are already known stay. */
  refreshLeagueMemberships(leagueId: string): Promise<void> {
    return this.refresh(leagueId, 'everybody');
  }

  /** Reads only the user's own membership, which is enough for most pages. */
  refreshOwnMembership(leagueId: string): Promise<void> {
    return this.refresh(leagueId, 'user');
  }

  private async refresh(leagueId: string, whose: 'everybody' | 'user'): Promise<void> {
    const user = this.currentUser();
    const question = ++this.questions;
    try {
      const members = await this.load(leagueId, user, whose);
      if (this.currentUser()?.id !== user?.id) return;
      const isLate = (this.answered.get(leagueId) ?? 0) > question;
      if (!isLate) this.answered.set(leagueId, question);
      const isRead = (member: LeagueMember) =>
        member.leagueId === leagueId && (member.userId === user?.id ? !isLate : whose === 'everybody');
      this.loaded.update((known) => [...known.filter((member) => !isRead(member)), ...members.filter(isRead)]);
    } catch {
      // After an error, the memberships that are already known stay.
    }
  }

  private async load(leagueId: string, user: UserProfile | null, whose: 'everybody' | 'user'): Promise<LeagueMember[]> {
    let failure: unknown;
    const orElse = <T>(reading: Promise<T>, empty: T): Promise<T> =>
      reading.catch((error: unknown) => {
        failure = error;
        return empty;
      });
    const [everybody, mirrors, found] = await Promise.all([
      whose === 'everybody' ? orElse(this.read.getLeagueMembersForLeague(leagueId), []) : [],
      whose === 'everybody' ? orElse(this.read.getLeagueMemberAccessForLeague(leagueId), []) : [],
      user ? orElse(this.read.getLeagueMemberAccessForUser(leagueId, user.id), null) : null,
    ]);
    // Each read is billed, so the membership itself is read only if its copy in `leagueMemberAccess` is missing.
    const isRowWanted = whose === 'user' && !found;
    const members = isRowWanted
      ? await orElse(this.read.getLeagueMembersForUser(leagueId, user?.id ?? ''), [])
      : everybody;

    let own = found ?? undefined;
    const isAdmin = own?.role === 'league_admin' && own.status === 'active';
    if (user?.adminRole === 'league_admin' && !isAdmin && this.hasAccessToClubOf(leagueId)) {
      const base = own ?? members.find((member) => member.userId === user.id);
      own = globalLeagueAdmin(leagueId, user.id, base, nowText());
      await (await this.data()).upsertLeagueMember(own);
    }

    const merged = mergeLeagueMembers([...members, ...mirrors, ...(own ? [own] : [])]);
    if (merged.length === 0 && failure) throw failure;
    return merged;
  }

  /** The access rules allow only members of the league's club to write their league membership. */
  private hasAccessToClubOf(leagueId: string): boolean {
    const clubId = getLeagueClubId(this.leagues.getLeagueById(leagueId));
    return this.clubs.availableClubs().some((club) => club.id === clubId && club.active);
  }
}
