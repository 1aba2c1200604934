import { computed, inject, Injectable, untracked } from '@angular/core';

import { foldName } from '../../../core/names/text-keys';
import { ClubContextService } from '../../../core/selection/club-context.service';
import { cellOfUser } from '../../../core/session/cell-of-user';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { ClubPeopleService } from './club-people.service';

export interface ChatAvatarRequest {
  readonly userId?: string;
  readonly displayName?: string;
  /** A URL that the caller already has. */
  readonly explicitAvatarUrl?: string;
}

interface Person {
  readonly userId: string;
  readonly names: readonly (string | undefined)[];
  readonly avatarUrl?: string;
}

/** The images and names of people in chats, from the loaded divisions and from the people of the club. */
@Injectable({ providedIn: 'root' })
export class ChatPlayerAvatarService {
  private readonly people = inject(ClubPeopleService);
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly members = inject(DivisionMembershipService).members;
  private readonly club = inject(ClubContextService).selectedClub;

  private readonly clubId = computed(() => this.club()?.id ?? '');
  private readonly known = computed(() => this.people.getPeople(this.clubId()));
  private readonly failedUrls = cellOfUser<ReadonlySet<string>>(() => new Set());

  private readonly localAvatarIndex = computed(() => {
    const user = this.currentUser();
    const people: Person[] = this.members().map((member) => ({
      userId: member.userId || member.id,
      names: [member.displayName, member.nickname],
      avatarUrl: member.avatarUrl,
    }));
    if (user) people.push({ userId: user.id, names: [user.name, user.nickname], avatarUrl: user.avatarUrl });

    const byUserId = new Map(
      [...this.known()].map(([id, { avatarUrl }]) => [id, avatarUrl.trim()] as const).filter(([, url]) => url),
    );
    const ownersByName = new Map<string, Set<string>>();
    for (const { userId, names, avatarUrl } of people) {
      const url = avatarUrl?.trim();
      if (url) byUserId.set(userId, url);
      for (const key of names.map((name) => foldName(name ?? '')).filter(Boolean)) {
        ownersByName.set(key, (ownersByName.get(key) ?? new Set()).add(userId));
      }
    }
    // Returns "" for a name that several people share, because it doesn't identify a person.
    const ownerOf = (name: string): string => {
      const [owner = '', ...others] = ownersByName.get(foldName(name)) ?? [];
      return others.length === 0 ? owner : '';
    };
    return { byUserId, ownerOf };
  });

  /** Returns the URL of a person's image, or "" if there is no image or it failed to load. */
  getAvatarUrl({ userId = '', displayName = '', explicitAvatarUrl = '' }: ChatAvatarRequest): string {
    const { byUserId, ownerOf } = this.localAvatarIndex();
    // Older messages have only a name. With an id, a search by name could find another person.
    const named = userId.trim() ? '' : ownerOf(displayName);
    const candidates = [byUserId.get(userId.trim()), explicitAvatarUrl.trim(), byUserId.get(named)];
    return candidates.find((url) => url && !this.failedUrls().has(url)) ?? '';
  }

  /** The account with this name, or "" if it is unknown or ambiguous. No page calls this. */
  getUserId(displayName: string): string {
    return this.localAvatarIndex().ownerOf(displayName);
  }

  /** Returns the name of an account, or "" until it is loaded. */
  getName(userId: string): string {
    const user = this.currentUser();
    if (user?.id === userId) return user.name;
    const place = this.members().find((member) => member.userId === userId);
    return this.known().get(userId)?.name ?? place?.displayName ?? '';
  }

  /** Loads all people of the club at once. */
  preloadUserAvatars(_userIds?: readonly string[]): void {
    this.people.ensurePeople(untracked(this.clubId))?.catch((error: unknown) => {
      console.error('Failed to preload chat player avatars:', error);
    });
  }

  markAvatarLoadFailed(url: string): void {
    const failed = url.trim();
    if (failed) this.failedUrls.update((urls) => new Set(urls).add(failed));
  }
}
