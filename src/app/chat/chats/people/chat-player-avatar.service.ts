import { computed, inject, Injectable, untracked } from '@angular/core';

import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import type { UserProfile } from '../../../core/data/people/user-profile.record';
import { foldName } from '../../../core/names/text-keys';
import { cellOfUser } from '../../../core/session/cell-of-user';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';

export interface ChatAvatarRequest {
  readonly userId?: string;
  readonly displayName?: string;
  /** An address that the caller knows already. */
  readonly explicitAvatarUrl?: string;
}

interface Person {
  readonly userId: string;
  readonly names: readonly (string | undefined)[];
  readonly avatarUrl?: string;
}

const profileBatch = 12;

/** The pictures and names of those who talk: from what is loaded, and from profiles read a dozen at a time. */
@Injectable({ providedIn: 'root' })
export class ChatPlayerAvatarService {
  private readonly read = inject(FirebaseReadService);
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly members = inject(DivisionMembershipService).members;

  private readonly fetched = cellOfUser<ReadonlyMap<string, UserProfile>>(() => new Map());
  private readonly failedUrls = cellOfUser<ReadonlySet<string>>(() => new Set());
  /** Read already, or on the way. */
  private readonly known = cellOfUser(() => new Set<string>());
  private pending = new Set<string>();

  private readonly localAvatarIndex = computed(() => {
    const user = this.currentUser();
    const people: Person[] = this.members().map((member) => ({
      userId: member.userId || member.id,
      names: [member.displayName, member.nickname, member.email],
      avatarUrl: member.avatarUrl,
    }));
    if (user)
      people.push({ userId: user.id, names: [user.name, user.nickname, user.email], avatarUrl: user.avatarUrl });

    const byUserId = new Map(
      [...this.fetched().values()]
        .map(({ id, avatarUrl = '' }) => [id, avatarUrl.trim()] as const)
        .filter(([, url]) => url),
    );
    const ownersByName = new Map<string, Set<string>>();
    for (const { userId, names, avatarUrl } of people) {
      const url = avatarUrl?.trim();
      if (url) byUserId.set(userId, url);
      for (const key of names.map((name) => foldName(name ?? '')).filter(Boolean)) {
        ownersByName.set(key, (ownersByName.get(key) ?? new Set()).add(userId));
      }
    }
    // A name that two people share says nothing about who is meant.
    const ownerOf = (name: string): string => {
      const [owner = '', ...others] = ownersByName.get(foldName(name)) ?? [];
      return others.length === 0 ? owner : '';
    };
    return { byUserId, ownerOf };
  });

  /** "" where there is none that can be shown. */
  getAvatarUrl({ userId = '', displayName = '', explicitAvatarUrl = '' }: ChatAvatarRequest): string {
    const { byUserId, ownerOf } = this.localAvatarIndex();
    // Only who is known by name alone, as in early messages, is looked for by it: namesakes would wear one face.
    const named = userId.trim() ? '' : ownerOf(displayName);
    const candidates = [byUserId.get(userId.trim()), explicitAvatarUrl.trim(), byUserId.get(named)];
    return candidates.find((url) => url && !this.failedUrls().has(url)) ?? '';
  }

  /** The account behind a name, "" where it isn't known or several bear the name. */
  getUserId(displayName: string): string {
    return this.localAvatarIndex().ownerOf(displayName);
  }

  /** The name of an account, "" until it is known. */
  getName(userId: string): string {
    const user = this.currentUser();
    if (user?.id === userId) return user.name;
    const place = this.members().find((member) => member.userId === userId);
    return this.fetched().get(userId)?.name ?? place?.displayName ?? '';
  }

  preloadUserAvatars(userIds: readonly string[]): void {
    const own = untracked(this.currentUser)?.id;
    const known = untracked(this.known);
    const { byUserId } = untracked(this.localAvatarIndex);
    const missing = userIds
      .map((id) => id.trim())
      .filter((id) => id && id !== own && !known.has(id) && !byUserId.has(id));
    if (missing.length === 0 || !this.read.isConfigured()) return;
    // Everybody who is asked for in one turn is read together.
    if (this.pending.size === 0) queueMicrotask(() => void this.loadPending());
    for (const id of missing) {
      known.add(id);
      this.pending.add(id);
    }
  }

  markAvatarLoadFailed(url: string): void {
    const failed = url.trim();
    if (failed) this.failedUrls.update((urls) => new Set(urls).add(failed));
  }

  private async loadPending(): Promise<void> {
    const userIds = [...this.pending];
    this.pending = new Set();
    const known = untracked(this.known);
    for (let start = 0; start < userIds.length; start += profileBatch) {
      const batch = userIds.slice(start, start + profileBatch);
      try {
        const profiles = await this.read.getUserProfilesByIds(batch);
        if (untracked(this.known) !== known) return;
        this.fetched.update((held) => new Map([...held, ...profiles.map((profile) => [profile.id, profile] as const)]));
      } catch (error) {
        console.error('Failed to preload chat player avatars:', error);
        for (const id of userIds.slice(start)) known.delete(id);
        return;
      }
    }
  }
}
