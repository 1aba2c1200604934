import { translateCourtLabel } from '../../../core/language/competition-label.rules';
import type { AppLanguage } from '../../../core/language/app-language';
import type { Match } from '../../../core/data/matches/match.record';
import { slotLabelOf } from '../../matches/match-words.rules';
import { workflowTexts } from './workflow.texts';

/** The date, time and court as the card of a message shows them. */
export const currentSlotLabel = (language: AppLanguage, match: Match): string =>
  [
    slotLabelOf(match, language, workflowTexts[language].openSlot),
    translateCourtLabel(match.courtName.trim(), language),
  ]
    .filter(Boolean)
    .join(' · ');
