import { computed, Injectable, signal } from '@angular/core';

import { clock } from '../tools/clock';
import { safeSessionStorage } from '../tools/storage';

/** The access of a platform super admin to one club. The server creates it, and the tab stores a copy. */
export interface PlatformSupportSession {
  readonly id: string;
  readonly clubId: string;
  readonly clubName: string;
  readonly actorUserId: string;
  readonly reason: string;
  readonly status: string;
  readonly expiresAt: string;
}

const storageKey = 'tovalo-platform-support-session';

@Injectable({ providedIn: 'root' })
export class SupportSessionService {
  private readonly stored = signal<PlatformSupportSession | null>(readStoredSession());
  readonly session = this.stored.asReadonly();
  readonly active = computed(() => isUsable(this.stored()));

  activate(session: PlatformSupportSession): void {
    this.stored.set(session);
    safeSessionStorage.write(storageKey, JSON.stringify(session));
  }

  clear(): void {
    this.stored.set(null);
    safeSessionStorage.remove(storageKey);
  }

  isActiveForClub(clubId: string): boolean {
    return this.active() && this.stored()?.clubId === clubId;
  }
}

export const isUsable = (session: Partial<PlatformSupportSession> | null): session is PlatformSupportSession =>
  session?.status === 'active' && Date.parse(session.expiresAt ?? '') > clock.now().getTime();

function readStoredSession(): PlatformSupportSession | null {
  const text = safeSessionStorage.read(storageKey);
  if (text === undefined) return null;
  try {
    const session: Partial<PlatformSupportSession> | null = JSON.parse(text);
    if (session?.id && session.clubId && isUsable(session)) return session;
    safeSessionStorage.remove(storageKey);
  } catch {
    // The stored text is not valid JSON. Treat it as missing.
  }
  return null;
}
