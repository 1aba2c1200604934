import { computed, inject, linkedSignal, untracked } from '@angular/core';

import { mayHaveHappened } from '../../../core/connection/failure.rules';
import { translateDivisionLabel } from '../../../core/language/competition-label.rules';
import type { SentTo } from '../../../core/connection/server-functions';
import { injectDataService } from '../../../core/data/lazy-data-service';
import { mostImportedPlayers } from '../../../core/data/leagues/league-settings';
import type { PeopleChosen } from '../../../core/names/people-meant.rules';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { clock } from '../../../core/tools/clock';
import { DialogsService } from '../../../shared/dialogs.service';
import type { MenuItem } from '../../../shared/layers/menu.component';
import { keptInput } from '../../../core/session/kept-input';
import { discardSentTexts } from '../../shared/discard-sent.texts';
import { namesOf } from '../../shared/league-size.texts';
import { listReadingTexts, importHeader, lineWith, unclearNames } from '../../pasted-list/pasted-list';
import {
  buildPlayerBulkImportPreview,
  listToSend,
  newsIn,
  type PlayerBulkImportPreviewItem,
} from './bulk-import.rules';
import { bulkImportTexts } from './bulk-import.texts';
import { createFailureMessage } from './create-failure.rules';
import { creationTexts } from './creation.texts';
import { isPlayerGloballyDisabled, type PlayerDirectoryItem } from '../people/directory.rules';
import type { CreationSurroundings } from './player-creation.topic';

interface EnteredList {
  readonly raw: string;
  readonly chosenPeople: PeopleChosen;
  /** The list as it was sent, until the server has answered. */
  readonly sent?: SentTo<'importPlayers'>;
}
const noList: EnteredList = { raw: '', chosenPeople: new Map() };

export type BulkImportTopic = ReturnType<typeof bulkImportTopic>;

