import { computed, inject, linkedSignal, signal } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import { oneAtATime } from '../../../core/connection/one-at-a-time';
import { judgeFailure } from '../../../core/connection/failure.rules';
import {
  ClubJoinRequestService,
  type ClubJoinRequest,
  type ClubJoinRequestPreview,
  type ClubJoinResolution,
} from '../../../core/joining/club-join-request.service';
import { withMark } from '../../../core/names/alike-names.rules';
import { isFoundIn, searchKey, withoutSpaces } from '../../../core/names/text-keys';
import { DialogsService } from '../../../shared/dialogs.service';
import type { ClubDataTopic } from '../club/club-data.topic';
import type { DirectoryTopic } from '../people/directory.topic';
import type { PlayersHost } from '../players-host';
import { joinRequestsTexts } from './join-requests.texts';

export type JoinRequestsTopic = ReturnType<typeof joinRequestsTopic>;

type Mode = ClubJoinResolution['resolutionMode'];

/** Requests to join the club. The admin declines them, links the account to a card, or creates a new card. */
export function joinRequestsTopic(
  { isConfigured, language }: PlayersHost,
  club: ClubDataTopic,
  directory: DirectoryTopic,
) {
  const texts = () => joinRequestsTexts[language()];
  const service = inject(ClubJoinRequestService);
  const dialogs = inject(DialogsService);

  /** The join requests of the club. Undefined until loaded. The dashboard reloads them when they change. */
  const known = computed(() => service.listByClub().get(club.clubId()));
  const requests = computed(() => known()?.requests ?? []);
  const isLoading = signal(false);
  const error = signal<string | null>(null);
  /** Whether players can find the club. Undefined until loaded. */
  const isVisible = linkedSignal(() => known()?.joinRequestsEnabled);
  const savingVisibility = oneAtATime(error);
  /** The request whose decision is being stored. */
  const resolvingId = signal('');

  const resolved = signal<ClubJoinRequest | undefined>(undefined);
  const found = signal<ClubJoinRequestPreview | undefined>(undefined);
  /** What the admin can decide about the request. Waits for the places, which distinguish cards with the same name. */
  const preview = computed(() => {
    const answer = club.status() === 'loading' ? undefined : found();
    const called = ({ id, displayName }: { id: string; displayName: string }) => directory.calledOf(id) ?? displayName;
    return answer && { ...answer, candidates: answer.candidates.map((card) => ({ ...card, called: called(card) })) };
  });
  const dialogError = signal<string | null>(null);
  function showError(reason: string | null): void {
    error.set(resolved() ? null : reason);
    dialogError.set(resolved() ? reason : null);
  }
  const mode = signal<Mode>('associate');
  const playerId = signal('');
  const query = signal('');

  async function loadClubJoinRequests(): Promise<void> {
    const clubId = club.clubId();
    if (!clubId || !isConfigured) return;
    const isWanted = () => club.clubId() === clubId;
    isLoading.set(true);
    error.set(null);
    try {
      await service.listClubJoinRequests(clubId);
    } catch (failure) {
      if (isWanted()) error.set(failureText(failure, texts().loadError));
    } finally {
      if (isWanted()) isLoading.set(false);
    }
  }

  async function toggleClubJoinRequestsEnabled(wanted: boolean): Promise<void> {
    const clubId = club.clubId();
    if (!clubId) return;
    await savingVisibility.run(async () => {
      await service.setJoinRequestsEnabled(clubId, wanted);
      if (club.clubId() === clubId) isVisible.set(wanted);
    }, texts().visibilityError);
  }

  function show(request: ClubJoinRequest | undefined): void {
    resolved.set(request);
    found.set(undefined);
    dialogError.set(null);
    mode.set('associate');
    playerId.set('');
    query.set('');
  }

  async function openClubJoinResolutionModal(request: ClubJoinRequest): Promise<void> {
    show(request);
    // The dialog may show another request when the response arrives.
    const isWanted = () => resolved() === request;
    try {
      const answer = await service.previewRequest(request.id);
      if (!isWanted()) return;
      found.set(answer);
      // Another admin may have answered the request.
      if (answer.blockedReason) void loadClubJoinRequests();
      if (answer.requiredPlayerId) playerId.set(answer.requiredPlayerId);
      else if (answer.candidates.length === 0 && answer.canCreate) mode.set('create');
    } catch (failure) {
      if (!isWanted()) return;
      dialogError.set(failureText(failure, texts().previewError));
    }
  }

  /** Stores the admin's decision about a request. Returns whether it was stored. */
  async function resolveClubJoinRequest(
    { id }: ClubJoinRequest,
    decision: 'accepted' | 'rejected',
    resolution?: ClubJoinResolution,
  ): Promise<boolean> {
    resolvingId.set(id);
    // An admin may decide about the next request before this decision is stored.
    const isStored = await oneAtATime(showError).run(async () => {
      await service.resolveRequest(id, decision, resolution);
      await loadClubJoinRequests();
    }, explained);
    resolvingId.set('');
    return isStored;
  }

  async function explained(failure: unknown): Promise<string> {
    // Another admin may have answered the request: reload to remove it from the list.
    if (judgeFailure(failure).sentence) await loadClubJoinRequests();
    return failureText(failure, texts().answerError);
  }

  /**
   * Players who match the search, or else the name in the request, but can't get the account yet: they have another
   * account, or are disabled.
   */
  const unavailable = computed(() => {
    const [request, answer] = [resolved(), preview()];
    if (!request || !answer || answer.requiredPlayerId || answer.blockedReason) return [];
    const [wanted, own] = [searchKey(query()), searchKey(request.displayName)];
    const offered = new Set(answer.candidates.map(({ id }) => id));
    const cards = new Map(club.cards().map((card) => [card.id, card]));
    return directory.items().filter(({ clubPlayerId, called, displayName, nickname, email }) => {
      const card = cards.get(clubPlayerId ?? '');
      if (!card || offered.has(card.id) || (!card.userId && card.accountStatus !== 'disabled')) return false;
      // The request may have been accepted already, if the answer was lost.
      if (card.userId && card.userId === request.userId) return false;
      return wanted
        ? isFoundIn(searchKey([called, nickname, email].join(' ')), wanted)
        : withoutSpaces(searchKey(displayName)) === withoutSpaces(own);
    });
  });

  const canConfirm = computed((): boolean => {
    const answer = preview();
    if (!answer || resolvingId() || answer.blockedReason) return false;
    return mode() === 'create' ? answer.canCreate && !answer.requiredPlayerId : playerId() !== '';
  });

  /** The account and the chosen card. The dialog shows both, because a mistaken tap would link the wrong player. */
  const chosen = computed(() => {
    const [request, card] = [resolved(), preview()?.candidates.find(({ id }) => id === playerId())];
    if (!request || !card || mode() === 'create') return undefined;
    const isNamesake = searchKey(card.displayName) === searchKey(request.displayName);
    return {
      person: withMark(request.displayName, request.email),
      card: card.called === card.displayName ? withMark(card.called, card.email) : card.called,
      isNamesake,
    };
  });

  return {
    chosen,
    unavailable,
    answeredRequest: (id: string | undefined) => requests().find((one) => one.id === id && one.status !== 'pending'),
    pendingClubJoinRequests: computed(() => requests().filter(({ status }) => status === 'pending')),
    isLoading: computed(() => isLoading() && !known()),
    error: error.asReadonly(),
    /** The error if the requests were never loaded. An empty list would be wrong then. */
    whyNotLoaded: computed(() => (known() ? null : error())),
    isVisible: isVisible.asReadonly(),
    isVisibilitySaving: savingVisibility.busy,
    resolvingId: resolvingId.asReadonly(),
    loadClubJoinRequests,
    toggleClubJoinRequestsEnabled,
    openClubJoinResolutionModal,

    async refuseClubJoinRequest(request: ClubJoinRequest): Promise<void> {
      const isSure = await dialogs.confirm({
        heading: texts().refusalTitle,
        message: texts().refusalBody(request.displayName),
        confirm: texts().refuse,
        cancel: texts().cancel,
        destructive: true,
      });
      if (isSure) await resolveClubJoinRequest(request, 'rejected');
    },

    /** The request in the dialog. */
    resolved: resolved.asReadonly(),
    preview,
    dialogError: dialogError.asReadonly(),
    mode: mode.asReadonly(),
    playerId: playerId.asReadonly(),
    query,
    requiredPlayer: computed(() => preview()?.candidates.find(({ id }) => id === preview()?.requiredPlayerId)),
    filteredClubJoinCandidates: computed(() => {
      const wanted = searchKey(query());
      return (preview()?.candidates ?? []).filter(({ called, nickname, email, matchLabel }) =>
        isFoundIn(searchKey([called, nickname, email, matchLabel].join(' ')), wanted),
      );
    }),
    canConfirm,
    selectClubJoinResolutionMode(wanted: Mode): void {
      const answer = preview();
      if (!answer || answer.requiredPlayerId || (wanted === 'create' && !answer.canCreate)) return;
      mode.set(wanted);
      if (wanted === 'create') playerId.set('');
    },
    selectClubJoinCandidate(id: string): void {
      if (preview()?.requiredPlayerId) return;
      mode.set('associate');
      playerId.set(id);
    },
    closeClubJoinResolutionModal(): void {
      if (!resolvingId()) show(undefined);
    },
    async confirmClubJoinResolution(): Promise<void> {
      const request = resolved();
      if (!request || !canConfirm()) return;
      const resolution: ClubJoinResolution =
        mode() === 'create' ? { resolutionMode: 'create' } : { resolutionMode: 'associate', playerId: playerId() };
      if (await resolveClubJoinRequest(request, 'accepted', resolution)) show(undefined);
    },
  };
}
