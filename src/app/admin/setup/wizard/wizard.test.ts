import { TestBed } from '@angular/core/testing';

import { hook } from '../../../../testing/backend-hooks';
import { openLeague } from '../../../../testing/opened-league';
import { openWorld } from '../../../../testing/open-world';
import { mapClubAccount } from '../../../core/data/clubs/club-account.record';
import { FirebaseDataService } from '../../../core/data/firebase-data.service';
import { mapLeague } from '../../../core/data/leagues/league.record';
import { somebodyNew } from '../../../core/names/people-meant.rules';
import { ClubContextService } from '../../../core/selection/club-context.service';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { keepEnteredPlayersOf } from '../../../core/selection/league-setup';
import { WizardReviewComponent } from './wizard-review.component';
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

/** Stores the league, but the response to the last write is lost. */
async function finishWithoutResponse(wizard: WizardTopic): Promise<void> {
  const data = TestBed.inject(FirebaseDataService);
  const store = data.changeRecords;
  vi.spyOn(data, 'changeRecords')
    .mockImplementationOnce(store)
    .mockImplementationOnce(async (work) => {
      await store(work);
      throw new Error('offline');
    });
  await wizard.finishSetupWizard();
  expect(wizard.wizardError()).toBe('Erro ao concluir o assistente inicial.');
}

it('completes a league at the second try if only the last response was lost', async () => {
  const { leagues, wizard } = await openWizard();
  await finishWithoutResponse(wizard);
  // In the app, the live list would contain the new league by now. Here the test adds it.
  const id = 'clube-marlume--liga-sol';
  const { data: stored } = await hook<{ data: object }>('GET', `documents/leagues/${id}`);
  expect(stored).toMatchObject({ active: true });
  leagues.updateLeague(mapLeague(id, stored as Record<string, unknown>));

  await wizard.finishSetupWizard();
  expect([wizard.wizardError(), wizard.currentStep()]).toEqual([null, 'success']);
  wizard.openSetupWizard();
  wizard.change({ leagueName: 'Liga Sol' });
  expect(wizard.setupLeagueNameConflict()?.name).toBe('Liga Sol');
});

it('starts a new league after another device has completed the one that was begun here', async () => {
  const { leagues, wizard } = await openWizard();
  const id = 'clube-marlume--liga-sol';
  keepEnteredPlayersOf(id, 'Zé Sol;;;na liga;1');
  const stored = { name: 'Liga Sol', clubAccountId: 'clube-marlume', setupStatus: 'divisions_ready', active: true };
  leagues.updateLeague(mapLeague(id, { ...stored, setupRunId: 'other' }));
  TestBed.tick();
  wizard.openSetupWizard();
  expect([wizard.fields().leagueName, wizard.currentStep()]).toEqual(['', 'welcome']);
});

it('stores what the user changes before the second try', async () => {
  const { wizard } = await openWizard();
  await finishWithoutResponse(wizard);
  wizard.change({ leagueName: 'Liga Lua', promotedPerDivision: 1 });
  await wizard.finishSetupWizard();
  expect([wizard.wizardError(), wizard.currentStep()]).toEqual([null, 'success']);
  const { data: stored } = await hook<{ data: object }>('GET', 'documents/leagues/clube-marlume--liga-sol');
  expect(stored).toMatchObject({ name: 'Liga Lua', active: true, structureSettings: { promotedPerDivision: 1 } });
});

it('stores a player and a namesake once each, also after a retry', async () => {
  const { wizard } = await openWizard();
  wizard.change({ playersImportText: 'Zé Sol\nZé Sol' });
  await wizard.finishSetupWizard();
  expect(wizard.wizardError()).toContain('que se repetem');
  wizard.choosePerson(wizard.importPreview()[1]!.meant.key, somebodyNew);
  await finishWithoutResponse(wizard);
  await wizard.finishSetupWizard();
  expect([wizard.wizardError(), wizard.currentStep()]).toEqual([null, 'success']);
  const cards = await hook<{ data: { displayName?: string } }[]>('GET', 'collections/clubPlayers');
  expect(cards.filter(({ data }) => data.displayName === 'Zé Sol')).toHaveLength(2);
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
