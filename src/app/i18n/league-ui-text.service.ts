import { Injectable } from '@angular/core';

import { leagueUiTexts, type LeagueUiTexts } from './league-ui.texts';
import { exactLanguage } from './page-language';

@Injectable({ providedIn: 'root' })
export class LeagueUiTextService {
  readonly normalizeLanguage = exactLanguage;
  readonly getTexts = (language?: string | null): LeagueUiTexts => leagueUiTexts[exactLanguage(language)];
}
