import { computed, inject, Injectable, untracked } from '@angular/core';

import { answerField, callServerFunction, wordsOfRefusal } from '../connection/server-functions';
import { cellOfUser } from '../session/cell-of-user';
import { CurrentUserService } from '../session/current-user.service';
import { uniqueId } from '../tools/unique-id';

export interface JoinableClub {
  readonly id: string;
  readonly name: string;
  readonly logoUrl?: string;
  readonly action: 'accept_invite' | 'request_pending' | 'request_join';
  readonly invitation: { readonly id: string } | null;
  /** The user's last request. */
  readonly request?: { readonly status: 'pending' | 'accepted' | 'rejected' };
  readonly canRequest: boolean;
}

export interface ClubJoinRequest {
  readonly id: string;
  readonly userId?: string;
  readonly displayName: string;
  readonly email?: string;
  readonly status: string;
  readonly lastRequestedAt: string;
  readonly requestCount: number;
}

interface ClubJoinRequestList {
  readonly requests: readonly ClubJoinRequest[];
  readonly joinRequestsEnabled: boolean;
}

/** A card that may belong to the requester. */
interface ClubJoinCandidate {
  readonly id: string;
  readonly displayName: string;
  readonly nickname?: string;
  readonly email?: string;
  /** Why the card matches. */
  readonly matchLabel: 'Mesmo email' | 'Mesmo nome' | 'Ficha sem conta associada';
}

export interface ClubJoinRequestPreview {
  /** If present, the request can only be linked to this card. */
  readonly requiredPlayerId?: string;
  readonly blockedReason?: string;
  readonly blockedBy?: string;
  readonly candidates: readonly ClubJoinCandidate[];
  readonly canCreate: boolean;
}

interface ClubProfileClaimResult {
  /** Cards that an admin has to check by hand. */
  readonly conflicts: readonly unknown[];
}

export type ClubJoinResolution =
  { readonly resolutionMode: 'associate'; readonly playerId: string } | { readonly resolutionMode: 'create' };

const isOpen = ({ status }: ClubJoinRequest): boolean => status === 'pending';

type AnsweredClub = Omit<JoinableClub, 'action' | 'invitation'> & Partial<Pick<JoinableClub, 'action' | 'invitation'>>;

export function normalizeJoinableClub(club: AnsweredClub): JoinableClub {
  const invitation = club.invitation ?? null;
  return { ...club, invitation, action: club.action ?? possibleAction(invitation, club.request) };
}

function possibleAction(
  invitation: JoinableClub['invitation'],
  request: JoinableClub['request'],
): JoinableClub['action'] {
  if (invitation) return 'accept_invite';
  return request?.status === 'pending' ? 'request_pending' : 'request_join';
}

/** Join requests and invitations, which only the server may process. */
@Injectable({ providedIn: 'root' })
export class ClubJoinRequestService {
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly lists = cellOfUser<ReadonlyMap<string, ClubJoinRequestList>>(() => new Map());
  /** The last list that was read for each club. */
  readonly listByClub = this.lists.asReadonly();
  readonly waitingByClub = computed(
    (): ReadonlyMap<string, number> =>
      new Map([...this.lists()].map(([id, { requests }]) => [id, requests.filter(isOpen).length])),
  );
  private turn = 0;
  private readonly answered = new Map<string, number>();

  async listJoinableClubs(): Promise<JoinableClub[]> {
    const clubs = answerField(await callServerFunction('listJoinableClubs'), 'clubs');
    return (clubs ?? []).map(normalizeJoinableClub);
  }

  /** Links the cards that match the user to their account. */
  async claimExistingClubProfiles(): Promise<ClubProfileClaimResult> {
    return callServerFunction('claimExistingClubProfiles');
  }

  /** Rebuilds the index of clubs that the user may open. */
  async refreshMyClubAccess(): Promise<unknown> {
    return callServerFunction('refreshMyClubAccess');
  }

  /**
   * After a sign-in or at the start: updates the clubs that the user may open, and links their cards. Never fails,
   * because the next start tries again.
   */
  async bringClubsUpToDate(): Promise<void> {
    try {
      await this.refreshMyClubAccess();
    } catch (error) {
      console.error('Failed to refresh club access after login:', error);
    }
    try {
      const { conflicts } = await this.claimExistingClubProfiles();
      // Logs only the number, because the cards contain personal data.
      if (conflicts?.length) console.warn('Existing club profiles require manual duplicate review:', conflicts.length);
    } catch (error) {
      console.error('Failed to claim existing club profiles after login:', error);
    }
  }

  async requestClubJoin(clubId: string): Promise<void> {
    await callServerFunction('requestClubJoin', { clubId, requestId: uniqueId() });
  }

  async acceptDirectInvite(inviteId: string): Promise<void> {
    await callServerFunction('acceptDirectClubInvite', { inviteId });
  }

  async listClubJoinRequests(clubId: string): Promise<ClubJoinRequestList> {
    const [turn, askedBy] = [++this.turn, untracked(this.currentUser)?.id];
    const list = await callServerFunction('listClubJoinRequests', { clubId });
    // Ignores an answer that arrives after a newer one, or after the user has changed.
    if (turn < (this.answered.get(clubId) ?? 0) || untracked(this.currentUser)?.id !== askedBy) return list;
    this.answered.set(clubId, turn);
    this.lists.update((lists) => new Map(lists).set(clubId, list));
    return list;
  }

  async setJoinRequestsEnabled(clubId: string, enabled: boolean): Promise<void> {
    await callServerFunction('updateClubJoinSettings', { clubId, enabled });
  }

  async resolveRequest(
    requestId: string,
    decision: 'accepted' | 'rejected',
    resolution?: ClubJoinResolution,
  ): Promise<void> {
    await callServerFunction('resolveClubJoinRequest', { requestId, decision, ...resolution });
  }

  /** Unlinks a card from its account. */
  async separateAccount(playerId: string, userId: string): Promise<void> {
    await callServerFunction('separateClubPlayerAccount', { playerId, userId });
  }

  async previewRequest(requestId: string): Promise<ClubJoinRequestPreview> {
    const preview = await callServerFunction('previewClubJoinRequest', { requestId });
    const { blockedBy } = preview;
    const blockedReason = (blockedBy && (await wordsOfRefusal(blockedBy))) || preview.blockedReason;
    return { ...preview, blockedReason };
  }
}
