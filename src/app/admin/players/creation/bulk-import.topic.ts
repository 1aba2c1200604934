import { computed, inject, linkedSignal, signal } from '@angular/core';

import { firstAddressOf } from '../../../core/data/people/known-people.rules';
import { buildPlayerPoolId } from '../../../core/names/competition-id.rules';
import type { PeopleChosen } from '../../../core/names/people-meant.rules';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { clock } from '../../../core/tools/clock';
import { SeasonRosterService } from '../../../domain/season-changes/season-roster.service';
import { DialogsService } from '../../../shared/dialogs.service';
import { keptInput } from '../../../core/session/kept-input';
import { injectFirstAddresses } from '../../shared/first-addresses';
import { unclearNames } from '../../shared/unclear-names.rules';
import { unclearNamesTexts } from '../../shared/unclear-names.texts';
import { buildPlayerBulkImportPreview, placeNewcomers, type PlayerBulkImportPreviewItem } from './bulk-import.rules';
import { bulkImportTexts } from './bulk-import.texts';
import { createFailureMessage } from './create-failure.rules';
import { creationTexts } from './creation.texts';
import type { CreationSurroundings } from './player-creation.topic';

/** Players per transaction. */
const batchSize = 50;

interface EnteredList {
  readonly raw: string;
  readonly chosenPeople: PeopleChosen;
  /** The ids of new players contain this time, so that a retry after a lost response doesn't store them twice. */
  readonly startedAt: Date;
  /** Cards from earlier attempts with this list. A retry must not treat them as people who were already in the club. */
  readonly attemptedIds: ReadonlySet<string>;
}
const noList: EnteredList = { raw: '', chosenPeople: new Map(), startedAt: new Date(0), attemptedIds: new Set() };

export type BulkImportTopic = ReturnType<typeof bulkImportTopic>;

