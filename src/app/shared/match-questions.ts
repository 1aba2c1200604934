import { inject } from '@angular/core';

import { withPatience } from '../core/connection/patience';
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
/** A match that is stored has its success by then; what is found later is still told. */
const secondLookTakesAtMost = 3000;

/**
 * Where a match is changed in a way that is rarely meant. They ask only where there is something to ask, and whoever has
 * said yes isn't asked the same again.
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

  /** Which other matches are on the court of `match` at its hour. */
  async function readCourt(league: League, match: Match): Promise<readonly Match[]> {
    const { id, scheduledDate: day, scheduledStartTime, courtName } = match;
    if (!day || !scheduledStartTime || !courtName.trim()) return [];
    const others = (await readEngagements(league, { day })).filter((other) => other.match.id !== id);
    const { ofCourt } = clashesOf(match, others, league.structureSettings.scheduling.matchDurationMinutes);
    return ofCourt.map((other) => other.match);
  }

  const linesOf = (matches: readonly Match[], language: AppLanguage): readonly string[] =>
    matches.map((match) => {
      const [a1, a2, b1, b2] = calledNames(getMatchPlayerDisplayNames(match));
      return `${a1} / ${a2} vs ${b1} / ${b2}\n${slotLabelOf(match, language, open)}`;
    });

  /** Answers whether there was anything to tell. */
  async function tellNewcomers(
    league: League,
    stored: Match,
    known: readonly Match[],
    language: AppLanguage,
  ): Promise<boolean> {
    const found = await readCourt(league, stored);
    const newcomers = found.filter(({ id }) => !known.some((match) => match.id === id));
    if (newcomers.length === 0) return false;
    const texts = matchQuestionTexts[language];
    void dialogs.confirm({
      heading: texts.savedButTaken(stored.courtName),
      message: [texts.playsThere, ...linesOf(newcomers, language), texts.moveOne].join('\n'),
      confirm: texts.understood,
    });
    return true;
  }

  return {
    /**
     * Stores a match that is to stand where `moved` does, unless others are there and that isn't wanted. Two people may
     * give away a court in the same moment, so it is looked at again afterwards: "shared" when somebody else has come
     * there meanwhile, which the user has then been told.
     */
    async takeCourt(
      league: League,
      moved: Match,
      language: AppLanguage,
      store: () => Promise<Match>,
    ): Promise<'declined' | 'stored' | 'shared'> {
      const known = await readCourt(league, moved);
      const texts = matchQuestionTexts[language];
      const question = {
        heading: texts.courtIsTaken(moved.courtName),
        message: [texts.playsThere, ...linesOf(known, language)].join('\n'),
        confirm: texts.scheduleAnyway,
        cancel: texts.cancel,
      };
      if (known.length > 0 && !(await isSure(question))) return 'declined';
      const stored = await store();
      const isShared = await withPatience(tellNewcomers(league, stored, known, language), secondLookTakesAtMost).catch(
        () => false,
      );
      return isShared ? 'shared' : 'stored';
    },

    /** A result is of a match that has been played, or at least is played today. Answers whether to go on. */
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
