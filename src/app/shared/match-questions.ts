import { inject } from '@angular/core';

import type { League } from '../core/data/leagues/league.record';
import type { Match } from '../core/data/matches/match.record';
import type { AppLanguage } from '../core/language/app-language';
import { calledNames } from '../core/names/called-names.rules';
import { getMatchPlayerDisplayNames } from '../core/names/match-player-name.rules';
import { localDate } from '../core/tools/calendar.rules';
import { injectClubEngagements } from '../domain/matches/club-engagements';
import { clashesOf } from '../domain/matches/engagements.rules';
import { slotLabelOf } from '../domain/matches/match-words.rules';
import { DialogsService, type Question } from './dialogs.service';
import { matchQuestionTexts } from './match-questions.texts';

const open = { date: '', time: '' };

/**
 * Before a match is changed in a way that is rarely meant. Each answers whether to go on, and asks only where there is
 * something to ask; whoever has said yes isn't asked the same again.
 */
export function injectMatchQuestions() {
  const dialogs = inject(DialogsService);
  const readEngagements = injectClubEngagements();
  const agreed = new Set<string>();

  async function isSure(question: Question): Promise<boolean> {
    const key = `${question.heading} ${question.message}`;
    if (!agreed.has(key) && (await dialogs.confirm(question))) agreed.add(key);
    return agreed.has(key);
  }

  return {
    /** `moved` stands where it would be. */
    async mayTakeCourt(league: League, moved: Match, language: AppLanguage): Promise<boolean> {
      const { scheduledDate: day, scheduledStartTime, courtName } = moved;
      if (!day || !scheduledStartTime || !courtName.trim()) return true;
      const others = (await readEngagements(league, { day })).filter(({ match }) => match.id !== moved.id);
      const { ofCourt } = clashesOf(moved, others, league.structureSettings.scheduling.matchDurationMinutes);
      if (ofCourt.length === 0) return true;
      const texts = matchQuestionTexts[language];
      const matches = ofCourt.map(({ match }) => {
        const [a1, a2, b1, b2] = calledNames(getMatchPlayerDisplayNames(match));
        return `${a1} / ${a2} vs ${b1} / ${b2}\n${slotLabelOf(match, language, open)}`;
      });
      return isSure({
        heading: texts.courtIsTaken(courtName),
        message: [texts.playsThere, ...matches].join('\n'),
        confirm: texts.scheduleAnyway,
        cancel: texts.cancel,
      });
    },

    /** A result is of a match that has been played, or at least is played today. */
    async mayHaveResult(match: Match, language: AppLanguage): Promise<boolean> {
      if (!match.scheduledDate || match.scheduledDate <= localDate()) return true;
      const texts = matchQuestionTexts[language];
      return isSure({
        heading: texts.isOfThisMatch,
        message: texts.playedOn(slotLabelOf(match, language, open)),
        confirm: texts.sendAnyway,
        cancel: texts.cancel,
      });
    },
  };
}
