import { computed, inject, Injectable, untracked } from '@angular/core';

import {
  buildDivisionId,
  buildPlayerPoolId,
  extractSeasonIdFromDivisionId,
  getLeagueIdFromDivisionId,
} from '../../core/names/competition-id.rules';
import { holderAmong } from '../../core/names/one-person.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import { CurrentUserService } from '../../core/session/current-user.service';
import type { DivisionMember, MemberProfile } from '../../core/data/competition/division-member.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { injectDataService } from '../../core/data/lazy-data-service';
import { isKnown } from '../../core/data/live-records';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { byField } from '../../core/language/text-order';
import { clock } from '../../core/tools/clock';
import { nowText } from '../../core/tools/time';
import {
  buildLocalMember,
  isAlreadyAmong,
  pickMembership,
  withProfile,
  withSettings,
  type AccountSettings,
} from './division-member.rules';
import { RecordsByKey } from '../../core/data/loaded/records-by-key';
import { SeasonContextService } from '../seasons/season-context.service';

/**
 * The players of each division. `FirebaseDataService.changeRecords` adds, moves and changes them in the database; this
 * list is updated afterwards.
 */
@Injectable({ providedIn: 'root' })
export class DivisionMembershipService {
  private readonly backend = inject(FirebaseReadService);
  private readonly dataService = injectDataService();
  private readonly leagues = inject(LeagueContextService);
  private readonly seasons = inject(SeasonContextService);
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly loaded = new RecordsByKey<DivisionMember>(
    'membros da divisão',
    ({ divisionId }) => divisionId,
    this.backend.followDivisionMembers,
  );
  /** The places of the user, in all leagues. Their divisions may not be loaded. */
  private readonly ownPlaces = new RecordsByKey<DivisionMember>(
    'membros da divisão',
    ({ userId = '' }) => userId,
    this.backend.followPlacesOfUsers,
  );

  /** All places that are loaded. */
  readonly members = computed((): readonly DivisionMember[] => [
    ...this.loaded.all(),
    ...this.ownPlaces.all().filter(({ divisionId }) => !this.loaded.has(divisionId)),
  ]);
  /** The players of a division, or the reason why they failed to load. Undefined while they load. */
  readonly answerForDivision = this.loaded.answerOf;
  readonly getSourceForDivision = this.loaded.sourceOf; // no page calls this
  readonly getErrorForDivision = this.loaded.errorOf; // no page calls this
  /** The players of a division that are loaded so far. */
  readonly getMembersForDivision = this.loaded.of;

  getMembershipForUserInLeague(userId: string, leagueId: string): DivisionMember | undefined {
    const season = this.seasons.getActiveSeasonForLeague(leagueId);
    const isWanted = (member: DivisionMember) =>
      member.userId === userId && extractSeasonIdFromDivisionId(member.divisionId) === season?.id;
    return season && pickMembership(this.members().filter(isWanted));
  }

  isGeneralSubstitute(userId: string, seasonId: string): boolean {
    return this.ownPlaces
      .of(userId)
      .some((place) => place.divisionId === buildPlayerPoolId(seasonId) && place.leagueStatus === 'substitute');
  }

  /** The ids under which the user can appear in matches of the league. */
  getPersonIdsOfUser(userId: string, leagueId: string): string[] {
    const places = this.members().filter(
      (member) => member.userId === userId && getLeagueIdFromDivisionId(member.divisionId) === leagueId,
    );
    const own = this.getMembershipForUserInLeague(userId, leagueId);
    return [...new Set([userId, ...[...places, ...(own ? [own] : [])].map(personIdOf)])];
  }

  async refreshDivisionMembers(divisionId: string): Promise<void> {
    await this.loaded.load(divisionId);
  }

  /** One query loads the user's places in all leagues. */
  async refreshMembershipForUserInLeague(userId: string, _leagueId: string): Promise<void> {
    await this.ownPlaces.load(userId);
  }

  /** Shows the user's changed profile in the loaded places at once, before the server updates them. */
  async syncCurrentUserProfile(profile: MemberProfile): Promise<void> {
    const userId = profile.userId.trim();
    if (!userId) return;
    const known = untracked(this.currentUser);
    const own = { name: profile.displayName ?? known?.name ?? '', nickname: profile.nickname ?? known?.nickname };
    const updatedAt = nowText();
    const places = untracked(this.loaded.all).filter((member) => member.userId === userId);
    // Change only the holder of the account: relatives can share it.
    const holder = holderAmong(places, ({ displayName }) => displayName, own);
    if (!holder) return;
    this.loaded.changeEach((member) =>
      personIdOf(member) === personIdOf(holder) ? withProfile(member, { ...profile, userId }, updatedAt) : member,
    );
  }

  /** Replaces all places in the divisions of the season. Places in the player pool are only added. No page calls this. */
  setSeasonMembers(seasonId: string, members: readonly DivisionMember[]): void {
    this.loaded.replace(({ divisionId }) => divisionId.startsWith(`${seasonId}-division-`), members);
  }

  getPlayerPoolDivisionIdForCurrentSeason(): string | undefined {
    const season = this.currentSeason();
    return season && buildPlayerPoolId(season.id);
  }

  /** No page calls this. */
  initializeLocalMembersForCurrentSeason(): void {
    for (const id of untracked(() => this.getCurrentSeasonManagedDivisionIds())) void this.refreshDivisionMembers(id);
  }

