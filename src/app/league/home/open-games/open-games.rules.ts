import type { AppLanguage } from '../../../core/language/app-language';
import type { FriendlyMatch } from '../../../core/data/matches/friendly-match.record';
import { dateFormat } from '../../../core/language/date-format';
import { getLightingPeriod, type LightingPeriod } from '../../../core/tools/lighting-period.rules';
import { uniqueById } from '../../../core/tools/lists';
import { byField } from '../../../core/language/text-order';
import { dayAndTime } from '../home-cards.rules';
import type { HomePageTexts } from '../home-cards.texts';

export const openGamesPeriods = ['today', 'tomorrow', 'upcoming'] as const;
export type OpenGamesPeriod = (typeof openGamesPeriods)[number];

/** A match with a free spot, and the announcement through which the user can join. */
export interface HomeOpenGameEntry {
  readonly match: FriendlyMatch;
  readonly channelId: string;
  readonly channelTitle: string;
  readonly messageId: string;
  readonly lightingPeriod: LightingPeriod;
}

export function findOpenGames(
  matches: readonly FriendlyMatch[],
  visibleChannelIds: readonly string[],
  now: number,
): HomeOpenGameEntry[] {
  return uniqueById(matches)
    .filter(
      ({ status, participants, capacity, startsAt }) =>
        status === 'open' && participants.length < capacity && Date.parse(startsAt) >= now,
    )
    .sort(byField('startsAt'))
    .flatMap((match) => {
      const announced = match.publications.find(({ channelId }) => visibleChannelIds.includes(channelId));
      return announced ? [{ match, ...announced, lightingPeriod: getLightingPeriod(match.startsAt) }] : [];
    });
}

export function isOpenGameInPeriod(startsAt: string, period: OpenGamesPeriod, now: Date): boolean {
  const start = Date.parse(startsAt);
  const dayIn = (days: number) => new Date(now.getFullYear(), now.getMonth(), now.getDate() + days).getTime();
  switch (period) {
    case 'today':
      return start >= dayIn(0) && start < dayIn(1);
    case 'tomorrow':
      return start >= dayIn(1) && start < dayIn(2);
    case 'upcoming':
      return start >= dayIn(2);
  }
}

/** "Hoje", "Amanhã" or the weekday, with the date and the time. */
export function openGameTime(startsAt: string, now: Date, language: AppLanguage, texts: HomePageTexts): string {
  const start = new Date(startsAt);
  const day = isOpenGameInPeriod(startsAt, 'today', now)
    ? texts.periods.today
    : isOpenGameInPeriod(startsAt, 'tomorrow', now)
      ? texts.periods.tomorrow
      : dateFormat(language, { weekday: 'long' }).format(start);
  return `${day}, ${dateFormat(language, dayAndTime).format(start)}`;
}
