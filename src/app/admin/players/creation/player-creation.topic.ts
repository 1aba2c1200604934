import { computed, inject, linkedSignal, signal, untracked } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import { beforeWrite } from '../../../core/connection/patience';
import type { DivisionMemberLeagueStatus } from '../../../core/data/competition/division-member.record';
import { injectDataService } from '../../../core/data/lazy-data-service';
import { newClubPlayer, type ClubPlayer } from '../../../core/data/people/club-player.record';
import { translateDivisionLabel } from '../../../core/language/competition-label.rules';
import { emailKey, nameTyped } from '../../../core/names/text-keys';
import { ClubContextService } from '../../../core/selection/club-context.service';
import { clock } from '../../../core/tools/clock';
import { DivisionMembershipService } from '../../../domain/divisions/division-membership.service';
import { placeNewPlayer } from '../../../domain/season-changes/new-player.rules';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import { DialogsService } from '../../../shared/dialogs.service';
import { keptForm } from '../../../shared/kept-form';
import type { ClubDataTopic } from '../club/club-data.topic';
import { slugifyClubIdentifier } from '../club/club-leagues.rules';
import { disabledOwner } from '../people/directory.rules';
import type { DirectoryTopic } from '../people/directory.topic';
import { isPlayerEmailInvalid } from '../people/person.rules';
import type { PlayersHost } from '../players-host';
import type { RosterListsTopic } from '../roster/roster-lists.topic';
import type { RosterLockTopic } from '../roster/roster-lock.topic';
import { rosterTexts } from '../roster/roster.texts';
import { createFailureMessage } from './create-failure.rules';
import { creationTexts } from './creation.texts';
import { createClubInviteEmailHash } from './new-players.rules';

export type NewPlayerAccountMode = 'local' | 'invite';
export type NewPlayerLeagueStatus = Exclude<DivisionMemberLeagueStatus, 'disabled'>;

export interface NewPlayerForm {
  readonly name: string;
  readonly nickname: string;
  readonly email: string;
  readonly divisionId: string;
  readonly accountMode: NewPlayerAccountMode;
  readonly leagueStatus: NewPlayerLeagueStatus;
}

const emptyForm: NewPlayerForm = {
  name: '',
  nickname: '',
  email: '',
  divisionId: '',
  accountMode: 'local',
  leagueStatus: 'active',
};

export type PlayerCreationTopic = ReturnType<typeof playerCreationTopic>;

export interface CreationSurroundings {
  readonly host: PlayersHost;
  readonly club: ClubDataTopic;
  readonly directory: DirectoryTopic;
  readonly lists: RosterListsTopic;
  readonly lock: RosterLockTopic;
}