/** Imports players from a pasted list. */
export function bulkImportTopic({ host, club, directory, lists, lock }: CreationSurroundings) {
  const { labels, rights, selectedLeague, activeSeason, language, isSaving, setError, clearMessages, allows, save } =
    host;
  const rosters = inject(SeasonRosterService);
  const dialogs = inject(DialogsService);
  const { currentUser } = inject(CurrentUserService);
  const giveFirstAddresses = injectFirstAddresses();
  const texts = computed(() => bulkImportTexts[language()]);

  const isOpen = signal(false);
  const kept = keptInput<EnteredList>(
    () => `player-list ${selectedLeague()?.id}`,
    ({ raw, startedAt }) => typeof raw === 'string' && startedAt instanceof Date,
  );
  const entered = computed(() => kept()() ?? noList);
  const raw = computed(() => entered().raw);
  const discard = (): void => kept().set(undefined);
  /** The progress of the import. Undefined if no import is running. */
  const progress = signal<{ readonly done: number; readonly all: number } | undefined>(undefined);

  const preview = () =>
    buildPlayerBulkImportPreview(raw(), {
      divisions: lists.divisionRosterCards(),
      clubPeople: club
        .people()
        .filter(({ id }) => !entered().attemptedIds.has(id))
        .map((person) => ({ ...person, called: directory.calledOf(person.id) })),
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
  /** The players in the preview. During an import they stay the same, because the stored players would change them. */
  const items = linkedSignal<PlayerBulkImportPreviewItem[] | undefined, PlayerBulkImportPreviewItem[]>({
    source: () => (progress() ? undefined : preview()),
    computation: (next, before) => next ?? before?.value ?? [],
  }).asReadonly();

  const validItems = computed(() => items().filter(({ valid }) => valid));
  const warningCount = computed(() => items().filter(({ warnings }) => warnings.length > 0).length);
  const hasLockedPlacementItems = computed(
    () =>
      lock.isSeasonRosterLocked() &&
      items().some(({ leagueStatus, divisionId }) => leagueStatus !== 'inactive' || divisionId !== ''),
  );
  /** Whether the import would store anything. It ignores people who are in the club, unless they get an address. */
  const hasNews = computed(() => items().some((item) => !item.meant.person || firstAddressOf(item)));
  const canRun = computed(
    () =>
      !isSaving() &&
      !unclearNames(raw()) &&
      hasNews() &&
      validItems().length === items().length &&
      !hasLockedPlacementItems(),
  );

  const confirmBulkImportWithWarnings = async (): Promise<boolean> =>
    warningCount() === 0 ||
    dialogs.confirm({
      heading: texts().question,
      message: texts().warnings(warningCount()),
      confirm: texts().importAnyway,
      cancel: labels().getPlayerDirectoryCancelLabel,
      destructive: true,
      cssClass: 'player-remove-alert',
    });

  /** Stores the players. Returns the success message, which also counts players from earlier attempts. */
  async function store(
    items: readonly PlayerBulkImportPreviewItem[],
    poolId: string,
    seenCardIds: readonly string[],
  ): Promise<string> {
    const league = selectedLeague();
    const ofClub = { id: club.clubId(), name: league?.clubName, leagueId: league?.id ?? '' };
    const placed = placeNewcomers(items, ofClub, poolId, entered().startedAt);
    const ownIds = placed.map(({ card }) => card.id);
    kept().set({ ...entered(), attemptedIds: new Set(ownIds) });
    for (let done = 0; done < placed.length; done += batchSize) {
      progress.set({ done, all: placed.length });
      const batch = placed.slice(done, done + batchSize);
      await rosters.admitPlayers(batch, true, new Set([...seenCardIds, ...ownIds]));
    }
    const addressed = await giveFirstAddresses(items);
    if (addressed > 0) await club.readCards();
    return [texts().imported(placed.length), addressed > 0 && texts().addressed(addressed)].filter(Boolean).join(' ');
  }

  function show(open: boolean): void {
    isOpen.set(open);
    clearMessages();
  }

  /** Ends a list that is already stored: only the response to the last attempt was lost. */
  function reopen(): void {
    const before = entered();
    if (before.attemptedIds.size === 0) return;
    kept().set({ ...before, attemptedIds: new Set() });
    if (hasNews()) kept().set(before);
    else discard();
  }

  return {
    isOpen: isOpen.asReadonly(),
    raw,
    progress: progress.asReadonly(),
    items,
    validItems,
    warningCount,
    hasLockedPlacementItems,
    hasNews,
    canRun,
    readyNote: computed((): string => {
      if (unclearNames(raw())) return unclearNamesTexts[language()].answerFirst;
      const { fixFirst, readyWithWarnings, ready, empty, allKnown } = texts();
      if (validItems().length < items().length) return fixFirst;
      if (items().length === 0) return empty;
      if (!hasNews()) return allKnown;
      return warningCount() > 0 ? readyWithWarnings : ready;
    }),

    openPlayerBulkImportModal(): void {
      if (!allows(rights.canImportPlayers())) return;
      reopen();
      show(true);
    },
    closePlayerBulkImportModal(): void {
      if (!progress()) show(false);
    },
    cancelPlayerBulkImport(): void {
      if (progress()) return;
      discard();
      show(false);
    },
    discard,
    changeText(text: string): void {
      if (text) kept().set({ ...entered(), raw: text, startedAt: clock.now(), attemptedIds: new Set() });
      else discard();
      clearMessages();
    },

    choosePerson: (key: string, id: string): void =>
      kept().set({ ...entered(), chosenPeople: new Map(entered().chosenPeople).set(key, id) }),

    async importPlayerBulkItems(): Promise<void> {
      if (!allows(rights.canImportPlayers())) return;
      if (hasLockedPlacementItems()) return setError(lock.getRosterLockedPlayerPlacementErrorMessage());
      if (!canRun()) return;
      const errorText = createFailureMessage(() => creationTexts[language()]);
      // Another admin may have added some of these players, so update the preview before anything is stored.
      try {
        await club.readCards();
      } catch (failure) {
        return setError(errorText(failure));
      }
      const confirmed = validItems();
      const seenCardIds = club.storedCards().map(({ id }) => id);
      if (!canRun() || !(await confirmBulkImportWithWarnings())) return;
      const season = activeSeason();
      if (!season) return setError(creationTexts[language()].missingSeason);
      progress.set({ done: 0, all: confirmed.length });
      // Another league may be selected at the end.
      const list = kept();
      const isDone = await save(() => store(confirmed, buildPlayerPoolId(season.id), seenCardIds), errorText);
      progress.set(undefined);
      if (!isDone) return;
      isOpen.set(false);
      list.set(undefined);
    },
  };
}
