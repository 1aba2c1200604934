import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openLeague } from '../../../testing/opened-league';
import { openPlayer } from '../../../testing/player';
import { openWorld } from '../../../testing/open-world';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { adminDashboardTexts } from '../shared/admin-dashboard.texts';
import { structureLeagueTopic } from './structure-league.topic';
import { structureSaveTopic } from './structure-save.topic';
import { structureTexts } from './structure.texts';
import { workingCopyTopic } from './working-copy.topic';

openWorld();

const leaguePath = 'documents/leagues/liga-de-verao';
const storedLeague = async () => (await hook<{ data: Record<string, unknown> }>('GET', leaguePath)).data;
/** While a season runs, other rules are a plan for the next one, and the admin agrees to that first. */
async function saveForNextSeason(save: ReturnType<typeof structureSaveTopic>) {
  await save.requestSaveStructureSettings();
  expect(save.deferralOpen()).toBe(true);
  await save.confirmDeferredStructureSave();
}
const typed = (value: string) => ({ target: { value } }) as unknown as Event;

async function openStructure() {
  await openLeague('liga-de-verao');
  return TestBed.runInInjectionContext(() => {
    const texts = signal(structureTexts['pt-PT']);
    const league = structureLeagueTopic();
    const copy = workingCopyTopic(league, texts().courtName);
    return { league, copy, save: structureSaveTopic(league, copy, texts, signal(adminDashboardTexts['pt-PT'])) };
  });
}

beforeEach(() => hook('POST', 'reset', { seed: 'clube' }));

it('plans rules for the next season while one runs', async () => {
  const { copy, save } = await openStructure();
  copy.updateStructureNumberField('roundsPerSeason', typed('5'));
  await saveForNextSeason(save);
  expect(copy.message()).toContain('guardadas para a próxima época');
  expect(save.canSaveStructure()).toBe(false);
  expect(await storedLeague()).toMatchObject({
    structureSettings: { roundsPerSeason: 3 },
    nextSeasonStructureSettings: { roundsPerSeason: 5 },
  });
});

it('shows what another admin has planned meanwhile instead of writing over it', async () => {
  const { copy, save } = await openStructure();
  const other = await openPlayer('olga');
  await other.get(FirebaseDataService).saveLeagueStructure('liga-de-verao', (stored) => ({
    ...stored,
    nextSeasonStructureSettings: { ...stored.structureSettings, roundsPerSeason: 9 },
    nextSeasonStructureSettingsUpdatedAt: '2026-03-10T18:00:00.000Z',
  }));
  copy.updateStructureNumberField('setsPerMatch', typed('5'));
  await saveForNextSeason(save);
  expect(copy.error()).toBe(structureTexts['pt-PT'].rulesChanged);
  expect(copy.currentStructureSettings()).toMatchObject({ roundsPerSeason: 9, setsPerMatch: 3 });
  expect(await storedLeague()).toMatchObject({ nextSeasonStructureSettings: { roundsPerSeason: 9, setsPerMatch: 3 } });
});
