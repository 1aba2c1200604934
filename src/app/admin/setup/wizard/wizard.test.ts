import { TestBed } from '@angular/core/testing';

import { hook } from '../../../../testing/backend-hooks';
import { openLeague } from '../../../../testing/opened-league';
import { openWorld } from '../../../../testing/open-world';
import { CodedError } from '../../../core/connection/failure.rules';
import { mapClubAccount } from '../../../core/data/clubs/club-account.record';
import { FirebaseDataService } from '../../../core/data/firebase-data.service';
import { usualSettings } from '../../../core/data/leagues/league-settings';
import { somebodyNew } from '../../../core/names/people-meant.rules';
import { ClubContextService } from '../../../core/selection/club-context.service';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { DialogsService } from '../../../shared/dialogs.service';
import { WizardReviewComponent } from './wizard-review.component';
import { WizardStructureComponent } from './wizard-structure.component';
import { wizardTopic, type WizardTopic } from './wizard.topic';

openWorld();

async function openWizard() {
  await hook('POST', 'reset', { seed: 'clube' });
  await openLeague('liga-noturna');
  TestBed.inject(ClubContextService).selectClub(mapClubAccount('clube-marlume', { name: 'Clube Marlume' }));
  const leagues = TestBed.inject(LeagueContextService);
  const wizard = TestBed.runInInjectionContext(() => wizardTopic(leagues.availableLeagues));
  wizard.openSetupWizard();
  wizard.change({ leagueName: 'Liga Sol', playersImportText: 'Zé Sol;;;na liga;1' });
  return { leagues, wizard };
}

/** Stores the league, but the answer is lost. `meanwhile` gets the id of the league. */
async function finishWithoutAnswer(wizard: WizardTopic, meanwhile?: (id: string) => Promise<unknown>): Promise<void> {
  const data = TestBed.inject(FirebaseDataService);
  const { createLeague } = data;
  vi.spyOn(data, 'createLeague').mockImplementationOnce(async (league) => {
    const { id } = await createLeague(league);
    await meanwhile?.(id);
    throw new CodedError('functions/unavailable');
  });
  await wizard.finishSetupWizard();
  expect(wizard.wizardError()).toContain('Verifica a ligação');
}
const storedLeagues = async () =>
  (await hook<{ id: string }[]>('GET', 'collections/leagues'))
    .filter(({ id }) => id.includes('--'))
    .map(({ id }) => id);

it('sends the same league again after a lost answer', async () => {
  const { wizard } = await openWizard();
  expect(wizard.isSent()).toBe(false);
  await finishWithoutAnswer(wizard);
  vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValue(true);
  await wizard.evenOut();
  await wizard.movePlayer(wizard.importPreview()[0]!, 'outside');
  expect(wizard.isSent()).toBe(true);
  await wizard.finishSetupWizard();
  expect([wizard.wizardError(), wizard.currentStep()]).toEqual([null, 'success']);
  expect(await storedLeagues()).toEqual(['clube-marlume--liga-sol']);
});

it('asks before it discards a league whose answer got lost, unless the answer comes meanwhile', async () => {
  const { wizard } = await openWizard();
  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm');
  await finishWithoutAnswer(wizard);
  confirm.mockResolvedValueOnce(false);
  await wizard.discard();
  expect([wizard.isSent(), wizard.fields().leagueName]).toEqual([true, 'Liga Sol']);
  confirm.mockImplementationOnce(async () => {
    await wizard.finishSetupWizard();
    return true;
  });
  await wizard.discard();
  expect([wizard.isSent(), wizard.currentStep()]).toEqual([false, 'success']);

  wizard.openSetupWizard();
  wizard.change({ leagueName: 'Liga Lua', playersImportText: 'Zé Sol;;;na liga;1' });
  await finishWithoutAnswer(wizard);
  confirm.mockResolvedValueOnce(true);
  await wizard.discard();
  expect([wizard.isSent(), wizard.fields().leagueName]).toEqual([false, '']);
  wizard.change({ leagueName: 'Liga Mar' });
  await wizard.discard();
  expect([wizard.fields().leagueName, confirm.mock.calls.length]).toEqual(['', 3]);
});

it('does not bring back a league that was deleted before its answer came', async () => {
  const { wizard } = await openWizard();
  await finishWithoutAnswer(wizard, TestBed.inject(FirebaseDataService).deleteLeagueCascade);
  await wizard.finishSetupWizard();
  expect(wizard.wizardError()).toContain('entretanto foi apagada');
  expect([wizard.isSent(), await storedLeagues()]).toEqual([false, []]);
});

