import type { TrainingGroup } from '../../core/data/training/training-group.record';
import type { AppLanguage } from '../../core/language/app-language';
import { adminTrainingTexts } from './training-section.texts';

type Lessons = TrainingGroup['weeklySlots'];

export const scheduleIn = (language: AppLanguage, lessons: Lessons): string =>
  lessons
    .map(({ weekday, startTime }) => `${adminTrainingTexts[language].weekdays[weekday]} · ${startTime}`)
    .join(' / ');

const languages = Object.keys(adminTrainingTexts) as readonly AppLanguage[];

/**
 * Most classes are named by the weekday and time of their first lesson, or of all, in the language of their author.
 * Translates such names. `lesson` is the one that is shown, if it is a single one: it is called by its own time.
 */
export function nameOfClass(
  { name, weeklySlots }: Pick<TrainingGroup, 'name' | 'weeklySlots'>,
  language: AppLanguage,
  lesson?: Lessons[number],
): string {
  const naming = [weeklySlots, weeklySlots.slice(0, 1)].find((lessons) =>
    languages.some((other) => scheduleIn(other, lessons) === name),
  );
  return naming ? scheduleIn(language, lesson ? [lesson] : naming) : name;
}
