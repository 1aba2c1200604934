import { TestBed } from '@angular/core/testing';

import { hook } from '../../../../testing/backend-hooks';
import { openLeague } from '../../../../testing/opened-league';
import { openWorld } from '../../../../testing/open-world';
import { mapClubAccount } from '../../../core/data/clubs/club-account.record';
import { FirebaseDataService } from '../../../core/data/firebase-data.service';
import { mapLeague } from '../../../core/data/leagues/league.record';
import { ClubContextService } from '../../../core/selection/club-context.service';
import { LeagueContextService } from '../../../core/selection/league-context.service';
import { wizardTopic } from './wizard.topic';

openWorld();

it('completes a league at the second try if only the last response was lost', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  await openLeague('liga-noturna');
  TestBed.inject(ClubContextService).selectClub(mapClubAccount('clube-marlume', { name: 'Clube Marlume' }));
  const leagues = TestBed.inject(LeagueContextService);
  const wizard = TestBed.runInInjectionContext(() => wizardTopic(leagues.availableLeagues));
  wizard.openSetupWizard();
  wizard.change({ leagueName: 'Liga Sol', playersImportText: 'Zé Sol;;;na liga;1' });

  const data = TestBed.inject(FirebaseDataService);
  const store = data.changeRecords;
  vi.spyOn(data, 'changeRecords')
    .mockImplementationOnce(store)
    .mockImplementationOnce(async (work) => {
      await store(work);
      throw new Error('offline');
    });
  await wizard.finishSetupWizard();
  expect(wizard.wizardError()).toBe('Erro ao concluir o wizard inicial.');
  // The list of leagues is live, so it already contains the new one.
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