it('sends the league again when the section opens after a restart', async () => {
  const { leagues, wizard } = await openWizard();
  await finishWithoutAnswer(wizard);
  const again = TestBed.runInInjectionContext(() => wizardTopic(leagues.availableLeagues));
  expect([again.setupWizardOpen(), again.saving()]).toEqual([true, true]);
  await expect.poll(() => again.currentStep()).toBe('success');
  expect(await storedLeagues()).toEqual(['clube-marlume--liga-sol']);
  again.openSetupWizard();
  expect([again.fields().leagueName, again.currentStep()]).toEqual(['', 'welcome']);
});

it('keeps the input if the server refuses the league', async () => {
  const { wizard } = await openWizard();
  const card = 'documents/clubPlayers/clube-marlume__player__gil';
  const { data } = await hook<{ data: object }>('GET', card);
  await hook('PUT', card, { ...data, accountStatus: 'disabled' });
  wizard.change({ playersImportText: 'Gil Nunes;;;na liga;1' });
  await wizard.finishSetupWizard();
  expect(wizard.wizardError()).toContain('O clube desativou Gil Nunes.');
  expect(await storedLeagues()).toEqual([]);
  // While a league counts as sent, the wizard doesn't go back to the list.
  expect(wizard.isSent()).toBe(false);
  wizard.change({ playersImportText: 'Zé Sol;;;na liga;1' });
  await wizard.finishSetupWizard();
  expect([wizard.wizardError(), wizard.currentStep()]).toEqual([null, 'success']);
});

it('names a line of the list that is too long for a name, and takes any size of division', async () => {
  const { wizard } = await openWizard();
  wizard.change({ playersPerDivision: 2000, playersImportText: `Zé Sol;;;na liga;1\n${'Ana Reis '.repeat(30)}` });
  await wizard.finishSetupWizard();
  expect(wizard.wizardError()).toContain('“Ana Reis Ana Reis');
  wizard.change({ playersImportText: 'Zé Sol;;;na liga;1' });
  await wizard.finishSetupWizard();
  expect([wizard.wizardError(), wizard.currentStep()]).toEqual([null, 'success']);
});

it('asks before players without a division stay outside the league', async () => {
  const { wizard } = await openWizard();
  wizard.change({ playersImportText: 'Zé Sol;;;;1\nRui Sá' });
  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValueOnce(false);
  await wizard.finishSetupWizard();
  expect(wizard.wizardError()).toBe('1 jogador sem divisão fica fora da liga.');
  confirm.mockResolvedValueOnce(true);
  await wizard.finishSetupWizard();
  expect(wizard.currentStep()).toBe('success');
});

it('stores a player and a namesake once each, also after a retry', async () => {
  const { wizard } = await openWizard();
  wizard.change({ playersImportText: 'Zé Sol;;;;1\nZé Sol;;;;1' });
  await wizard.finishSetupWizard();
  expect(wizard.wizardError()).toContain('que se repetem, como Zé Sol');
  wizard.choosePerson(wizard.importPreview()[1]!.meant.key, somebodyNew);
  await finishWithoutAnswer(wizard);
  await wizard.finishSetupWizard();
  expect([wizard.wizardError(), wizard.currentStep()]).toEqual([null, 'success']);
  const cards = await hook<{ data: { displayName?: string } }[]>('GET', 'collections/clubPlayers');
  expect(cards.filter(({ data }) => data.displayName === 'Zé Sol')).toHaveLength(2);
});

it('asks who becomes a substitute, and moves nobody else', async () => {
  const { wizard } = await openWizard();
  const divisions = [9, 9, 8].flatMap((count, index) => Array<number>(count).fill(index + 1));
  const text = divisions.map((division, index) => `Jogador ${index + 1};;;na liga;${division}`).join('\n');
  wizard.change({ divisionsCount: 3, playersPerDivision: 8, playersImportText: text });
  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValueOnce(false);
  await wizard.useSize(wizard.sizeAdvice()!.present);
  expect(wizard.fields().playersImportText).toBe(text);
  // The advice also counts the players of a division that the league doesn't have yet.
  wizard.change({ divisionsCount: 2 });
  confirm.mockResolvedValueOnce(true);
  await wizard.useSize(wizard.sizeAdvice()!.smaller!.size);
  expect(confirm).toHaveBeenCalledWith(
    expect.objectContaining({ heading: 'Passar a suplente: Jogador 9 e Jogador 18?' }),
  );
  expect(wizard.importPreview().map(({ divisionNumber }) => divisionNumber)).toEqual(
    divisions.map((division, index) => ([8, 17].includes(index) ? undefined : division)),
  );
});

