import { Injectable } from '@angular/core';

import { homeTexts, type HomeTexts } from './home.texts';
import { exactLanguage } from './page-language';
import { profileTexts, type ProfileTexts } from './profile.texts';

@Injectable({ providedIn: 'root' })
export class PlayerUiTextService {
  readonly normalizeLanguage = exactLanguage;
  readonly getHomeTexts = (language?: string | null): HomeTexts => homeTexts[exactLanguage(language)]; // no page calls this
  readonly getProfileTexts = (language?: string | null): ProfileTexts => profileTexts[exactLanguage(language)];
}
