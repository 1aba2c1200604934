import { effect, inject, Injectable } from '@angular/core';

import { adjustColor, defaultPrimary, hexToRgb } from './colour.rules';
import { LeagueContextService } from './league-context.service';

const defaultSecondary = '#5260ff';
const defaultAccent = '#f4b400';

/** Applies the colours of the selected league to the app. */
@Injectable({ providedIn: 'root' })
export class LeagueBrandingService {
  constructor() {
    const { selectedLeague } = inject(LeagueContextService);
    effect(() => {
      const colors = selectedLeague()?.colors;
      this.applyBranding(
        colors?.primary || defaultPrimary,
        colors?.secondary || defaultSecondary,
        colors?.accent || defaultAccent,
      );
    });
  }

  applyBranding(primary: string, secondary: string, accent: string): void {
    const variables = {
      '--app-league-primary': primary,
      '--app-league-secondary': secondary,
      '--app-league-accent': accent,
      '--ion-color-primary': primary,
      '--ion-color-primary-rgb': hexToRgb(primary),
      '--ion-color-primary-contrast': '#ffffff',
      '--ion-color-primary-contrast-rgb': '255,255,255',
      '--ion-color-primary-shade': adjustColor(primary, -12),
      '--ion-color-primary-tint': adjustColor(primary, 18),
    };
    // Users type the colours: `setProperty` prevents CSS injection.
    for (const [name, value] of Object.entries(variables)) document.documentElement.style.setProperty(name, value);
  }
}
