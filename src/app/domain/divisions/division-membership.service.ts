import { computed, effect, inject, Injectable, untracked } from '@angular/core';

import {
  buildDivisionId,
  buildPlayerPoolId,
  extractLeagueIdFromDivisionId,
  extractSeasonIdFromDivisionId,
  getLeagueIdFromDivisionId,
  isPlayerPoolDivisionId,
} from '../../core/names/competition-id.rules';
import { holderAmong } from '../../core/names/one-person.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import { CurrentUserService } from '../../core/session/current-user.service';
import type { DivisionMember, MemberProfile } from '../../core/data/competition/division-member.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { Answer } from '../../core/data/live-records';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { byField } from '../../core/language/text-order';
import { nowText } from '../../core/tools/time';
import { buildMockMembersForDivision, demoDivisionOfUser } from './demo-members.rules';
import { demoRosterKey, keepDemoRoster, readDemoRoster } from './demo-roster';
import { derivedByKey } from '../../core/data/kept/derived-by-key';
import {
  buildLocalMember,
  isAlreadyAmong,
  memberMatchesUserIdentity,
  pickMembership,
  withProfile,
  withSettings,
  type AccountSettings,
} from './division-member.rules';
import { RecordsByKey } from '../../core/data/kept/records-by-key';
import { SeasonContextService } from '../seasons/season-context.service';

/**
 * Who plays in which division. The demo mode edits its roster here. With a backend people are added, moved and changed
 * where they are stored (`FirebaseDataService.changeRecords`), and this list is told afterwards.
 */