/** Adds a player to a division, to the player pool of the season, or only to the club. */
export function playerCreationTopic({ host, club, directory, lists, lock }: CreationSurroundings) {
  const { selectedLeague, activeSeason, seasonDivisions, rights, labels, language } = host;
  const { isSaving, setError, clearMessages, allows, save } = host;
  const memberships = inject(DivisionMembershipService);
  const { selectedClub } = inject(ClubContextService);
  const rosters = inject(SeasonRosterService);
  const dialogs = inject(DialogsService);
  const dataService = injectDataService();
  const texts = computed(() => creationTexts[language()]);

  const isOpen = signal(false);
  const entered = keptForm(
    (): NewPlayerForm => ({ ...emptyForm, leagueStatus: lock.isSeasonRosterLocked() ? 'inactive' : 'active' }),
    () => `new-player ${club.clubId()}`,
  );
  const typed = entered.value;
  /** The entered data. If another league was selected since, the division is removed. */
  const form = computed((): NewPlayerForm => {
    const isThere = seasonDivisions().some(({ id }) => id === typed().divisionId);
    return isThere ? typed() : { ...typed(), divisionId: '' };
  });
  /** The id of the new player contains this time, so that a retry after a lost response doesn't store them twice. */
  const startedAt = linkedSignal({ source: typed, computation: () => untracked(clock.now) });
  /** The id of the card from an earlier attempt. The card may be stored although the response got lost. */
  const attemptedId = linkedSignal<NewPlayerForm, string | undefined>({ source: typed, computation: () => undefined });
  const creating = oneAtATime((error) => (error ? setError(error) : clearMessages()));
  const isInvite = computed(() => form().accountMode === 'invite');

  const isEmailInvalid = computed(() => isInvite() && isPlayerEmailInvalid(form().email));
  // While saving, the directory may already contain the new player, who must not conflict with themselves.
  const emailConflict = computed(() =>
    isSaving() || !isInvite() ? undefined : directory.conflicts().findPlayerEmailConflict(form().email),
  );
  /** The existing person whom the form seems to describe, by the same rules as in a pasted list. */
  const personMeant = computed(() => {
    const { name: displayName, nickname, email } = form();
    return isSaving() ? undefined : directory.findPersonMeant({ displayName, nickname, email }, attemptedId());
  });
  const identityConflict = computed(() =>
    isSaving()
      ? undefined
      : directory.conflicts().findPlayerIdentityConflict(form().name, form().nickname, attemptedId()),
  );
  const identityWarning = computed(() =>
    isSaving() || identityConflict()
      ? undefined
      : directory.conflicts().findPlayerIdentityWarning(form().name, form().nickname, attemptedId()),
  );
  const isPlacedInLockedRoster = computed(
    () => lock.isSeasonRosterLocked() && (form().leagueStatus !== 'inactive' || form().divisionId !== ''),
  );

  const isSeasonMissing = computed(() => form().leagueStatus !== 'inactive' && !activeSeason());

  /** The first reason why the player can't be created. */
  const problem = computed((): string | undefined => {
    const { email, leagueStatus, divisionId } = form();
    const disabled = disabledOwner(email, emailConflict(), personMeant());
    if (isPlacedInLockedRoster()) return lock.getRosterLockedPlayerPlacementErrorMessage();
    if (isInvite() && !email.trim()) return texts().missingEmail;
    if (isEmailInvalid()) return labels().getPlayerEmailFormatInvalidMessage;
    // A disabled player must not return with a second card.
    if (disabled) return labels().getPlayerEmailConflictMessage(disabled);
    if (isSeasonMissing()) return texts().missingSeason;
    if (leagueStatus === 'active' && !divisionId) return labels().getNewPlayerDivisionRequiredErrorMessage;
    return undefined;
  });

  async function confirmPlayerPlacementIntoCapacityIssue(divisionId: string): Promise<boolean> {
    const card = await lists.loadedCard(divisionId);
    if (!card || card.freeSlots > 0) return true;
    const { overCapacityTitle, fullTitle } = rosterTexts[language()];
    const { addToOverCapacity, addToFull, addAnyway } = texts();
    return dialogs.confirm({
      heading: card.isOverCapacity ? overCapacityTitle : fullTitle,
      message: (card.isOverCapacity ? addToOverCapacity : addToFull)(translateDivisionLabel(card.name, language())),
      confirm: addAnyway,
      cancel: labels().getPlayerDirectoryCancelLabel,
      destructive: true,
      cssClass: 'player-remove-alert',
    });
  }

  /** If the person may already be in the club, asks the admin whether to continue. Returns the answer. */
  async function confirmAnotherPerson(): Promise<boolean> {
    const player = personMeant();
    if (!player) return true;
    const { isThere, anotherPersonQuestion, anotherPerson } = texts();
    return dialogs.confirm({
      heading: isThere(player.displayName),
      message: [player.nickname, player.email, anotherPersonQuestion].filter(Boolean).join('\n'),
      confirm: anotherPerson,
      cancel: labels().getPlayerDirectoryCancelLabel,
    });
  }

  const clubName = () => selectedClub()?.name || selectedLeague()?.clubName;

  async function createClubDirectoryPlayer(email: string): Promise<ClubPlayer> {
    const clubId = club.clubId();
    if (!clubId) throw new Error(texts().missingClub);
    const displayName = nameTyped(form().name);
    const nickname = form().nickname.trim() || undefined;
    const card = newClubPlayer({
      id: slugifyClubIdentifier(`${clubId}__player__${displayName}__${nickname ?? ''}__${startedAt().getTime()}`),
      clubId,
      clubName: clubName(),
      displayName,
      nickname,
      email,
      emailHash: email ? createClubInviteEmailHash(email) : undefined,
      source: 'admin_player_create',
      createdAt: startedAt().toISOString(),
    });
    attemptedId.set(card.id);
    await (await dataService()).changeRecords(async (people) => people.addCard(card));
    return card;
  }

  async function createPlaced(
    email: string,
    divisionId: string,
    mayOverflow: boolean,
    seenCardIds: readonly string[],
  ): Promise<string> {
    const { name: displayName, nickname, leagueStatus } = form();
    const newPlayer = placeNewPlayer(
      { displayName, nickname, email, leagueStatus, divisionId },
      { id: club.clubId(), name: clubName(), leagueId: selectedLeague()?.id ?? '' },
      'admin_player_create',
      startedAt(),
    );
    attemptedId.set(newPlayer.card.id);
    await rosters.admitPlayer(newPlayer, mayOverflow, new Set([...seenCardIds, newPlayer.card.id]));
    return newPlayer.card.displayName;
  }

  async function createPlayerInDivision(): Promise<void> {
    if (isSaving() || !allows(rights.canCreatePlayers())) return;
    await creating.run(createPlayerInDivisionOnce, createFailureMessage(texts));
  }

  async function createPlayerInDivisionOnce(): Promise<void> {
    // Another admin may have added or disabled the person meanwhile.
    if (!problem()) await club.readCards();
    const refusal = problem();
    if (refusal) return setError(refusal);
    const seenCardIds = club.storedCards().map(({ id }) => id);
    if (!(await confirmAnotherPerson())) return;
    const { divisionId, leagueStatus } = form();
    const email = isInvite() ? emailKey(form().email) : '';
    const division = seasonDivisions().find(({ id }) => id === divisionId);
    const isFull = leagueStatus === 'active' && (await beforeWrite(lists.loadedCard(divisionId)))?.freeSlots === 0;
    if (isFull && !(await confirmPlayerPlacementIntoCapacityIssue(divisionId))) return;

    const create = async (): Promise<string> => {
      const target = division?.id ?? memberships.getPlayerPoolDivisionIdForCurrentSeason();
      if (!target) return texts().addedToClub((await createClubDirectoryPlayer(email)).displayName);
      const name = await createPlaced(email, target, isFull, seenCardIds);
      const where = division?.name ?? labels().getPlayerNoDivisionLabel;
      return texts().added(name, translateDivisionLabel(where, language()));
    };
    if (await save(() => entered.save(create), createFailureMessage(texts))) isOpen.set(false);
  }

  /** Closes the form but keeps its content. */
  function leaveForm(): void {
    isOpen.set(false);
    clearMessages();
  }

  return {
    isOpen: isOpen.asReadonly(),
    isCreating: creating.busy,
    hasInput: entered.hasEdits,
    discard: entered.discard,
    form,
    isEmailInvalid,
    emailConflict,
    identityConflict,
    identityWarning,
    isSeasonMissing,
    canCreatePlayer: computed(() => !isSaving() && form().name.trim() !== '' && problem() === undefined),
    isRosterLocked: lock.isSeasonRosterLocked,

    openPlayerCreateModal(): void {
      if (!allows(rights.canCreatePlayers())) return;
      if (lock.isSeasonRosterLocked()) entered.edit({ leagueStatus: 'inactive', divisionId: '' });
      isOpen.set(true);
      clearMessages();
    },
    leaveForm,
    closePlayerCreateModal(): void {
      entered.discard();
      leaveForm();
    },
    changeForm(changes: Partial<NewPlayerForm>): void {
      const next = { ...form(), ...changes };
      entered.edit({
        ...next,
        email: next.accountMode === 'local' ? '' : next.email,
        divisionId: next.leagueStatus === 'active' ? next.divisionId : '',
      });
      clearMessages();
    },
    createPlayerInDivision,
  };
}