it('says how many players another size would move, and leaves the list as it is until the admin agrees', async () => {
  const { wizard } = await openWizard();
  const lines = Array.from({ length: 26 }, (_, index) => `Jogador ${index + 1}\t${Math.floor(index / 9) + 1}`);
  const text = ['Nome\tDivisão', ...lines].join('\n');
  wizard.change({ divisionsCount: 3, playersPerDivision: 8, playersImportText: text });
  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValueOnce(false);
  await wizard.useSize(wizard.sizeAdvice()!.full);
  const names = [5, 6, 7, 8, 9, 10].map((number) => `Jogador ${number}`).join(', ');
  expect(confirm).toHaveBeenCalledWith(
    expect.objectContaining({
      heading: 'Usar 7 divisões de 4, com 3 jornadas',
      message: `22 jogadores mudam de divisão: ${names} e mais 16.`,
    }),
  );
  expect(wizard.fields()).toMatchObject({ divisionsCount: 3, playersImportText: text });
  confirm.mockResolvedValueOnce(true);
  await wizard.useSize(wizard.sizeAdvice()!.full);
  expect(wizard.importPreview().map(({ divisionNumber }) => divisionNumber)).toEqual(
    lines.map((_, index) => Math.floor(index / 4) + 1),
  );
});

it('puts players without a division into one only when the admin wants it', async () => {
  const { wizard } = await openWizard();
  const names = Array.from({ length: 24 }, (_, index) => `Jogador ${index + 1}`);
  const places = () => wizard.importPreview().map(({ divisionNumber }) => divisionNumber);
  wizard.change({ divisionsCount: 3, playersPerDivision: 8, playersImportText: names.slice(0, 16).join('\n') });
  const review = TestBed.createComponent(WizardReviewComponent);
  review.componentRef.setInput('wizard', wizard);
  const press = async (label: string) => {
    await review.whenStable();
    const buttons = [...(review.nativeElement as HTMLElement).querySelectorAll('button')];
    buttons.find(({ textContent }) => textContent.trim() === label)!.click();
  };
  expect(places().every((division) => division === undefined)).toBe(true);
  const buttonsInBoxes = async () => {
    await review.whenStable();
    const boxes = [...(review.nativeElement as HTMLElement).querySelectorAll('.notice:has(button)')];
    return boxes.map((box) => [...box.querySelectorAll('button')].map(({ textContent }) => textContent.trim()));
  };
  expect(await buttonsInBoxes()).toEqual([['Usar 2 divisões de 8', 'Manter 3 divisões de 8']]);
  expect((review.nativeElement as HTMLElement).textContent).toContain('16 jogadores sem divisão ficam fora da liga.');
  wizard.change({ playersImportText: names.slice(0, 15).join('\n') });
  const waysFor15 = ['Usar 2 divisões de 8', 'Usar 3 divisões de 4, com 3 jornadas', 'Adicionar jogador'];
  expect(await buttonsInBoxes()).toEqual([[...waysFor15, 'Manter 3 divisões de 8']]);
  await press('Manter 3 divisões de 8');
  expect(places()).toEqual(names.slice(0, 15).map((_, index) => Math.floor(index / 8) + 1));
  const inOrder = 'Pôr em divisões pela ordem da lista';
  wizard.change({ playersImportText: 'Ana\nRui' });
  expect(await buttonsInBoxes()).toEqual([[inOrder]]);
  wizard.change({ divisionsCount: 2, playersImportText: names.slice(0, 20).join('\n') });
  expect(await buttonsInBoxes()).toEqual([expect.arrayContaining(['Passar 4 jogadores a suplentes'])]);
  wizard.change({ divisionsCount: 3, playersImportText: names.slice(0, 16).join('\n') });
  await press('Usar 2 divisões de 8');
  wizard.change({ playersImportText: wizard.fields().playersImportText + names.slice(16).join('\n') });
  await press(inOrder);
  await review.whenStable();
  expect((review.nativeElement as HTMLElement).textContent).toContain('8 jogadores sem divisão ficam fora da liga.');
  await press('Usar 3 divisões de 8');
  expect(places()).toEqual(names.map((_, index) => Math.floor(index / 8) + 1));
  expect([wizard.sizeAdvice(), wizard.unplacedCount()]).toEqual([undefined, 0]);
  wizard.change({ divisionsCount: 1, playersPerDivision: 24 });
  await press(inOrder);
  expect(places()).toEqual(names.map(() => 1));
  wizard.change({ playersImportText: 'Ana;;;;Ouro\nRui' });
  expect([wizard.unplacedCount(), wizard.leftOutCount()]).toEqual([0, 2]);
});