@Injectable({ providedIn: 'root' })
export class DivisionMembershipService {
  private readonly backend = inject(FirebaseReadService);
  private readonly leagues = inject(LeagueContextService);
  private readonly seasons = inject(SeasonContextService);
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly kept = new RecordsByKey<DivisionMember>(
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
  private loadedRosterKey: string | undefined;

  /** All that have been read. Without a backend, everybody in the selected league's season. */
  readonly members = computed((): readonly DivisionMember[] =>
    this.backend.isConfigured()
      ? [...this.kept.all(), ...this.ownPlaces.all().filter(({ divisionId }) => !this.kept.has(divisionId))]
      : this.membersOfCurrentSeason(),
  );
  readonly getSourceForDivision = this.kept.sourceOf;
  readonly getErrorForDivision = this.kept.errorOf;
  /** Without it, a division without players may have some. */
  readonly isDivisionRead = this.kept.isRead;
  /** Undefined while it is not known who plays there. */
  readonly answerForDivision = (divisionId: string): Answer<readonly DivisionMember[]> =>
    this.backend.isConfigured() ? this.kept.answerOf(divisionId) : this.getMembersForDivision(divisionId);

  readonly getMembersForDivision = derivedByKey((divisionId): readonly DivisionMember[] => {
    const members = this.kept.of(divisionId);
    const asKept = members.length > 0 || this.backend.isConfigured() || this.kept.has(divisionId);
    return asKept || isPlayerPoolDivisionId(divisionId) ? members : this.demoMembersOf(divisionId);
  });

  constructor() {
    if (this.backend.isConfigured()) return;
    effect(() => {
      this.currentSeason();
      untracked(() => this.initializeLocalMembersForCurrentSeason());
    });
  }

  getMembershipForUserInLeague(userId: string, leagueId: string): DivisionMember | undefined {
    const configured = this.backend.isConfigured();
    const user = this.currentUser();
    const season = this.seasons.getActiveSeasonForLeague(leagueId);
    if (configured && !season) return undefined;
    const membership = pickMembership(
      this.members().filter(
        (member) =>
          extractLeagueIdFromDivisionId(member.divisionId) === leagueId &&
          (!season || extractSeasonIdFromDivisionId(member.divisionId) === season.id) &&
          memberMatchesUserIdentity(member, userId, user, !configured),
      ),
    );
    if (membership || configured || user?.id !== userId) return membership;
    const demoDivisionId = this.demoDivisionOfUser(leagueId);
    return demoDivisionId === undefined
      ? undefined
      : this.getMembersForDivision(demoDivisionId).find((member) => member.userId === userId);
  }

  isGeneralSubstitute(userId: string, seasonId: string): boolean {
    return this.ownPlaces
      .of(userId)
      .some((place) => place.divisionId === buildPlayerPoolId(seasonId) && place.leagueStatus === 'substitute');
  }

  /** By which the user can stand in matches of the league. */
  getPersonIdsOfUser(userId: string, leagueId: string): string[] {
    const places = this.members().filter(
      (member) => member.userId === userId && getLeagueIdFromDivisionId(member.divisionId) === leagueId,
    );
    const own = this.getMembershipForUserInLeague(userId, leagueId);
    return [...new Set([userId, ...[...places, ...(own ? [own] : [])].map(personIdOf)])];
  }

  async refreshDivisionMembers(divisionId: string): Promise<void> {
    if (this.backend.isConfigured()) {
      await this.kept.load(divisionId);
    } else {
      this.kept.forget(divisionId);
    }
  }

  /** The places of a user in all leagues come with one query. */
  async refreshMembershipForUserInLeague(userId: string, _leagueId: string): Promise<void> {
    if (this.backend.isConfigured()) await this.ownPlaces.load(userId);
  }

  /** Shows here at once what the server makes of a changed profile. */
  async syncCurrentUserProfile(profile: MemberProfile): Promise<void> {
    const userId = profile.userId.trim();
    if (!userId) return;
    const known = untracked(this.currentUser);
    const own = { name: profile.displayName ?? known?.name ?? '', nickname: profile.nickname ?? known?.nickname };
    const updatedAt = nowText();
    const places = untracked(this.kept.all).filter((member) => member.userId === userId);
    // Others may play with the same account.
    const holder = holderAmong(places, ({ displayName }) => displayName, own);
    if (!holder) return;
    this.kept.changeEach((member) =>
      personIdOf(member) === personIdOf(holder) ? withProfile(member, { ...profile, userId }, updatedAt) : member,
    );
  }

  /** The player pool stays as it is. */
  setSeasonMembers(seasonId: string, members: readonly DivisionMember[]): void {
    this.kept.replace(({ divisionId }) => divisionId.startsWith(`${seasonId}-division-`), members);
  }

  getPlayerPoolDivisionIdForCurrentSeason(): string | undefined {
    const season = this.currentSeason();
    return season && buildPlayerPoolId(season.id);
  }

  /** Only the demo mode keeps a roster on the device. */
  initializeLocalMembersForCurrentSeason(): void {
    const key = this.rosterKey();
    if (key === this.loadedRosterKey) return;
    this.loadedRosterKey = key;
    this.kept.clear();
    if (key === undefined) return;
    const { members, managedDivisionIds } = readDemoRoster(key);
    for (const divisionId of managedDivisionIds) this.kept.put(divisionId, [], 'mock');
    this.kept.replace(() => false, members);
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
    if (this.backend.isConfigured() || !newcomer.displayName || !divisionId) return undefined;
    const division = untracked(() => this.getMembersForDivision(divisionId));
    const others = untracked(() => this.currentSeason()) ? this.snapshot() : division;
    if (isAlreadyAmong(others, newcomer)) return undefined;
    const member = buildLocalMember(divisionId, newcomer, new Date());
    this.kept.put(divisionId, [...division, member]);
    this.persistCurrentSeasonMembers();
    return member;
  }

  removeLocalMember(memberId: string): DivisionMember | undefined {
    const snapshot = this.snapshot();
    const removed = snapshot.find(({ id }) => id === memberId);
    if (removed) this.replaceCurrentSeasonSnapshotMembers(snapshot.filter((member) => member !== removed));
    return removed;
  }

  /** No page calls this. */
  updateLocalMemberAccountSettings(memberId: string, patch: Partial<AccountSettings>): DivisionMember | undefined {
    if (this.backend.isConfigured()) return undefined;
    const snapshot = this.snapshot().map((member) => (member.id === memberId ? withSettings(member, patch) : member));
    const updated = snapshot.find(({ id }) => id === memberId);
    if (updated) this.replaceCurrentSeasonSnapshotMembers(snapshot);
    return updated;
  }

  updateLoadedMembersAccountSettings(memberIds: readonly string[], patch: Partial<AccountSettings>): DivisionMember[] {
    const wanted = new Set(memberIds.map((id) => id.trim()));
    const updatedAt = nowText();
    const updated: DivisionMember[] = [];
    this.kept.changeEach((member) => {
      if (!wanted.has(member.id)) return member;
      const changed = { ...withSettings(member, patch), updatedAt };
      updated.push(changed);
      return changed;
    });
    if (updated.length > 0) this.persistCurrentSeasonMembers();
    return updated;
  }

  /** No page calls this. */
  moveMemberToDivision(memberId: string, divisionId: string): void {
    const snapshot = this.snapshot();
    const member = snapshot.find(({ id }) => id === memberId);
    if (this.backend.isConfigured() || !member || member.divisionId === divisionId) return;
    const isSamePerson = (other: DivisionMember) =>
      other === member || (other.divisionId === divisionId && other.userId === member.userId);
    this.replaceCurrentSeasonSnapshotMembers([
      ...snapshot.filter((other) => !isSamePerson(other)),
      { ...member, divisionId },
    ]);
  }

  upsertLocalMember(member: DivisionMember): DivisionMember | undefined {
    return this.upsertLocalMembers([member])[0];
  }

  /** Keeps those of the selected league's active season, and answers them as they are kept. */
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
    // As the backend answers them: the next answer would move them under the thumb.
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
    const isKnown = (id: string) => !this.backend.isConfigured() || untracked(() => this.isDivisionRead(id));
    // The players of a division that is still on its way would seem to be these alone.
    for (const id of untracked(() => this.getCurrentSeasonManagedDivisionIds()).filter(isKnown)) {
      const ofDivision = members.filter(({ divisionId }) => divisionId === id);
      this.kept.put(id, ofDivision);
    }
    this.persistCurrentSeasonMembers();
  }

  private rosterKey(): string | undefined {
    const season = this.backend.isConfigured() ? undefined : untracked(() => this.currentSeason());
    return season && demoRosterKey(season.leagueId, season.id);
  }

  private persistCurrentSeasonMembers(): void {
    const key = this.rosterKey();
    if (key === undefined) return;
    keepDemoRoster(key, { members: untracked(this.kept.all), managedDivisionIds: untracked(this.kept.keys) });
  }

  private demoDivisionOfUser(leagueId: string): string | undefined {
    const league = this.leagues.getLeagueById(leagueId);
    const season = this.seasons.getActiveSeasonForLeague(leagueId);
    return league && season ? demoDivisionOfUser(league, season.id) : undefined;
  }

  private demoMembersOf(id: string): DivisionMember[] {
    const leagueId = extractLeagueIdFromDivisionId(id) ?? '';
    const playerCount = this.leagues.getLeagueById(leagueId)?.structureSettings.playersPerDivision ?? 8;
    const user = (this.demoDivisionOfUser(leagueId) === id && this.currentUser()) || undefined;
    return buildMockMembersForDivision({ id, leagueId, playerCount, user });
  }
}

/** Nobody stands twice in one division. */
const placeKey = (place: DivisionMember): string => `${place.divisionId} ${personIdOf(place)}`;