/** Imports players from a pasted list. */
export function bulkImportTopic({ host, club, directory, lists, lock }: CreationSurroundings) {
  const { labels, rights, selectedLeague, activeSeason, language, isSaving, setError, clearMessages, allows, save } =
    host;
  const data = injectDataService();
  const dialogs = inject(DialogsService);
  const { currentUser } = inject(CurrentUserService);
  const texts = computed(() => bulkImportTexts[language()]);

  const nameOfList = computed(() => `player-list ${selectedLeague()?.id}`);
  const kept = keptInput<EnteredList>(nameOfList, ({ raw }) => typeof raw === 'string');
  const entered = computed(() => kept()() ?? noList);
  const raw = computed(() => entered().raw);
  const discard = (): void => kept().set(undefined);
  const isSent = computed(() => entered().sent !== undefined);
  /** Opens with the section if the phone has ended the app before the answer: the admin decides what happens now. */
  const isOpen = linkedSignal({ source: nameOfList, computation: () => untracked(isSent) });

  const preview = () =>
    buildPlayerBulkImportPreview(raw(), {
      divisions: lists.divisionRosterCards(),
      clubPeople: club.people().map((person) => ({ ...person, called: directory.calledOf(person.id) })),
      chosen: entered().chosenPeople,
      writer: currentUser(),
      isSeasonLocked: lock.isSeasonRosterLocked(),
      people: directory.conflicts(),
      words: {
        texts: texts(),
        noDivision: labels().getPlayerNoDivisionLabel,
        invalidEmail: labels().getPlayerEmailFormatInvalidMessage,
        sharedEmail: (other) => labels().getPlayerEmailConflictMessage(other),
        identityConflict: (conflict) => labels().getPlayerIdentityConflictMessage(conflict),
        identityWarning: (warning) => labels().getPlayerIdentityWarningMessage(warning),
      },
    });
  /** The players in the preview. Once sent, they stay the same, because the stored players would change them. */
  const items = linkedSignal<PlayerBulkImportPreviewItem[] | undefined, PlayerBulkImportPreviewItem[]>({
    source: () => (isSent() ? undefined : preview()),
    computation: (next, before) => next ?? before?.value ?? [],
  }).asReadonly();

  const validItems = computed(() => items().filter(({ valid }) => valid));
  const warningCount = computed(() => items().filter(({ warnings }) => warnings.length > 0).length);
  const hasLockedPlacementItems = computed(
    () =>
      lock.isSeasonRosterLocked() &&
      items().some((item) => !item.meant.person && (item.leagueStatus !== 'inactive' || item.divisionId !== '')),
  );
  const isUnclear = computed(() => unclearNames(raw()) !== undefined);
  /** The next players who need a division, such as all of "Prata". Those with a status such as "lesionado" come last. */
  const withoutDivision = computed(() => {
    const all = isUnclear() ? [] : items().filter(({ needsDivision }) => needsDivision);
    const sound = all.filter(({ unknownStatus }) => !unknownStatus);
    const next = sound.length > 0 ? sound : all;
    return next.filter(({ division }) => division === next[0]!.division);
  });
  const news = computed(() => newsIn(items()));
  const canRun = computed(
    () =>
      !isSaving() &&
      (isSent() ||
        (!isUnclear() &&
          news().length > 0 &&
          news().length <= mostImportedPlayers &&
          validItems().length === items().length &&
          !hasLockedPlacementItems())),
  );

  /** Names the people of the list whom the club knows, but who don't play in this league. The import doesn't add them. */
  const stillOutside = computed((): string => {
    const isOutside = (item: PlayerDirectoryItem) =>
      !isPlayerGloballyDisabled(item) && directory.detailOf(item).leagueStatus === 'inactive';
    const absent = new Set(
      directory
        .items()
        .filter(isOutside)
        .map(({ identityKey }) => identityKey),
    );
    const outside = items().filter(({ meant: { person } }) => person && absent.has(person.id));
    return outside.length > 0 && !lock.isSeasonRosterLocked() ? texts().stillOutside(namesOf(outside, language())) : '';
  });

  async function confirmBulkImportWithWarnings(): Promise<boolean> {
    if (warningCount() === 0) return true;
    // Known players have warnings, too, so the new ones are hard to find in the preview.
    const newcomers = news().filter(({ meant }) => !meant.person);
    const who = newcomers.length > 0 ? texts().newcomers(namesOf(newcomers, language())) : '';
    return dialogs.confirm({
      heading: texts().question,
      message: [who, stillOutside(), texts().warnings(warningCount())].filter(Boolean).join('\n'),
      confirm: texts().importAnyway,
      cancel: labels().getPlayerDirectoryCancelLabel,
      destructive: true,
      cssClass: 'player-remove-alert',
    });
  }

  /** Sends the list. After a lost answer or a restart, the admin can send it again as it was. */
  async function send(): Promise<void> {
    // Another league may be selected at the end.
    const list = kept();
    const sent = list()?.sent;
    if (!sent) return;
    await save(
      async () => {
        const { addressed } = await (await data()).importPlayers(sent).catch((failure: unknown) => {
          if (!mayHaveHappened(failure)) list.set({ ...list()!, sent: undefined });
          throw failure;
        });
        isOpen.set(false);
        list.set(undefined);
        const imported = sent.players.filter(({ personId }) => !personId).length;
        return [
          ...(imported > 0 || addressed === 0 ? [texts().imported(imported)] : []),
          ...(addressed > 0 ? [texts().addressed(addressed)] : []),
        ].join(' ');
      },
      createFailureMessage(() => creationTexts[language()]),
    );
  }

  function changeText(text: string): void {
    if (text) kept().set({ ...entered(), raw: text, sent: undefined });
    else discard();
    clearMessages();
  }

  /** Puts players of the list elsewhere. `division` is a number. */
  function place(
    players: readonly PlayerBulkImportPreviewItem[],
    status: PlayerBulkImportPreviewItem['leagueStatus'],
    division = '',
  ): void {
    const rows = items().map((item) => {
      const own = { status: item.leagueStatus, division: item.division };
      const next = players.includes(item) ? { status, division } : own;
      const { displayName, nickname, email, unknownStatus } = item;
      const word = (next.status === 'active' && unknownStatus) || labels().getPlayerLeagueStatusLabel(next.status);
      return lineWith([displayName, nickname, email, word, next.division]);
    });
    changeText([importHeader, ...rows].join('\n'));
  }

  function show(open: boolean): void {
    isOpen.set(open);
    clearMessages();
  }

  return {
    isOpen: isOpen.asReadonly(),
    raw,
    isSaving,
    /** Whether the server may have stored the list already, because its answer got lost. */
    isUnanswered: computed(() => isSent() && !isSaving()),
    items,
    validItems,
    warningCount,
    hasLockedPlacementItems,
    isUnclear,
    canRun,
    readyNote: computed((): string => {
      if (isUnclear()) return listReadingTexts[language()].answerFirst;
      const { fixFirst, readyWithWarnings, ready, empty, allKnown, tooMany } = texts();
      if (validItems().length < items().length) return fixFirst;
      if (items().length === 0) return empty;
      if (news().length === 0) return allKnown;
      if (news().length > mostImportedPlayers) return tooMany(mostImportedPlayers);
      return warningCount() > 0 ? readyWithWarnings : ready;
    }),

    openPlayerBulkImportModal(): void {
      if (!allows(rights.canImportPlayers())) return;
      show(true);
    },
    closePlayerBulkImportModal(): void {
      if (!isSaving()) show(false);
    },
    async cancelPlayerBulkImport(): Promise<void> {
      if (isSaving()) return;
      const list = entered();
      if (list.sent && !(await dialogs.confirm(discardSentTexts[language()]))) return;
      // A retry may have started or ended while the question was open.
      if (isSaving() || entered() !== list) return;
      discard();
      show(false);
    },
    discard,
    changeText,
    /** Takes all players out of their divisions, because locked rosters accept no new ones. */
    leaveOutside: () => place(items(), 'inactive'),
    withoutDivision,
    /** Where the players without a division can go, all together. */
    placesForThem: computed((): readonly MenuItem[] => [
      ...lists.divisionRosterCards().map(({ id, name, order, playerCount, maxPlayers }) => ({
        ...{ id, label: `${translateDivisionLabel(name, language())} · ${playerCount} / ${maxPlayers}` },
        run: () => place(withoutDivision(), 'active', `${order}`),
      })),
      ...(['substitute', 'inactive'] as const).map((status) => ({
        ...{ id: status, label: labels().getPlayerLeagueStatusLabel(status) },
        run: () => place(withoutDivision(), status),
      })),
    ]),

    choosePerson: (key: string, id: string): void =>
      kept().set({ ...entered(), chosenPeople: new Map(entered().chosenPeople).set(key, id) }),

    async importPlayerBulkItems(): Promise<void> {
      if (!allows(rights.canImportPlayers())) return;
      if (isSent()) return send();
      if (hasLockedPlacementItems()) return setError(lock.getRosterLockedPlayerPlacementErrorMessage());
      if (!canRun()) return;
      // Another admin may have added some of these players, so update the preview before anything is stored.
      try {
        await club.readCards();
      } catch (failure) {
        return setError(createFailureMessage(() => creationTexts[language()])(failure));
      }
      const [confirmed, seen] = [items(), club.storedCards()];
      // The admin may have closed the dialog and selected another league.
      if (!isOpen() || !canRun() || !(await confirmBulkImportWithWarnings())) return;
      const season = activeSeason();
      if (!season) return setError(creationTexts[language()].missingSeason);
      kept().set({ ...entered(), sent: listToSend(confirmed, season.id, seen, clock.now()) });
      await send();
    },
  };
}