it.each([
  [20, { divisionsCount: 5, playersPerDivision: 4, promotedPerDivision: 1, relegatedPerDivision: 1 }, []],
  [13, { divisionsCount: 3, playersPerDivision: 4 }, ['Passar a suplente: Jogador 13?']],
])('puts %i names into a league that can start, and only asks who waits', async (count, size, questions) => {
  const { wizard } = await openWizard();
  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValue(true);
  const names = Array.from({ length: count }, (_, index) => `Jogador ${index + 1}`);
  wizard.change({ ...usualSettings, playersImportText: names.join('\n') });
  const { smaller, full } = wizard.sizeAdvice()!;
  await wizard.useSize(smaller?.size ?? full);
  expect([wizard.setupStatusPreview(), wizard.fields()]).toMatchObject(['divisions_ready', size]);
  expect(confirm.mock.calls.map(([{ heading }]) => heading)).toEqual(questions);
  wizard.change({ playersPerDivision: 8 });
  expect(wizard.fields()).toMatchObject({ roundsPerSeason: 7, promotedPerDivision: 3, relegatedPerDivision: 3 });
});

it('asks whether odd lines are names before it goes on', async () => {
  const { wizard } = await openWizard();
  wizard.goToStep('players');
  wizard.onSetupPlayersImportTextChange('Zé Sol\nAna costa');
  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValueOnce(false);
  wizard.goToNextStep();
  const message = 'Ana costa\n\nNo passo seguinte, também podes corrigir cada nome.';
  expect(confirm).toHaveBeenCalledWith(expect.objectContaining({ message }));
  await Promise.resolve();
  expect(wizard.currentStep()).toBe('players');
  confirm.mockResolvedValueOnce(true);
  wizard.goToNextStep();
  await vi.waitFor(() => expect(wizard.currentStep()).toBe('review'));
});

it('says how many players to move to even out divisions, and moves them after a tap', async () => {
  const { wizard } = await openWizard();
  const text = ['1', '1', '1', '1', '1', '1', '2', '2', '2'].map((division, index) => `J${index};;;;${division}`);
  wizard.change({ divisionsCount: 2, playersPerDivision: 4, playersImportText: text.join('\n') });
  vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValue(true);
  expect(wizard.unevenAdvice()).toBe('');
  await wizard.useSize(wizard.sizeAdvice()!.present);
  expect(wizard.unevenAdvice()).toBe('Para igualar as divisões, move 1 jogador de Divisão 1 para Divisão 2.');
  await wizard.evenOut();
  expect([wizard.unevenAdvice(), wizard.setupStatusPreview()]).toEqual(['', 'divisions_ready']);
});

it.each([
  [5, 'Falta completar as divisões'],
  [4, 'Divisões completas'],
])('describes a league with a full division of %i players', async (playersPerDivision, state) => {
  const { wizard } = await openWizard();
  const playersImportText = ['Ana', 'Ben', 'Eva', 'Gil', 'Rui']
    .slice(0, playersPerDivision)
    .map((name) => `${name} Sol;;;na liga;1`)
    .join('\n');
  wizard.change({ divisionsCount: 1, playersPerDivision, playersImportText });
  const review = TestBed.createComponent(WizardReviewComponent);
  review.componentRef.setInput('wizard', wizard);
  await review.whenStable();
  expect((review.nativeElement as HTMLElement).querySelector('dl')?.textContent).toContain(state);
});

