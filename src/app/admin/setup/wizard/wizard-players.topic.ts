import { computed, inject, type Signal } from '@angular/core';

import { longestListedName, mostDivisions, mostListedPlayers } from '../../../core/data/leagues/league-settings';
import type { ClubPersonKnown } from '../../../core/data/people/known-people.rules';
import { AppLanguageService } from '../../../core/language/app-language.service';
import type { PeopleChosen } from '../../../core/names/people-meant.rules';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { evenMoves } from '../../../domain/season-changes/even-divisions.rules';
import {
  adviseSize,
  adviseSizeForNames,
  countByDivision,
  setupStatusOf,
  type LeagueFormat,
} from '../../../domain/season-changes/league-size.rules';
import { movesToEven } from '../../shared/uneven-divisions.texts';
import { listReadingTexts, unclearNames, withLeftOut } from '../../pasted-list/pasted-list';
import { nameTyped } from '../../../core/names/text-keys';
import { truncate } from '../../../core/tools/truncate';
import { leagueSizeTexts, namesOf, playersWho, wayToSize } from '../../shared/league-size.texts';
import { textIn } from '../../../i18n/static-ui/translations';
import { DialogsService, type Question } from '../../../shared/dialogs.service';
import { injectCalledPeople } from './called-people';
import {
  getDivisionName,
  listOf,
  movedTo,
  parseImportPlayers,
  placedList,
  resizedList,
  type PlaceChosen,
  type SetupImportLine,
} from './import-players.rules';
import { newLeagueRefusals } from '../setup.texts';
import type { WizardFields } from './wizard-fields';
import { wizardTexts } from './wizard.texts';
import { sizeOf } from './wizard.rules';

/** The wizard around the list. */
interface WizardAround {
  readonly fields: Signal<WizardFields>;
  readonly change: (changes: Partial<WizardFields>) => void;
  readonly chosenPeople: Signal<PeopleChosen>;
  /** The existing people of the club, to recognize them in the list. */
  readonly clubPeople: Signal<readonly ClubPersonKnown[]>;
  readonly currentStep: Signal<string>;
}

