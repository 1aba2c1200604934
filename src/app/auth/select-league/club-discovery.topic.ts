import { computed, inject, signal, untracked, type Signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import { mapUserClubAccess } from '../../core/data/clubs/club-account.record';
import { collectionNames } from '../../core/data/collections';
import { followDocument } from '../../core/data/follow-document';
import { ClubJoinRequestService, type JoinableClub } from '../../core/joining/club-join-request.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { DialogsService } from '../../shared/dialogs.service';
import type { SelectLeagueTexts } from './select-league.texts';

const longName = 30;

const isInvitation = (club: JoinableClub): boolean => club.action === 'accept_invite' && club.invitation !== null;

/** Clubs that the user can join by an invitation or a request. Sends one request at a time. */
export function clubDiscoveryTopic(texts: Signal<SelectLeagueTexts>, loadLeagues: () => Promise<void>) {
  const joinRequests = inject(ClubJoinRequestService);
  const dialogs = inject(DialogsService);
  const clubs = inject(ClubContextService);

  const joinableClubs = signal<readonly JoinableClub[]>([]);
  const hasSearched = signal(false);
  const joinableClubsLoading = signal(false);
  const joinableClubsError = signal<string | null>(null);
  const requestingClubId = signal<string | null>(null);
  const requestMessage = signal<string | null>(null);
  /** The club that has just admitted the user. */
  const joinedClub = signal<{ readonly id: string; readonly name: string; readonly hasAsked?: boolean } | undefined>(
    undefined,
  );
  const user = inject(CurrentUserService).currentUser;
  const userId = computed(() => user()?.id ?? '');

  const groups = computed(() => {
    const words = texts();
    const of = (action: JoinableClub['action']) => joinableClubs().filter((club) => club.action === action);
    return [
      { caption: words.invitations, clubs: of('accept_invite'), eyebrow: words.directInvite, busy: words.accepting },
      { caption: words.requestsSent, clubs: of('request_pending'), eyebrow: '', busy: words.sending },
      { caption: words.availableClubs, clubs: of('request_join'), eyebrow: '', busy: words.sending },
    ]
      .filter(({ clubs }) => clubs.length > 0)
      .map((group) => ({ ...group, clubs: group.clubs.map((club) => rowOf(club, group.busy)) }));
  });

  const rowOf = (club: JoinableClub, busy: string) => ({
    club,
    isLong: club.name.length > longName,
    label: requestingClubId() === club.id ? busy : getClubRequestLabel(club),
    disabled: requestingClubId() !== null || (club.action !== 'accept_invite' && !club.canRequest),
  });

  function getClubRequestLabel({ action, request, canRequest }: JoinableClub): string {
    const words = texts();
    if (action === 'accept_invite') return words.acceptInvite;
    switch (request?.status) {
      case 'pending':
        return canRequest ? words.resendRequest : words.requestSent;
      case 'accepted':
        return words.requestAccepted;
      case 'rejected':
        return canRequest ? words.requestAgain : words.requestReviewed;
      default:
        return words.requestAccess;
    }
  }

  const followAccess = (clubId: () => string | undefined, changed: (isIn: boolean) => void) =>
    followDocument(
      () => (clubId() ? `${collectionNames.userClubAccess}/${userId()}/clubs/${clubId()}` : ''),
      (stored) => changed(!!stored && mapUserClubAccess(untracked(clubId) ?? '', '', stored).status === 'active'),
      'Failed to follow a request to join:',
    );

  // Notice when a club accepts the user's request. This follows up to four pending requests.
  for (const place of [0, 1, 2, 3]) {
    const asked = computed(() => joinableClubs().filter(({ action }) => action === 'request_pending')[place]);
    followAccess(
      () => asked()?.id,
      (isIn) => {
        const club = untracked(asked);
        if (!club || !isIn) return;
        requestMessage.set(null);
        joinedClub.set({ ...club, hasAsked: true });
        joinableClubs.update((clubs) => clubs.filter(({ id }) => id !== club.id));
      },
    );
  }

  // If an admin separates the account from a wrong card, the request is pending again: reload the list of clubs.
  let enterable: string | undefined;
  followAccess(
    () => joinedClub()?.id,
    (isIn) => {
      const id = untracked(joinedClub)?.id;
      if (isIn) enterable = id;
      else if (id && enterable === id) {
        enterable = undefined;
        joinedClub.set(undefined);
        void loadJoinableClubs();
      }
    },
  );

  /** A club that has disabled the user's account, followed until it enables the account again. */
  const disabled = computed(() => clubs.availableClubs().find(({ disabledAccount }) => disabledAccount));
  followAccess(
    () => disabled()?.id,
    (isIn) => {
      const club = untracked(disabled);
      if (!club || !isIn) return;
      joinedClub.set(club);
      clubs.setAvailableClubs(
        untracked(clubs.availableClubs).map((one) =>
          one.id === club.id ? { ...one, disabledAccount: undefined } : one,
        ),
      );
    },
  );

  async function loadJoinableClubs(): Promise<void> {
    joinableClubsLoading.set(true);
    joinableClubsError.set(null);
    try {
      joinableClubs.set(await joinRequests.listJoinableClubs());
      hasSearched.set(true);
    } catch (failure) {
      joinableClubs.set([]);
      hasSearched.set(false);
      joinableClubsError.set(failureText(failure, texts().searchError));
    } finally {
      joinableClubsLoading.set(false);
    }
  }

  async function confirmJoinRequest(club: JoinableClub): Promise<void> {
    const invited = isInvitation(club);
    if (requestingClubId() !== null || (!invited && !club.canRequest)) return;
    const words = texts();
    const agreed = await dialogs.confirm({
      heading: invited ? words.acceptInviteTitle(club.name) : words.requestAccessTitle(club.name),
      message: invited ? words.inviteExplanation : words.requestExplanation,
      confirm: invited ? words.acceptInvite : words.sendRequest,
      cancel: words.cancel,
      cssClass: 'club-join-request-alert',
    });
    if (agreed) await (invited ? acceptDirectInvite(club) : sendJoinRequest(club));
  }

  const sendJoinRequest = (club: JoinableClub): Promise<void> =>
    run(club, texts().requestError, async () => {
      await joinRequests.requestClubJoin(club.id);
      requestMessage.set(texts().requestSentMessage(club.name));
      await loadJoinableClubs();
    });

  async function acceptDirectInvite(club: JoinableClub): Promise<void> {
    const inviteId = club.invitation?.id;
    if (!inviteId) {
      joinableClubsError.set(texts().unavailableInvite);
      return;
    }
    await run(club, texts().acceptInviteError, async () => {
      await joinRequests.acceptDirectInvite(inviteId);
      requestMessage.set(texts().inviteAcceptedMessage(club.name));
      joinedClub.set(club);
      await Promise.all([loadLeagues(), loadJoinableClubs()]);
    });
  }

  async function run(club: JoinableClub, whatFailed: string, action: () => Promise<void>): Promise<void> {
    if (requestingClubId() !== null) return;
    requestingClubId.set(club.id);
    joinableClubsError.set(null);
    requestMessage.set(null);
    try {
      await action();
    } catch (failure) {
      joinableClubsError.set(failureText(failure, whatFailed));
    } finally {
      requestingClubId.set(null);
    }
  }

  return {
    groups,
    /** Before the first search has ended, an empty list doesn't mean that there are no clubs. */
    hasSearched: hasSearched.asReadonly(),
    joinableClubsLoading: joinableClubsLoading.asReadonly(),
    joinableClubsError,
    requestMessage: requestMessage.asReadonly(),
    joinedClub: joinedClub.asReadonly(),
    loadJoinableClubs,
    confirmJoinRequest,
  };
}