it('shows who plays where, and lets the admin change it', async () => {
  const { wizard } = await openWizard();
  const list = 'Eva;;;;2\nAna;;ana@clube.test;;1\nBia;;;;3\nGil;;;;Prata\nRui;;;;Ouro\nLia;;;lesionada;Ouro\nZé';
  wizard.change({ divisionsCount: 2, playersImportText: list });
  const review = TestBed.createComponent(WizardReviewComponent);
  review.componentRef.setInput('wizard', wizard);
  const element = review.nativeElement as HTMLElement;
  const textsOf = (place: Element) => [...place.children].map(({ textContent }) => textContent.trim()).join(' ');
  const shown = () => [...element.querySelectorAll('li')].map(textsOf);
  const press = async (label: string) => {
    await review.whenStable();
    const buttons = [...element.querySelectorAll('button')];
    buttons.find(({ textContent }) => textContent.trim() === label)!.click();
  };
  // The league stores the names by which the club knows its people.
  const [first, second, third, others] = [
    'Divisão 1 · 1 Ana Reis',
    'Divisão 2 · 1 Eva',
    'Fora da liga (Divisão 3) · 1 Bia',
    'Sem divisão · 1 Zé',
  ];
  const groups = ['Fora da liga (Prata) · 1 Gil', 'Fora da liga (Ouro) · 2 Rui Lia'];
  await expect.poll(shown).toEqual([first, second, third, ...groups, others]);
  const confirm = vi.spyOn(TestBed.inject(DialogsService), 'confirm').mockResolvedValue(true);
  await press('Rui');
  await press('Divisão 1');
  expect(confirm.mock.lastCall).toMatchObject([
    { heading: 'Ouro → Divisão 1', message: '2 jogadores mudam de divisão: Rui e Lia.' },
  ]);
  await press('Gil');
  await press('Divisão 3');
  await expect.poll(shown).toEqual(['Divisão 1 · 3 Ana Reis Rui Lia', second, 'Divisão 3 · 2 Bia Gil', others]);
  await press('Gil');
  await press('Fora da liga');
  await expect.poll(shown).toContain('Fora da liga · 1 Gil');
  expect(wizard.importPreview().map(({ unknownStatus }) => unknownStatus)).toContain('lesionada');

  vi.spyOn(TestBed.inject(DialogsService), 'prompt').mockResolvedValueOnce(' Zé\nSol ');
  await press('Zé');
  await press('Corrigir o nome');
  await expect.poll(shown).toContain('Sem divisão · 1 Zé Sol');
  await press('Zé Sol');
  await press('Tirar da lista');
  await expect.poll(() => wizard.importPreview().length).toBe(6);

  vi.spyOn(TestBed.inject(DialogsService), 'prompt').mockResolvedValueOnce('Eva Luz, Tó Sá & Ivo');
  await press('Eva');
  await press('Corrigir o nome');
  await expect.poll(shown).toContain('Divisão 2 · 3 Eva Luz Tó Sá Ivo');
});

it('asks for a weekday if the admin has switched off all', async () => {
  const { wizard } = await openWizard();
  wizard.goToStep('structure');
  const structure = TestBed.createComponent(WizardStructureComponent);
  structure.componentInstance.changed.subscribe(wizard.change);
  async function tap(day: string): Promise<void> {
    structure.componentRef.setInput('fields', wizard.fields());
    await structure.whenStable();
    const days = (structure.nativeElement as HTMLElement).querySelectorAll<HTMLElement>('app-weekdays button');
    [...days].find(({ textContent }) => textContent.trim() === day)!.click();
  }
  await tap('Ter');
  await tap('Qui');
  wizard.goToNextStep();
  expect([wizard.currentStep(), wizard.wizardError()]).toEqual([
    'structure',
    'Escolhe pelo menos um dia preferencial.',
  ]);
  await tap('Seg');
  wizard.goToNextStep();
  expect([wizard.currentStep(), wizard.fields().preferredDaysCsv]).toEqual(['courts', '1']);
});

it('hides an error when the user answers', async () => {
  const { wizard } = await openWizard();
  wizard.goToStep('players');
  wizard.onSetupPlayersImportTextChange('Sol, Zé\nZé Sol');
  wizard.goToNextStep();
  expect(wizard.wizardError()).toBe('Diz primeiro como se leem os nomes da lista.');
  wizard.onSetupPlayersImportTextChange('Zé Sol\nZé Sol');
  expect(wizard.wizardError()).toBeNull();
  wizard.goToNextStep();
  expect(wizard.wizardError()).toContain('que se repetem');
  wizard.choosePerson(wizard.importPreview()[1]!.meant.key, somebodyNew);
  expect(wizard.wizardError()).toBeNull();
});
