import { computed, inject, Injectable, linkedSignal, untracked } from '@angular/core';

import { answerField, callServerFunction, wordsOfRefusal } from '../connection/server-functions';
import { CurrentUserService } from '../session/current-user.service';
import { uniqueId } from '../tools/unique-id';

export interface JoinableClub {
  readonly id: string;
  readonly name: string;
  readonly logoUrl?: string;
  /** What the user can do with this club. */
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

/** A club player's card that may be the requester's. */
interface ClubJoinCandidate {
  readonly id: string;
  readonly displayName: string;
  readonly nickname?: string;
  readonly email?: string;
  /** Why the card matches. */
  readonly matchLabel: string;
}

export interface ClubJoinRequestPreview {
  /** The one card to which the request must be joined. */
  readonly requiredPlayerId?: string;
  readonly blockedReason?: string;
  readonly blockedBy?: string;
  readonly candidates: readonly ClubJoinCandidate[];
  readonly canCreate: boolean;
}

interface ClubProfileClaimResult {
  /** Cards that an admin must look through by hand. */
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

/** How people come into a club, as far as only the server may do it. */
@Injectable({ providedIn: 'root' })
export class ClubJoinRequestService {
  private readonly currentUser = inject(CurrentUserService).currentUser;
  /** They name people: nobody who signs in here later finds them. */
  private readonly lists = linkedSignal<string | undefined, ReadonlyMap<string, ClubJoinRequestList>>({
    source: () => this.currentUser()?.id,
    computation: () => new Map(),
  });
  /** Who asked to come into each club when its list was last read, whoever wanted to know. */
  readonly listByClub = this.lists.asReadonly();
  readonly waitingByClub = computed(
    (): ReadonlyMap<string, number> =>
      new Map([...this.lists()].map(([id, { requests }]) => [id, requests.filter(isOpen).length])),
  );
  private turn = 0;
  private readonly answered = new Map<string, number>();

  async listJoinableClubs(): Promise<JoinableClub[]> {
    const clubs = answerField(await callServerFunction('listJoinableClubs'), 'clubs');
    return ((clubs ?? []) as AnsweredClub[]).map(normalizeJoinableClub);
  }

  /** Links the club's cards that match the signed-in user to the account. */
  async claimExistingClubProfiles(): Promise<ClubProfileClaimResult> {
    return (await callServerFunction('claimExistingClubProfiles')) as ClubProfileClaimResult;
  }

  /** Has the server rebuild the list of clubs that the signed-in user may open. */
  async refreshMyClubAccess(): Promise<unknown> {
    return callServerFunction('refreshMyClubAccess');
  }

  /** Brings the person's clubs up to date. Nothing waits for it in vain: what fails is tried again at the next start. */
  async bringClubsUpToDate(): Promise<void> {
    try {
      await this.refreshMyClubAccess();
    } catch (error) {
      console.error('Failed to refresh club access after login:', error);
    }
    try {
      const { conflicts } = await this.claimExistingClubProfiles();
      // The cards hold personal data: their number is enough to know that an admin must look.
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
    const [turn, asker] = [++this.turn, untracked(this.currentUser)?.id];
    const list = (await callServerFunction('listClubJoinRequests', { clubId })) as ClubJoinRequestList;
    // Whoever asked later knows better, and may have been answered first.
    if (turn < (this.answered.get(clubId) ?? 0) || untracked(this.currentUser)?.id !== asker) return list;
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

  /** Takes a player's card back from the account that it was joined to. */
  async separateAccount(playerId: string, userId: string): Promise<void> {
    await callServerFunction('separateClubPlayerAccount', { playerId, userId });
  }

  async previewRequest(requestId: string): Promise<ClubJoinRequestPreview> {
    const preview = (await callServerFunction('previewClubJoinRequest', { requestId })) as ClubJoinRequestPreview;
    const { blockedBy } = preview;
    const blockedReason = (blockedBy && (await wordsOfRefusal(blockedBy))) || preview.blockedReason;
    return { ...preview, blockedReason };
  }
}
