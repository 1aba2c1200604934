import { computed, inject, linkedSignal, signal } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import { judgeFailure } from '../../../core/connection/failure.rules';
import {
  ClubJoinRequestService,
  type ClubJoinRequest,
  type ClubJoinRequestPreview,
  type ClubJoinResolution,
} from '../../../core/joining/club-join-request.service';
import { withMark } from '../../../core/names/alike-names.rules';
import { foldText } from '../../../core/names/text-keys';
import { DialogsService } from '../../../shared/dialogs.service';
import type { ClubDataTopic } from '../club/club-data.topic';
import type { DirectoryTopic } from '../people/directory.topic';
import type { PlayersHost } from '../players-host';
import { joinRequestsTexts } from './join-requests.texts';

export type JoinRequestsTopic = ReturnType<typeof joinRequestsTopic>;

type Mode = ClubJoinResolution['resolutionMode'];

/** People with an account ask to come into the club: refused, joined to a card that is there, or given a new one. */
export function joinRequestsTopic(
  { isConfigured, appLanguage }: PlayersHost,
  club: ClubDataTopic,
  directory: DirectoryTopic,
) {
  const texts = () => joinRequestsTexts[appLanguage()];
  const service = inject(ClubJoinRequestService);
  const dialogs = inject(DialogsService);

  /** Undefined until somebody has read them. The dashboard reads them anew whenever there are others. */
  const known = computed(() => service.listByClub().get(club.clubId()));
  const requests = computed(() => known()?.requests ?? []);
  const isLoading = signal(false);
  const error = signal<string | null>(null);
  const isVisible = linkedSignal(() => known()?.joinRequestsEnabled ?? true);
  const isVisibilitySaving = signal(false);
  /** The request whose decision is on its way. */
  const resolvingId = signal('');

  const resolved = signal<ClubJoinRequest | undefined>(undefined);
  const found = signal<ClubJoinRequestPreview | undefined>(undefined);
  /** Not before it is known who plays where: without it, two of one name look the same. */
  const preview = computed(() => {
    const answer = club.hasPlaces() || club.status() === 'failed' ? found() : undefined;
    const called = ({ id, displayName }: { id: string; displayName: string }) => directory.calledOf(id) ?? displayName;
    return answer && { ...answer, candidates: answer.candidates.map((card) => ({ ...card, called: called(card) })) };
  });
  const dialogError = signal<string | null>(null);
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
    isVisibilitySaving.set(true);
    error.set(null);
    try {
      await service.setJoinRequestsEnabled(clubId, wanted);
      if (club.clubId() === clubId) isVisible.set(wanted);
    } catch (failure) {
      error.set(failureText(failure, texts().visibilityError));
    } finally {
      isVisibilitySaving.set(false);
    }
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
    // The dialog may show somebody else by the time that the answer comes.
    const isWanted = () => resolved() === request;
    try {
      const answer = await service.previewRequest(request.id);
      if (!isWanted()) return;
      found.set(answer);
      // Another admin was quicker.
      if (answer.blockedReason) void loadClubJoinRequests();
      if (answer.requiredPlayerId) playerId.set(answer.requiredPlayerId);
      else if (answer.candidates.length === 0 && answer.canCreate) mode.set('create');
    } catch (failure) {
      if (!isWanted()) return;
      dialogError.set(failureText(failure, texts().previewError));
    }
  }

  /** Answers whether the decision was taken. */
  async function resolveClubJoinRequest(
    { id }: ClubJoinRequest,
    decision: 'accepted' | 'rejected',
    resolution?: ClubJoinResolution,
  ): Promise<boolean> {
    resolvingId.set(id);
    error.set(null);
    dialogError.set(null);
    try {
      await service.resolveRequest(id, decision, resolution);
      await loadClubJoinRequests();
      return true;
    } catch (failure) {
      const told = failureText(failure, texts().answerError);
      // Others may have answered it: then it waits no longer.
      if (judgeFailure(failure).sentence) await loadClubJoinRequests();
      (resolved() ? dialogError : error).set(told);
      return false;
    } finally {
      resolvingId.set('');
    }
  }

  const canConfirm = computed((): boolean => {
    const answer = preview();
    if (!answer || resolvingId() || answer.blockedReason) return false;
    return mode() === 'create' ? answer.canCreate && !answer.requiredPlayerId : playerId() !== '';
  });

  /** As whom the person comes in: what one tap too many would get wrong. */
  const chosen = computed(() => {
    const [request, card] = [resolved(), preview()?.candidates.find(({ id }) => id === playerId())];
    if (!request || !card || mode() === 'create') return undefined;
    const isNamesake = foldText(card.displayName) === foldText(request.displayName);
    return {
      person: withMark(request.displayName, request.email),
      card: card.called === card.displayName ? withMark(card.called, card.email) : card.called,
      isNamesake,
    };
  });

  return {
    chosen,
    answeredRequest: (id: string | undefined) => requests().find((one) => one.id === id && one.status !== 'pending'),
    pendingClubJoinRequests: computed(() => requests().filter(({ status }) => status === 'pending')),
    isLoading: isLoading.asReadonly(),
    error: error.asReadonly(),
    /** Nothing has been read, which looks as if nobody had asked. */
    whyUnread: computed(() => (known() ? null : error())),
    isVisible: isVisible.asReadonly(),
    isVisibilitySaving: isVisibilitySaving.asReadonly(),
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

    /** The request that the dialog is about. */
    resolved: resolved.asReadonly(),
    preview,
    dialogError: dialogError.asReadonly(),
    mode: mode.asReadonly(),
    playerId: playerId.asReadonly(),
    query,
    requiredPlayer: computed(() => preview()?.candidates.find(({ id }) => id === preview()?.requiredPlayerId)),
    filteredClubJoinCandidates: computed(() => {
      const wanted = foldText(query());
      return (preview()?.candidates ?? []).filter(({ called, nickname, email, matchLabel }) =>
        foldText([called, nickname, email, matchLabel].join(' ')).includes(wanted),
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
