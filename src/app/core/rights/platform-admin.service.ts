import { Injectable } from '@angular/core';

import { answerField, callServerFunction } from '../connection/server-functions';
import type { PlatformSupportSession } from '../session/support-session.service';

export interface PlatformClubSummary {
  readonly id: string;
  readonly name: string;
  readonly slug: string;
  readonly logoUrl?: string;
  readonly status: 'provisioning' | 'active' | 'suspended' | 'pending_deletion';
  readonly ownerDisplayName: string;
  readonly ownerEmail: string;
  readonly ownerHasSignedIn: boolean;
  readonly leagueCount: number;
  readonly playerCount: number;
  readonly createdAt: string;
}

interface CreatePlatformClubInput {
  /** An idempotency key: a retry uses the same one, and finds the club of the first attempt. */
  readonly requestId: string;
  readonly name: string;
  readonly slug: string;
  readonly ownerDisplayName: string;
  readonly ownerEmail: string;
}

export interface CreatePlatformClubResult {
  /** The account of the owner is new and has no password yet. */
  readonly ownerNeedsPasswordSetup: boolean;
  readonly ownerEmail: string;
}

interface SupportSessionHandoff {
  readonly session: PlatformSupportSession;
  /** A code that can be used only once. */
  readonly handoffCode: string;
}

export interface SupportSessionRedemption {
  readonly customToken: string;
  readonly session: PlatformSupportSession;
}

/** The actions of platform super admins. The server checks the role at each call. */
@Injectable({ providedIn: 'root' })
export class PlatformAdminService {
  async listClubs(): Promise<PlatformClubSummary[]> {
    const clubs = answerField(await callServerFunction('platformListClubs'), 'clubs');
    return Array.isArray(clubs) ? clubs : [];
  }

  async createClub(input: CreatePlatformClubInput): Promise<CreatePlatformClubResult> {
    return callServerFunction('platformCreateClub', input);
  }

  async setClubStatus(clubId: string, status: 'active' | 'suspended'): Promise<void> {
    await callServerFunction('platformSetClubStatus', { clubId, status });
  }

  /** `confirmation` is the club's slug as the admin typed it. */
  async deleteEmptyClub(request: { clubId: string; confirmation: string }): Promise<unknown> {
    return callServerFunction('platformDeleteEmptyClub', request);
  }

  async startSupportSession(request: {
    clubId: string;
    reason: string;
    requestId: string;
  }): Promise<SupportSessionHandoff> {
    return callServerFunction('platformStartSupportSession', request);
  }

  async redeemSupportSession(request: {
    sessionId: string;
    handoffCode: string;
    requestId: string;
  }): Promise<SupportSessionRedemption> {
    return callServerFunction('platformRedeemSupportSession', request);
  }

  async getSupportSession(sessionId: string): Promise<PlatformSupportSession> {
    const { session } = await callServerFunction('platformGetSupportSession', { sessionId });
    return session;
  }

  async endSupportSession(sessionId: string): Promise<void> {
    await callServerFunction('platformEndSupportSession', { sessionId });
  }
}
