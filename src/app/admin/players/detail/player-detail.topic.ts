import { computed, signal } from '@angular/core';

import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import { emailKey } from '../../../core/names/text-keys';
import { isPlayerEmailInvalid } from '../people/person.rules';
import type { UserGender } from '../../../core/data/people/user-profile.record';
import { liveForm } from '../../../shared/live-form';
import type { ClubDataTopic } from '../club/club-data.topic';
import { createFailureMessage } from '../creation/create-failure.rules';
import { creationTexts } from '../creation/creation.texts';
import { disabledOwner, isPlayerGloballyDisabled, type PlayerDirectoryItem } from '../people/directory.rules';
import type { DirectoryTopic } from '../people/directory.topic';
import type { PlayersHost } from '../players-host';
import type { RosterMovesTopic } from '../roster/roster-moves.topic';
import type { RosterLockTopic } from '../roster/roster-lock.topic';
import {
  buildPlayerLeagueDrafts,
  isChanged,
  placesInSeason,
  withParticipation,
  type LeagueParticipation,
  type LeaguePlacement,
  type PlayerLeagueDraft,
} from './league-drafts.rules';
import { rosterTexts } from '../roster/roster.texts';
import { playerDetailTexts } from './player-detail.texts';
import { formOf, playerSaveTopic, type PlayerIdentityForm } from './player-save.topic';

export type PlayerDetailTopic = ReturnType<typeof playerDetailTopic>;

interface Around {
  readonly host: PlayersHost;
  readonly club: ClubDataTopic;
  readonly directory: DirectoryTopic;
  readonly lock: RosterLockTopic;
  readonly moves: RosterMovesTopic;
}

