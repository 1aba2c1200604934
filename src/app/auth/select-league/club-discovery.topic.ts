import { computed, effect, inject, signal, untracked, type Signal } from '@angular/core';
import { Router } from '@angular/router';

import { failureText } from '../../core/connection/failure-text';
import { oneAtATime } from '../../core/connection/one-at-a-time';
import { reasonOf } from '../../core/connection/refusal';
import { ClubJoinRequestService, type JoinableClub } from '../../core/joining/club-join-request.service';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { ClubContextService } from '../../core/selection/club-context.service';
import { isSelectableClub } from '../../core/selection/league-club.rules';
import { CurrentUserService } from '../../core/session/current-user.service';
import { storeNextAddress } from '../../core/start/asked-address';
import { DialogsService } from '../../shared/dialogs.service';
import type { SelectLeagueTexts } from './select-league.texts';

const longName = 30;

const isInvitation = (club: JoinableClub): boolean => club.action === 'accept_invite' && club.invitation !== null;

/** Clubs that the user can join by an invitation or a request. Sends one request at a time. */
export function clubDiscoveryTopic(texts: Signal<SelectLeagueTexts>) {
  const joinRequests = inject(ClubJoinRequestService);
  const dialogs = inject(DialogsService);
  const clubs = inject(ClubContextService);
  const reader = inject(FirebaseReadService);
  const router = inject(Router);
  const { currentUser } = inject(CurrentUserService);

  const joinableClubs = signal<readonly JoinableClub[]>([]);
  const hasSearched = signal(false);
  const joinableClubsLoading = signal(false);
  const joinableClubsError = signal<string | null>(null);
  const request = oneAtATime(joinableClubsError);
  const requestMessage = signal<string | null>(null);
  const asked = signal<ReadonlySet<string>>(new Set());

  const openClubs = computed(() => clubs.availableClubs().filter(isSelectableClub));
  const before = new Set(untracked(openClubs).map(({ id }) => id));
  /** The club that has admitted the user since this page was opened. */
  const joinedClub = computed(() => {
    const club = openClubs().find(({ id }) => !before.has(id));
    return club && { ...club, hasAsked: asked().has(club.id) };
  });
  const joinedId = computed(() => joinedClub()?.id);
  effect(() => {
    joinedId();
    if (untracked(hasSearched)) void untracked(loadJoinableClubs);
  });

  const userId = computed(() => currentUser()?.id);
  // An admin answers a request, or separates the account from a wrong card. Then the request is pending again.
  effect((onCleanup) => {
    const id = userId();
    if (!id || !hasSearched()) return;
    let isFirst = true;
    const changed = () => {
      // This page's own request ends with a new search.
      const isNews = !isFirst && !untracked(request.busy);
      isFirst = false;
      if (!isNews) return;
      requestMessage.set(null);
      void loadJoinableClubs();
    };
    onCleanup(untracked(() => reader.followClubJoinRequests({ userId: id }, changed)));
  });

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
    label: request.busyWith() === club.id ? busy : getClubRequestLabel(club),
    disabled: request.busy() || (club.action !== 'accept_invite' && !club.canRequest),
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

  async function loadJoinableClubs(): Promise<void> {
    joinableClubsLoading.set(true);
    joinableClubsError.set(null);
    try {
      const found = await joinRequests.listJoinableClubs();
      joinableClubs.set(found);
      const pending = found.filter(({ action }) => action === 'request_pending').map(({ id }) => id);
      asked.update((known) => new Set([...known, ...pending]));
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
    if (request.busy() || (!invited && !club.canRequest)) return;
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
      await loadJoinableClubs();
    });
  }

  async function run(club: JoinableClub, whatFailed: string, action: () => Promise<void>): Promise<void> {
    await request.run(
      async () => {
        requestMessage.set(null);
        await action();
      },
      async (failure) => {
        if (reasonOf(failure) !== 'emailNotConfirmed') return failureText(failure, whatFailed);
        storeNextAddress(router.url);
        await router.navigate(['/auth/verify-email'], { queryParams: { initialSend: 'needed' } });
        return null;
      },
      club.id,
    );
  }

  return {
    groups,
    /** Before the first search has ended, an empty list doesn't mean that there are no clubs. */
    hasSearched: hasSearched.asReadonly(),
    joinableClubsLoading: joinableClubsLoading.asReadonly(),
    joinableClubsError,
    requestMessage: requestMessage.asReadonly(),
    joinedClub,
    loadJoinableClubs,
    confirmJoinRequest,
  };
}
