import { computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';

import { mayHaveHappened } from '../../../core/connection/failure.rules';
import { oneAtATime } from '../../../core/connection/one-at-a-time';
import { beforeWrite } from '../../../core/connection/patience';
import { Refusal } from '../../../core/connection/refusal';
import { untilConnected } from '../../../core/connection/retries';
import type { ClubAccount } from '../../../core/data/clubs/club-account.record';
import type { League } from '../../../core/data/leagues/league.record';
import { mostListedPlayers } from '../../../core/data/leagues/league-settings';
import { leagueRefusals } from '../../../core/data/leagues/league-refusals.texts';
import { injectDataService } from '../../../core/data/lazy-data-service';
import type { ClubPersonKnown } from '../../../core/data/people/known-people.rules';
import { AppLanguageService } from '../../../core/language/app-language.service';
import type { PeopleChosen } from '../../../core/names/people-meant.rules';
import { slugOf } from '../../../core/names/text-keys';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { ClubContextService } from '../../../core/selection/club-context.service';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { FirebaseAuthService } from '../../../core/session/firebase-auth.service';
import { fitsForm } from '../../../core/session/kept-input';
import { discardSentTexts } from '../../shared/discard-sent.texts';
import { keptLeague, type KeptLeague } from '../../shared/kept-league';
import { sameFields } from '../../../core/tools/lists';
import { refusalText } from '../../shared/refusal-text';
import { daysMissing } from '../../shared/weekdays.texts';
import { DialogsService } from '../../../shared/dialogs.service';
import { importHeader } from '../../pasted-list/pasted-list';
import { leagueToSend } from './new-league.rules';
import { defaultWizardFields, fieldsOfLeague, type WizardFields } from './wizard-fields';
import { wizardTexts } from './wizard.texts';
import {
  collectClubCourtNames,
  courtNamesOf,
  findLeagueNameConflict,
  isStructureComplete,
  preferredDaysOf,
  withChanges,
} from './wizard.rules';
import { setupRefusals } from '../setup.texts';
import { wizardPlayersTopic } from './wizard-players.topic';

export const wizardSteps = ['welcome', 'identity', 'structure', 'courts', 'players', 'review', 'success'] as const;
export type SetupWizardStep = (typeof wizardSteps)[number];

/** What the user has entered, for the next time the wizard opens. */
interface KeptWizard extends KeptLeague {
  readonly fields: WizardFields;
  readonly chosenPeople: PeopleChosen;
  readonly step: SetupWizardStep;
}

export type WizardTopic = ReturnType<typeof wizardTopic>;

export function wizardTopic(availableLeagues: () => readonly League[]) {
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const { currentUser } = inject(CurrentUserService);
  const { language } = inject(AppLanguageService);
  const texts = () => wizardTexts[language()];
  const isConfigured = inject(FirebaseAuthService).isConfigured();
  const data = injectDataService();
  const read = inject(FirebaseReadService);
  const dialogs = inject(DialogsService);

  const setupWizardOpen = signal(false);
  const currentStep = signal<SetupWizardStep>('welcome');
  const fields = signal<WizardFields>(defaultWizardFields);
  const chosenPeople = signal<PeopleChosen>(new Map());
  /** Disappears when the user changes an answer, because its cause may be gone. */
  const wizardError = linkedSignal<unknown, string | null>({
    source: () => [fields(), chosenPeople()],
    computation: () => null,
  });
  const saving = oneAtATime(wizardError);
  const explained = (failure: unknown): string =>
    refusalText(failure, { ...setupRefusals[language()], other: texts().notCreated });
  const wizardMessage = signal<string | null>(null);
  let creatingNew = false;
  const fits = (input: KeptWizard): boolean => fitsForm(input.fields, defaultWizardFields);
  const kept = keptLeague(fits);
  /** The server may already have stored the league, so it can't be changed until the answer is known. */
  const isSent = computed(() => kept()()?.sent !== undefined);
  /** Whether the wizard has opened with input from an earlier time. */
  const isResumed = signal(false);
  /** The club for which the wizard was opened. Another one can open meanwhile, for example after its suspension. */
  let club: ClubAccount | null = null;
  let seededFrom: string | undefined;

  const clubNameLocked = computed(() => clubs.selectedClub() !== null || availableLeagues().length > 0);
  const setupLeagueNameConflict = computed(() => findLeagueNameConflict(fields().leagueName, availableLeagues()));
  const importText = computed(() => fields().playersImportText);
  /** The existing people of the club, to recognize them in the list. */
  const clubPeople = signal<readonly ClubPersonKnown[]>([]);
  const players = wizardPlayersTopic({ fields, change, chosenPeople, clubPeople, currentStep });
  const { importPreview, validImportPlayers, unclearPerson, tooLongName } = players;

  /** What the fields of a new league show at first: the rules of the selected one. */
  function startFields(): WizardFields {
    const league = leagues.selectedLeague();
    const rules = league ? fieldsOfLeague(league) : defaultWizardFields;
    const courts = collectClubCourtNames(availableLeagues());
    return {
      ...rules,
      leagueName: '',
      clubName: club?.name || league?.clubName || fields().clubName || defaultWizardFields.clubName,
      courtNames: courts.length > 0 ? courts : defaultWizardFields.courtNames,
      defaultStartTime: rules.defaultStartTime.trim() || defaultWizardFields.defaultStartTime,
    };
  }

  function keep(sent?: KeptWizard['sent']): void {
    const hasInput = sent || chosenPeople().size > 0 || !sameFields(fields(), startFields());
    const input = { fields: fields(), chosenPeople: chosenPeople(), step: currentStep(), sent };
    kept().set(hasInput ? input : undefined);
  }

  function change(changes: Partial<WizardFields>): void {
    if (isSent()) return;
    fields.update((entered) => withChanges(entered, changes));
    keep();
  }

  // A new league starts with the rules of the selected one, unless the user is already entering others.
  effect(() => {
    const league = leagues.selectedLeague();
    if (!league || creatingNew || league.id === seededFrom) return;
    seededFrom = league.id;
    untracked(() => fields.set({ ...fieldsOfLeague(league), playersImportText: importText() }));
  });

  function openSetupWizard(): void {
    club = clubs.selectedClub();
    creatingNew = true;
    seededFrom = leagues.selectedLeague()?.id;
    if (!resume()) startOver();
    setupWizardOpen.set(true);
    if (kept()()?.sent) void finishSetupWizard();
    else void untilConnected(readClubPeople).catch(() => undefined);
  }

  /** Shows the kept input. Returns false if there is none. */
  function resume(): boolean {
    const before = kept()();
    if (!before) return false;
    fields.set({ ...defaultWizardFields, ...before.fields });
    chosenPeople.set(before.chosenPeople);
    currentStep.set(before.step);
    isResumed.set(true);
    return true;
  }

  async function discard(): Promise<void> {
    const input = kept()();
    if (input?.sent && !(await dialogs.confirm(discardSentTexts[language()]))) return;
    // A retry may have started or ended while the question was open.
    if (kept()() !== input) return;
    kept().set(undefined);
    startOver();
  }

  function startOver(): void {
    isResumed.set(false);
    fields.set(startFields());
    chosenPeople.set(new Map());
    goToStep('welcome');
  }

  /** Loads the club's people. On failure, the preview works without them. They are read again before storing. */
  async function readClubPeople(): Promise<void> {
    if (club) clubPeople.set(await read.getKnownPeople(club.id, currentUser() ?? undefined));
  }

  function closeSetupWizard(): void {
    if (saving.busy()) return;
    setupWizardOpen.set(false);
    wizardError.set(null);
  }

  function goToStep(step: SetupWizardStep): void {
    wizardMessage.set(null);
    wizardError.set(null);
    currentStep.set(step);
    if (kept()()) keep(kept()()?.sent);
  }

  function problemOf(step: SetupWizardStep): string | undefined {
    const { leagueName, clubName, courtNames } = fields();
    const conflict = setupLeagueNameConflict();
    switch (step) {
      case 'identity':
        if (!leagueName.trim() || !clubName.trim()) return texts().namesMissing;
        return conflict && leagueRefusals[language()].leagueNameTaken(conflict.name);
      case 'structure':
        if (!isStructureComplete(fields())) return texts().structureOpen;
        // The server would store the usual days instead of none.
        return preferredDaysOf(fields()).length > 0 ? undefined : daysMissing[language()];
      case 'courts':
        return courtNamesOf(courtNames).length > 0 ? undefined : texts().courtsMissing;
      case 'players':
        return players.problem();
      default:
        return undefined;
    }
  }

  function goToNextStep(): void {
    const step = currentStep();
    const problem = problemOf(step);
    if (problem) return wizardError.set(problem);
    if (step === 'courts') ensureDefaultPlayerImport();
    const next = wizardSteps[wizardSteps.indexOf(step) + 1];
    if (!next || next === 'success') return;
    const odd = importPreview().filter(({ warningCodes }) => warningCodes.includes('odd_name'));
    if (step !== 'players' || odd.length === 0) return goToStep(next);
    const names = odd.slice(0, 8).map(({ displayName }) => displayName);
    const message = [...names, ...(odd.length > names.length ? ['…'] : []), '', texts().correctNext].join('\n');
    const question = { heading: texts().oddNames, message, confirm: texts().goOn, cancel: texts().correct };
    void dialogs.confirm(question).then((isSure) => isSure && currentStep() === step && goToStep(next));
  }

  function goToPreviousStep(): void {
    const previous = wizardSteps[wizardSteps.indexOf(currentStep()) - 1];
    if (previous && currentStep() !== 'success') goToStep(previous);
  }

  function ensureDefaultPlayerImport(): void {
    if (!importText().trim()) change({ playersImportText: firstList() });
  }

  /** The list before the admin has entered one. */
  function firstList(): string {
    const user = currentUser();
    const admin = user ? [user.name, user.nickname ?? '', user.email] : ['Administrador', '', ''];
    return `${importHeader}\n${admin.join('; ')}; fora da liga;\n`;
  }

  function problemBeforeFinish(): string | undefined {
    const isTooMuch = validImportPlayers().length > mostListedPlayers || tooLongName() !== undefined;
    if (isTooMuch || unclearPerson()) return problemOf('players');
    if (problemOf('players')) return texts().playersOpen;
    const conflict = setupLeagueNameConflict();
    if (conflict) return leagueRefusals[language()].leagueNameTaken(conflict.name);
    return (['identity', 'structure', 'courts'] as const).some(problemOf) ? texts().detailsOpen : undefined;
  }

  /** The league to send. Undefined if the user has to correct something first. */
  async function checkedLeague(): Promise<KeptWizard['sent']> {
    if (!problemBeforeFinish()) {
      if (!club && isConfigured) throw new Refusal(wizardTexts, 'noClub');
      // Others may have added people to the club since the wizard was opened.
      await beforeWrite(readClubPeople());
    }
    const problem = problemBeforeFinish();
    if (problem) return void wizardError.set(problem);
    // The notice about players without a division can be out of sight.
    const leftOut = texts().unplaced(players.leftOutCount());
    const question = { heading: leftOut, confirm: texts().goOn, cancel: texts().cancel };
    if (players.leftOutCount() > 0 && !(await dialogs.confirm(question))) return void wizardError.set(leftOut);
    return leagueToSend(fields(), validImportPlayers(), {
      id: club?.id ?? (slugOf(fields().clubName) || 'club'),
      name: club?.name || fields().clubName.trim(),
    });
  }

  /** Sends the league. After a lost answer or a restart, it is sent again as it was. */
  async function finishSetupWizard(): Promise<void> {
    await saving.run(async (isHere) => {
      wizardMessage.set(null);
      const input = kept();
      const wanted = input()?.sent ?? (await checkedLeague());
      if (!wanted) return;
      keep(wanted);
      const league = await (await data()).createLeague(wanted).catch((failure: unknown) => {
        if (!mayHaveHappened(failure)) input.set({ ...input()!, sent: undefined });
        throw failure;
      });
      input.set(undefined);
      // After a restart, the wizard opens only when the league is already being sent.
      showSuccess(league, isHere() || isResumed());
    }, explained);
  }

  function showSuccess(league: League, isSelected: boolean): void {
    isResumed.set(false);
    goToStep('success');
    wizardMessage.set(texts().created);
    // Selecting the club's first league replaces the whole dashboard, including this wizard.
    if (!seededFrom) setupWizardOpen.set(false);
    if (isSelected) leagues.selectLeague(league);
  }

  /** Closes the wizard. Its fields then show the rules of the selected league again. */
  function leave(): void {
    setupWizardOpen.set(false);
    creatingNew = false;
  }

  // The phone has ended the app before the answer.
  if (kept()()?.sent) openSetupWizard();

  return {
    ...players,
    setupWizardOpen: setupWizardOpen.asReadonly(),
    currentStep: currentStep.asReadonly(),
    saving: saving.busy,
    wizardError: wizardError.asReadonly(),
    wizardMessage: wizardMessage.asReadonly(),
    fields: fields.asReadonly(),
    clubNameLocked,
    setupLeagueNameConflict,
    isResumed: isResumed.asReadonly(),
    isSent,
    openSetupWizard,
    discard,
    closeSetupWizard,
    goToStep,
    goToNextStep,
    goToPreviousStep,
    finishSetupWizard,
    leave,
    change,
    onSetupLeagueNameInput: (leagueName = '') => change({ leagueName }),
    onSetupClubNameInput: (clubName = '') => {
      if (!clubNameLocked()) change({ clubName });
    },
    hasFirstList: () => importText() === firstList(),
    choosePerson(key: string, id: string): void {
      chosenPeople.update((known) => new Map(known).set(key, id));
      keep();
    },
    onSetupPlayersImportTextChange: (playersImportText = '') => change({ playersImportText }),
    addSetupCourt: () => change({ courtNames: [...fields().courtNames, `Campo ${fields().courtNames.length + 1}`] }),
    removeSetupCourt: (removed: number) => {
      if (fields().courtNames.length > 1)
        change({ courtNames: fields().courtNames.filter((_, index) => index !== removed) });
    },
    updateSetupCourtName: (changed: number, name: string) =>
      change({ courtNames: fields().courtNames.map((known, index) => (index === changed ? name : known)) }),
  };
}