export function playerDetailTopic({ host, club, directory, lock, moves }: Around) {
  const { rights, selectedLeague, language, isSaving, setError, clearMessages, allows, save } = host;
  const saving = playerSaveTopic(club, { locked: lock.getRosterLockedPlayerPlacementErrorMessage });

  const opened = signal<PlayerDirectoryItem | undefined>(undefined);
  const isEditing = signal(false);
  /** The edited placements, by league. */
  const chosen = signal<ReadonlyMap<string, LeaguePlacement & Pick<PlayerLeagueDraft, 'seen'>>>(new Map());

  /** The current data of the player, also after a change of name or address. */
  const item = computed((): PlayerDirectoryItem | undefined => {
    const chosen = opened();
    if (!chosen || chosen.seasonPlaceholder) return chosen;
    const { clubPlayerId, identityKey } = chosen;
    const isChosen = (one: PlayerDirectoryItem) =>
      clubPlayerId ? one.clubPlayerId === clubPlayerId : one.identityKey === identityKey;
    const found = directory.items().find(isChosen) ?? chosen;
    return { ...directory.detailOf(found), isGloballyDisabled: isPlayerGloballyDisabled(found) };
  });
  const fields = liveForm(() => formOf(item()));
  const form = fields.value;
  const identity = computed(() => item()?.identityKey);
  const ownPlaces = computed(() => {
    const shown = item();
    return shown && !shown.seasonPlaceholder ? directory.placesOf(shown) : [];
  });

  /** The stored placements. Changes by other admins also appear while the form is open. */
  const known = computed(() => {
    const shown = item();
    if (!shown) return [];
    const stored = club.leagueMemberships().filter(({ clubPlayerId }) => clubPlayerId === shown.clubPlayerId);
    const selectedLeagueId = selectedLeague()?.id;
    const options = club.leagueOptions().map((option) => ({
      ...option,
      // The first match also locks a season, but this is only known for the selected league.
      rosterLocked: option.rosterLocked || (option.leagueId === selectedLeagueId && lock.isSeasonRosterLocked()),
    }));
    return buildPlayerLeagueDrafts(options, ownPlaces(), stored, directory.competition());
  });
  const drafts = computed(() => known().map((draft) => ({ ...draft, ...chosen().get(draft.leagueId) })));

  const isEmailInvalid = computed(() => isPlayerEmailInvalid(form().email));
  const emailConflict = computed(() => directory.conflicts().findPlayerEmailConflict(form().email, identity()));
  const identityConflict = computed(() =>
    directory.conflicts().findPlayerIdentityConflict(form().name, form().nickname, identity()),
  );
  /** Whether the new address belongs to a disabled player, who must not return with another card. */
  const isEmailOfDisabled = computed(() => {
    const { name: displayName, nickname, email } = form();
    const meant = directory.findPersonMeant({ displayName, nickname, email }, identity());
    return emailKey(email) !== emailKey(item()?.email) && !!disabledOwner(email, emailConflict(), meant);
  });
  const identityWarning = computed(() =>
    identityConflict()
      ? undefined
      : directory.conflicts().findPlayerIdentityWarning(form().name, form().nickname, identity()),
  );
  const canSavePlayerDetails = computed(
    () =>
      !isSaving() &&
      rights.canEditPlayers() &&
      // Until the club's data is loaded, saving could overwrite it.
      club.status() === 'ready' &&
      item() !== undefined &&
      form().name.trim() !== '' &&
      drafts().every(({ status, divisionId }) => status !== 'division' || divisionId !== '') &&
      !isEmailInvalid() &&
      !isEmailOfDisabled(),
  );

  function syncPlayerDetailForm(): void {
    fields.discard();
    chosen.set(new Map());
  }

  function openPlayerDetails(player: PlayerDirectoryItem): void {
    opened.set(player);
    isEditing.set(false);
    syncPlayerDetailForm();
  }

  function changeDraft(leagueId: string, change: (draft: PlayerLeagueDraft) => LeaguePlacement): void {
    const draft = drafts().find((one) => one.leagueId === leagueId);
    if (!draft) return;
    if (draft.rosterLocked || !draft.isKnown) {
      // Set a copy, so that the select in the form is rendered again with the current value.
      chosen.update((choices) => new Map(choices));
      if (draft.rosterLocked) setError(lock.getRosterLockedPlayerPlacementErrorMessage());
      return;
    }
    clearMessages();
    const { status, divisionId } = change(draft);
    const [seen] = placesInSeason(ownPlaces(), draft.seasonId);
    chosen.update((choices) => new Map(choices).set(leagueId, { status, divisionId, seen }));
  }

  return {
    item,
    isEditing: isEditing.asReadonly(),
    form,
    visibleDrafts: computed(() => (isEditing() ? drafts() : drafts().filter(({ status }) => status !== 'removed'))),
    isEmailInvalid,
    emailConflict,
    isEmailOfDisabled,
    identityConflict,
    identityWarning,
    canSavePlayerDetails,
    accountState: computed(() => {
      const shown = item();
      if (!shown) return undefined;
      const email = isEditing() ? form().email : shown.email;
      const leagueStatus = shown.isGloballyDisabled ? 'disabled' : shown.leagueStatus;
      return directory.accounts().resolvePlayerAccountState({ ...shown, email, leagueStatus });
    }),

    /** The place that the player has left in the league, if they can return to it. */
    leftPlaceIn: ({ seasonId }: PlayerLeagueDraft): DivisionMember | undefined =>
      placesInSeason(ownPlaces(), seasonId).find(moves.canReturn),
    returnPlayer: moves.returnPlayer,
    returnLabel: (name: string): string => rosterTexts[language()].takesPlaceAgain(name),

    openPlayerDetails,
    /** Opens the details of the player at a place. Also works for a "Sub" (a placeholder) outside the directory. */
    openDivisionPlayerDetails(member: DivisionMember): void {
      const found = directory.itemOfPlace(member);
      if (found) openPlayerDetails(found);
    },
    closePlayerDetails(): void {
      opened.set(undefined);
      isEditing.set(false);
    },
    editPlayerFromDetails(): void {
      if (!allows(rights.canEditPlayers())) return;
      syncPlayerDetailForm();
      isEditing.set(true);
    },
    cancelPlayerDetailsEdit(): void {
      syncPlayerDetailForm();
      isEditing.set(false);
      clearMessages();
    },
    changeForm(changes: Partial<PlayerIdentityForm>): void {
      fields.edit(changes);
      clearMessages();
    },
    changeGender(gender: UserGender): void {
      fields.edit({ gender });
      clearMessages();
    },
    changeLeagueParticipation: (leagueId: string, status: LeagueParticipation): void =>
      changeDraft(leagueId, (draft) => withParticipation(draft, status)),
    changeLeagueDivision: (leagueId: string, divisionId: string): void =>
      changeDraft(leagueId, (draft) => ({ ...draft, divisionId })),

    async savePlayerDetailsFromModal(): Promise<void> {
      const shown = item();
      if (!allows(rights.canEditPlayers()) || !shown || !canSavePlayerDetails()) return;
      await save(
        async () => {
          const { card, hasEndedInvite } = await saving.storePlayer(
            shown,
            ownPlaces(),
            form(),
            formOf(shown),
            drafts().filter(isChanged),
          );
          openPlayerDetails({ ...shown, clubPlayerId: card.id });
          const { inviteEnded, saved } = playerDetailTexts[language()];
          return hasEndedInvite ? inviteEnded(card.displayName) : saved;
        },
        createFailureMessage(() => creationTexts[language()]),
      );
    },
  };
}
