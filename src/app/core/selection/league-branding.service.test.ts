import { TestBed } from '@angular/core/testing';

import { demoLeagues } from './demo-leagues';
import { LeagueBrandingService } from './league-branding.service';
import { LeagueContextService } from './league-context.service';

const painted = (name: string): string => document.documentElement.style.getPropertyValue(name);

describe('league branding', () => {
  it.each([
    ['#111827', '#111827', '17, 24, 39', '#050c1b', '#232a39'],
    ['#fafafa', '#fafafa', '250, 250, 250', '#eeeeee', '#ffffff'],
    ['#abc', '#abc', '56, 128, 255', '#2c74f3', '#4a92ff'],
  ])('applies the primary colour "%s"', (primary, ...expected) => {
    TestBed.inject(LeagueBrandingService).applyBranding(primary, '#5260ff', '#f4b400');
    const names = ['--app-league-primary', '--ion-color-primary-rgb', '--ion-color-primary-shade'];
    expect([...names, '--ion-color-primary-tint'].map(painted)).toEqual(expected);
  });

  it('follows the selected league', () => {
    const leagues = TestBed.inject(LeagueContextService);
    TestBed.inject(LeagueBrandingService);
    leagues.selectLeague(demoLeagues[1]!);
    TestBed.tick();
    expect([painted('--ion-color-primary'), painted('--app-league-accent')]).toEqual(['#111827', '#ef4444']);
    leagues.clearSelectedLeague();
    TestBed.tick();
    expect(painted('--ion-color-primary')).toBe('#3880ff');
  });
});