  /** No page calls this. */
  addLocalMemberToDivision(
    displayName: string,
    divisionId: string,
    email?: string,
    nickname?: string,
  ): DivisionMember | undefined {
    const newcomer = {
      displayName: displayName.trim(),
      email: email?.trim() || undefined,
      nickname: nickname?.trim() || undefined,
    };
    if (!newcomer.displayName || !divisionId) return undefined;
    const others = untracked(() =>
      this.currentSeason() ? this.membersOfCurrentSeason() : this.getMembersForDivision(divisionId),
    );
    if (isAlreadyAmong(others, newcomer)) return undefined;
    return this.storeInDemo(buildLocalMember(divisionId, newcomer, clock.now()));
  }

  /** No page calls this. */
  removeLocalMember(memberId: string): DivisionMember | undefined {
    const snapshot = this.snapshot();
    const removed = snapshot.find(({ id }) => id === memberId);
    if (removed) this.replaceCurrentSeasonSnapshotMembers(snapshot.filter((member) => member !== removed));
    return removed;
  }

  /** No page calls this. */
  updateLocalMemberAccountSettings(memberId: string, patch: Partial<AccountSettings>): DivisionMember | undefined {
    const member = this.snapshot().find(({ id }) => id === memberId);
    return member && this.storeInDemo(withSettings(member, patch));
  }

  /** No page calls this. */
  updateLoadedMembersAccountSettings(memberIds: readonly string[], patch: Partial<AccountSettings>): DivisionMember[] {
    const wanted = new Set(memberIds.map((id) => id.trim()));
    const updatedAt = nowText();
    const updated: DivisionMember[] = [];
    this.loaded.changeEach((member) => {
      if (!wanted.has(member.id)) return member;
      const changed = { ...withSettings(member, patch), updatedAt };
      updated.push(changed);
      return changed;
    });
    return updated;
  }

  /** No page calls this. */
  moveMemberToDivision(memberId: string, divisionId: string): void {
    const snapshot = this.snapshot();
    const member = snapshot.find(({ id }) => id === memberId);
    if (!member || member.divisionId === divisionId) return;
    const earlier = snapshot.filter((other) => other.divisionId === divisionId && other.userId === member.userId);
    this.storeInDemo({ ...member, divisionId }, earlier);
  }

  /** No page calls this. */
  upsertLocalMember(member: DivisionMember): DivisionMember | undefined {
    return this.upsertLocalMembers([member])[0];
  }

  /**
   * Adds or updates places on this device, and returns them. Ignores places outside the active season of the selected
   * league. No page calls this.
   */
  upsertLocalMembers(members: readonly DivisionMember[]): DivisionMember[] {
    const season = untracked(() => this.currentSeason());
    const now = nowText();
    const stored = members
      .filter(({ divisionId }) => season && divisionId.startsWith(`${season.id}-`))
      .map((member) => ({ ...member, createdAt: member.createdAt ?? now, updatedAt: member.updatedAt ?? now }));
    if (stored.length === 0) return stored;
    const ids = new Set(stored.map(({ id }) => id));
    const places = new Set(stored.map(placeKey));
    const others = this.snapshot().filter((other) => !ids.has(other.id) && !places.has(placeKey(other)));
    // Same order as in the backend's answers, so that the next snapshot does not move the players in the list.
    this.replaceCurrentSeasonSnapshotMembers([...others, ...stored].sort(byField('displayName')));
    return stored;
  }

  private currentSeason() {
    const league = this.leagues.selectedLeague();
    return league ? this.seasons.getActiveSeasonForLeague(league.id) : undefined;
  }

  private getCurrentSeasonManagedDivisionIds(): string[] {
    const season = this.currentSeason();
    if (!season) return [];
    const count = this.leagues.selectedLeague()?.structureSettings.divisionsCount ?? 10;
    const divisions = Array.from({ length: count }, (_, index) => buildDivisionId(season.id, index + 1));
    return [...divisions, buildPlayerPoolId(season.id)];
  }

  private membersOfCurrentSeason(): DivisionMember[] {
    return this.getCurrentSeasonManagedDivisionIds().flatMap((id) => this.getMembersForDivision(id));
  }

  private snapshot(): DivisionMember[] {
    return untracked(() => this.membersOfCurrentSeason());
  }

  private replaceCurrentSeasonSnapshotMembers(members: readonly DivisionMember[]): void {
    // Skip divisions that are not loaded: they would seem to be loaded, with only these players.
    const isLoaded = (id: string) => isKnown(this.answerForDivision(id));
    for (const id of untracked(() => this.getCurrentSeasonManagedDivisionIds().filter(isLoaded))) {
      const ofDivision = members.filter(({ divisionId }) => divisionId === id);
      this.loaded.put(id, ofDivision);
    }
  }

  /** Stores a place in demo mode. Does nothing with a backend: there, `SeasonRosterService` changes the players. */
  private storeInDemo(place: DivisionMember, earlier: readonly DivisionMember[] = []): DivisionMember | undefined {
    if (this.backend.isConfigured()) return undefined;
    void this.dataService().then((data) =>
      data.changeRecords(async (records) => {
        earlier.forEach(records.removePlace);
        records.addPlace(place);
      }),
    );
    return place;
  }
}

/** Identifies a place by its division and player, because a player has at most one place in a division. */
const placeKey = (place: DivisionMember): string => `${place.divisionId} ${personIdOf(place)}`;
