import { TestBed } from '@angular/core/testing';

import { hook } from '../../../testing/backend-hooks';
import { openWorld } from '../../../testing/open-world';
import { enterLeague } from '../../../testing/opened-league';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { aLeague } from '../../core/data/leagues/league.fixture';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { AdminVisualSectionComponent } from './admin-visual-section.component';
import { visualPresets } from './branding.rules';
import { brandingTopic } from './branding.topic';

openWorld();

const activePresets = ({ isVisualPresetActive }: ReturnType<typeof brandingTopic>) =>
  visualPresets.filter(isVisualPresetActive).map(({ key }) => key);

it('a preset is active until one of its colours changes', () => {
  TestBed.inject(LeagueContextService).setAvailableLeagues([aLeague()]);
  const topic = TestBed.runInInjectionContext(brandingTopic);
  const midnight = visualPresets.find(({ key }) => key === 'midnight');
  if (midnight) topic.applyVisualPreset(midnight);
  expect(activePresets(topic)).toEqual(['midnight']);
  const field = document.createElement('input');
  field.value = '#ff0000';
  field.addEventListener('input', topic.onAccentColorInput);
  field.dispatchEvent(new Event('input'));
  expect(activePresets(topic)).toEqual([]);
});

it('stores the colours and the language, and keeps the pictures of the league', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const path = 'documents/leagues/liga-de-verao';
  const bannerUrl = 'https://clube.test/b.png';
  await hook('PUT', path, { ...(await hook<{ data: object }>('GET', path)).data, bannerUrl });
  await enterLeague('liga-de-verao', 'olga');
  const shown = TestBed.inject(LeagueContextService).selectedLeague;
  const topic = TestBed.runInInjectionContext(brandingTopic);
  topic.onLeagueLanguageChange('en-GB');
  vi.spyOn(TestBed.inject(FirebaseDataService), 'changeLeague').mockRejectedValueOnce(new Error('Agora não.'));
  await topic.saveLeagueBranding();
  expect([topic.outcome(), shown()?.defaultLanguage]).toEqual([{ error: 'Agora não.' }, 'pt-PT']);

  await topic.saveLeagueBranding();
  expect(topic.outcome()).toEqual({ message: 'League branding saved successfully.' });
  expect(shown()).toMatchObject({ defaultLanguage: 'en-GB', bannerUrl });
});

it('takes no other colour while one is being stored, because it would get lost', async () => {
  TestBed.inject(LeagueContextService).setAvailableLeagues([aLeague()]);
  let finish = (): void => undefined;
  const stored = new Promise<void>((resolve) => (finish = resolve));
  vi.spyOn(TestBed.inject(FirebaseDataService), 'changeLeague').mockReturnValue(stored);
  const fixture = TestBed.createComponent(AdminVisualSectionComponent);
  await fixture.whenStable();
  const page = fixture.nativeElement as HTMLElement;
  const open = () => page.querySelectorAll('.presets button:enabled, .languages button:enabled, input:enabled').length;
  const before = open();
  page.querySelector<HTMLButtonElement>('.presets button')!.click();
  page.querySelector<HTMLButtonElement>('.button.wide')!.click();
  await fixture.whenStable();
  expect(open()).toBe(0);
  finish();
  await vi.waitFor(() => expect(open()).toBe(before));
});
