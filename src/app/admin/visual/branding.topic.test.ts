import { TestBed } from '@angular/core/testing';

import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { mapLeague } from '../../core/data/leagues/league.record';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { visualPresets } from './branding.rules';
import { brandingTopic } from './branding.topic';

const changeLeague = vi.fn();

function open(isConfigured: boolean) {
  TestBed.overrideProvider(FirebaseAuthService, { useValue: { isConfigured: () => isConfigured } });
  TestBed.overrideProvider(FirebaseDataService, { useValue: { changeLeague } });
  const leagues = TestBed.inject(LeagueContextService);
  leagues.setAvailableLeagues([mapLeague('verao', { name: 'Liga de Verão', bannerUrl: 'https://clube.test/b.png' })]);
  return { leagues, topic: TestBed.runInInjectionContext(brandingTopic) };
}
const activePresets = ({ isVisualPresetActive }: ReturnType<typeof brandingTopic>) =>
  visualPresets.filter(isVisualPresetActive).map(({ key }) => key);

it('a preset is active until one of its colours changes', () => {
  const { topic } = open(false);
  const midnight = visualPresets.find(({ key }) => key === 'midnight');
  if (midnight) topic.applyVisualPreset(midnight);
  expect(activePresets(topic)).toEqual(['midnight']);
  const field = document.createElement('input');
  field.value = '#ff0000';
  field.addEventListener('input', topic.onAccentColorInput);
  field.dispatchEvent(new Event('input'));
  expect(activePresets(topic)).toEqual([]);
});

it('only colours and language of the league are stored', async () => {
  const { leagues, topic } = open(true);
  topic.onLeagueLanguageChange('en-GB');
  changeLeague.mockRejectedValueOnce(new Error('Agora não.'));
  await topic.saveLeagueBranding();
  expect(topic.outcome()).toEqual({ error: 'Agora não.' });
  expect(leagues.selectedLeague()?.defaultLanguage).toBe('pt-PT');

  await topic.saveLeagueBranding();
  const colors = { primary: '#3880ff', secondary: '#5260ff', accent: '#f4b400' };
  expect(changeLeague).toHaveBeenLastCalledWith('verao', { defaultLanguage: 'en-GB', colors });
  expect(topic.outcome()).toEqual({ message: 'League branding saved successfully.' });
  expect(leagues.selectedLeague()).toMatchObject({ defaultLanguage: 'en-GB', bannerUrl: 'https://clube.test/b.png' });
});