/** The players of a new league: who is on the pasted list, who plays where, and which size fits them. */
export function wizardPlayersTopic({ fields, change, chosenPeople, clubPeople, currentStep }: WizardAround) {
  const { currentUser } = inject(CurrentUserService);
  const { language } = inject(AppLanguageService);
  const dialogs = inject(DialogsService);
  const texts = () => wizardTexts[language()];

  const calledPeople = injectCalledPeople(clubPeople);
  const playersIn = (divisionsCount: number, text = fields().playersImportText) =>
    parseImportPlayers(text, divisionsCount, calledPeople(), chosenPeople(), currentUser());
  const importPreview = computed(() => playersIn(fields().divisionsCount ?? 1));
  /** Unlike the preview, also has the players of divisions that the league lacks. */
  const listedPlayers = computed(() => playersIn(mostDivisions));
  const validImportPlayers = computed(() => importPreview().filter(({ valid }) => valid));
  const importErrorCount = computed(() => importPreview().length - validImportPlayers().length);
  const importWarningCount = computed(
    () => validImportPlayers().filter(({ warningCodes }) => warningCodes.length > 0).length,
  );
  /** The first name for which the user still has to say who it is. */
  const unclearPerson = computed(() => importPreview().find(({ meant }) => meant.isOpen)?.displayName);
  /** Pasted messages can contain whole sentences. */
  const tooLongName = computed(() =>
    validImportPlayers()
      .flatMap(({ displayName, nickname = '' }) => [displayName, nickname])
      .find(({ length }) => length > longestListedName),
  );
  const setupStatusPreview = computed(() => setupStatusOf(sizeOf(fields()), validImportPlayers()));

  /** Whether the list has divisions such as "Ouro", which would get lost. */
  const hasOtherDivisions = computed(() => listedPlayers().some(({ otherDivision }) => otherDivision));
  /** Whether no player has a division yet, so that a league of any size can take them in the order of the list. */
  const hasOnlyNames = computed(
    () =>
      !hasOtherDivisions() &&
      listedPlayers().some(({ isUnplaced }) => isUnplaced) &&
      !listedPlayers().some(({ divisionNumber }) => divisionNumber),
  );

  /** Suggests a league size that fits the number of players. */
  const sizeAdvice = computed(() => {
    const size = sizeOf(fields());
    const players = listedPlayers().filter(({ valid }) => valid);
    if (players.length === 0) return undefined;
    return hasOnlyNames()
      ? adviseSizeForNames(size, players.filter(({ isUnplaced }) => isUnplaced).length)
      : adviseSize(size, countByDivision({ ...size, divisionsCount: mostDivisions }, players));
  });

  /** The players with the divisions that they keep. If the league has places for all, those that it lacks don't count. */
  const playersToPlace = computed(() => (sizeAdvice() ? listedPlayers() : importPreview()));
  /** How many players could still get a division. */
  const unplacedCount = computed(() =>
    hasOtherDivisions() ? 0 : playersToPlace().filter(({ isUnplaced }) => isUnplaced).length,
  );
  const leftOutCount = computed(() => importPreview().filter(({ isLeftOut }) => isLeftOut).length);
  const canStart = computed(
    () => !sizeAdvice() && !hasOtherDivisions() && unplacedCount() === 0 && setupStatusPreview() === 'divisions_ready',
  );

  /** The moves to make if the league has as many players as it needs, but not in the right divisions. */
  const movesNeeded = computed(() => {
    if (sizeAdvice()) return [];
    const size = sizeOf(fields());
    const filled = countByDivision(size, validImportPlayers()).map((players, index) => ({
      name: getDivisionName(index + 1),
      players,
      places: size.playersPerDivision,
    }));
    return evenMoves(filled);
  });
  const unevenAdvice = computed(() => movesToEven(movesNeeded(), language()));
  /** A single player is moved by a tap. A button could take back the tap before. */
  const canEvenOut = computed(
    () => !hasOtherDivisions() && movesNeeded().reduce((players, { count }) => players + count, 0) > 1,
  );

  /** The user's answer. Undefined if they have left the step before: the answer would change another list. */
  async function answerIn<T>(asked: Promise<T>): Promise<T | undefined> {
    const step = currentStep();
    const answer = await asked;
    return currentStep() === step ? answer : undefined;
  }
  const isConfirmed = (question: Question) => answerIn(dialogs.confirm(question));

  function areMovesConfirmed(heading: string, players: readonly SetupImportLine[]) {
    const { goOn: confirm, cancel } = texts();
    return isConfirmed({ heading, message: playersWho('moving', players, language()), confirm, cancel });
  }

  const changeList = (list: string, others?: Partial<WizardFields>): void =>
    change({ ...others, playersImportText: withLeftOut(list, fields().playersImportText) });
  const changePlayers = (changed: (line: SetupImportLine) => SetupImportLine): void =>
    changeList(listOf(listedPlayers().map(changed)));

  /** Changes the size of the league. Asks first if players change their division or become substitutes. */
  async function useSize(size: LeagueFormat): Promise<void> {
    const before = sizeOf(fields());
    // Names alone go straight into divisions of the new size, so none of them changes its division.
    const list = hasOnlyNames() ? placedList(listedPlayers(), size) : fields().playersImportText;
    const { text, moving, substitutes } = resizedList(list, playersIn(mostDivisions, list), before, size);
    const { tooManyTitle, makeSubstitute } = leagueSizeTexts[language()];
    const { goOn, tooManyBody, cancel } = texts();
    const isTooSmall = substitutes.length > 0;
    const question = {
      heading: isTooSmall ? tooManyTitle(namesOf(substitutes, language())) : wayToSize(size, before, language()),
      message: `${playersWho('moving', moving, language())}\n${isTooSmall ? tooManyBody : ''}`.trim(),
      confirm: isTooSmall ? makeSubstitute : goOn,
      cancel,
    };
    if (text === list || (await isConfirmed(question))) changeList(text, size);
  }

  /** Puts a player elsewhere. Asks whether the others of "Ouro" follow into a division, because it is theirs, too. */
  async function movePlayer({ lineNumber, otherDivision }: SetupImportLine, place: PlaceChosen): Promise<void> {
    const moved = (line: SetupImportLine) => (line.lineNumber === lineNumber ? movedTo(line, place) : line);
    if (typeof place !== 'number') return changePlayers(moved);
    const isInGroup = (line: SetupImportLine) => !!otherDivision && line.otherDivision === otherDivision;
    const group = listedPlayers().filter(isInGroup);
    const heading = `${otherDivision} → ${textIn(language(), getDivisionName(place))}`;
    if (group.length > 1 && !(await areMovesConfirmed(heading, group))) return;
    // The injured people of a group stay injured.
    const players = listedPlayers().map((line) =>
      isInGroup(line) ? { ...movedTo(line, place), unknownStatus: line.unknownStatus } : moved(line),
    );
    // "Bronze" may need a third division.
    const divisionsCount = Math.max(sizeOf(fields()).divisionsCount, place);
    changeList(listOf(players), { divisionsCount });
  }

  /** Asks for the right name of a player, or for several: "Ana, Rui" are two. The first one keeps the address. */
  async function correctName({ lineNumber, displayName, email }: SetupImportLine): Promise<void> {
    const { correctName: confirm, severalNames, cancel } = texts();
    const message = [email, severalNames].filter(Boolean).join('\n');
    const written = { placeholder: confirm, longest: longestListedName, text: displayName };
    const typed = await answerIn(dialogs.prompt({ heading: displayName, message, confirm, cancel, ...written }));
    const [first, ...others] = (typed ?? '')
      .split(/[/+&,;]/)
      .map(nameTyped)
      .filter(Boolean);
    if (!first) return;
    const players = listedPlayers().flatMap((line) =>
      line.lineNumber === lineNumber
        ? [
            { ...line, displayName: first },
            ...others.map((name) => ({ ...line, displayName: name, nickname: undefined, email: undefined })),
          ]
        : line,
    );
    changeList(listOf(players));
  }

  /** Asks before it removes what may be no player. */
  async function takeOff({ lineNumber, displayName }: SetupImportLine): Promise<void> {
    const { takeOff: confirm, cancel } = texts();
    if (!(await isConfirmed({ heading: `${confirm}: ${displayName}?`, confirm, cancel }))) return;
    changeList(listOf(listedPlayers().filter((line) => line.lineNumber !== lineNumber)));
  }

  /** Fills the divisions from the first one down, in the present order. Asks first. */
  async function evenOut(): Promise<void> {
    // If the size before were the same, uneven divisions would stay as they are.
    const noSize = { divisionsCount: 0, playersPerDivision: 0 };
    const { text, moving } = resizedList(fields().playersImportText, listedPlayers(), noSize, sizeOf(fields()));
    if (await areMovesConfirmed(texts().evenOut, moving)) changeList(text);
  }

  /** Why the league can't be stored with this list. */
  function problem(): string | undefined {
    const person = unclearPerson();
    if (unclearNames(fields().playersImportText, true)) return listReadingTexts[language()].answerFirst;
    if (person) return newLeagueRefusals[language()].severalPeople(person);
    if (validImportPlayers().length > mostListedPlayers) {
      return newLeagueRefusals[language()].tooManyPlayers(mostListedPlayers);
    }
    if (tooLongName()) return newLeagueRefusals[language()].nameTooLong(truncate(tooLongName()!, 40));
    if (validImportPlayers().length === 0) return texts().playersMissing;
    const nameless = importPreview().find(({ valid }) => !valid);
    return nameless && texts().nameMissing(nameless.email, nameless.lineNumber);
  }

  return {
    importPreview,
    validImportPlayers,
    /** No page calls these two. */
    importErrorCount,
    importWarningCount,
    unclearPerson,
    tooLongName,
    problem,
    setupStatusPreview,
    sizeAdvice,
    unevenAdvice,
    canEvenOut,
    hasOtherDivisions,
    hasOnlyNames,
    unplacedCount,
    leftOutCount,
    canStart,
    useSize,
    evenOut,
    movePlayer,
    correctName,
    takeOff,
    placePlayers: () => changeList(placedList(playersToPlace(), sizeOf(fields()))),
  };
}
