import type { League, LeagueColors } from '../../core/data/leagues/league.record';
import type { AppLanguage } from '../../core/language/app-language';
import { exactLanguage } from '../../i18n/page-language';

export type BrandColors = Required<LeagueColors>;

export const usualColors: BrandColors = { primary: '#3880ff', secondary: '#5260ff', accent: '#f4b400' };

export const visualPresets = [
  {
    key: 'classic',
    title: 'Classic League',
    body: 'Balanced default palette with clean contrast.',
    colors: usualColors,
  },
  {
    key: 'sport',
    title: 'Sport Energy',
    body: 'More dynamic and energetic for a competitive feel.',
    colors: { primary: '#0f766e', secondary: '#14b8a6', accent: '#f59e0b' },
  },
  {
    key: 'minimal',
    title: 'Minimal Pro',
    body: 'Muted SaaS-style palette with practical clarity.',
    colors: { primary: '#334155', secondary: '#64748b', accent: '#22c55e' },
  },
  {
    key: 'midnight',
    title: 'Midnight Arena',
    body: 'Darker premium mood with strong cool highlights.',
    colors: { primary: '#1e293b', secondary: '#0f172a', accent: '#38bdf8' },
  },
] as const;
export type VisualPreset = (typeof visualPresets)[number];

export const hasSameColors = (a: BrandColors, b: BrandColors): boolean =>
  a.primary === b.primary && a.secondary === b.secondary && a.accent === b.accent;

export interface BrandingForm {
  readonly leagueName: string;
  readonly colors: BrandColors;
  readonly language: AppLanguage;
}

export const brandingOf = (league: League | null): BrandingForm => ({
  leagueName: league?.name ?? '',
  colors: { ...usualColors, ...league?.colors, accent: league?.colors.accent ?? usualColors.accent },
  language: exactLanguage(league?.defaultLanguage),
});
