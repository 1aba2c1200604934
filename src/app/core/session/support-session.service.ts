import { computed, Injectable, signal } from '@angular/core';

import { sessionKeep } from '../tools/storage';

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
  private readonly kept = signal<PlatformSupportSession | null>(readKeptSession());
  readonly session = this.kept.asReadonly();
  readonly active = computed(() => isUsable(this.kept()));

  activate(session: PlatformSupportSession): void {
    this.kept.set(session);
    sessionKeep.keep(storageKey, JSON.stringify(session));
  }

  clear(): void {
    this.kept.set(null);
    sessionKeep.keep(storageKey, undefined);
  }

  isActiveForClub(clubId: string): boolean {
    return this.active() && this.kept()?.clubId === clubId;
  }
}

export const isUsable = (session: Partial<PlatformSupportSession> | null): session is PlatformSupportSession =>
  session?.status === 'active' && Date.parse(session.expiresAt ?? '') > Date.now();

function readKeptSession(): PlatformSupportSession | null {
  const text = sessionKeep.read(storageKey);
  if (text === undefined) return null;
  try {
    const session: Partial<PlatformSupportSession> | null = JSON.parse(text);
    if (session?.id && session.clubId && isUsable(session)) return session;
    sessionKeep.keep(storageKey, undefined);
  } catch {
    // The stored text is not valid JSON. Treat it as missing.
  }
  return null;
}
