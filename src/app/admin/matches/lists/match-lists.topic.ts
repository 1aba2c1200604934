/*
 * Derives the section's match lists from the season's matches, the language and the clock, using
 * the list rules. Only two things are stored here: the window for upcoming matches and whether the
 * unscheduled list is expanded. Everything else is computed from these and the season, so the
 * lists, the hidden count and the validation queue stay in step.
 */
import { clock } from '../../../core/tools/clock';
import { computed, signal } from '@angular/core';

import { matchKeyOf } from '../../shared/matches/busy-matches';
import type { MatchesSeasonTopic } from '../matches-season.topic';
import type { MatchValidationItem } from './match-items';
import {
  buildReviewMatches,
  listOverdue,
  listPendingReschedules,
  listUnscheduled,
  listUpcoming,
} from './match-lists.rules';

/**
 * With 8 unscheduled matches the collapsed list shows 5 and the hidden count is 3. With 5 or fewer
 * nothing is hidden.
 */
const unscheduledAtFirst = 5;
export type UpcomingMatchesWindow = 3 | 7;

export type MatchListsTopic = ReturnType<typeof matchListsTopic>;

/** The section's lists of matches. */
export function matchListsTopic({ listedMatches, language }: MatchesSeasonTopic) {
  const upcomingMatchesWindow = signal<UpcomingMatchesWindow>(7);
  const unscheduledMatchesExpanded = signal(false);

  const pendingRescheduleMatches = computed(() => listPendingReschedules(listedMatches(), language()));
  const overdueScheduledMatches = computed(() => listOverdue(listedMatches(), clock.now(), language()));
  const unscheduledMatches = computed(() => listUnscheduled(listedMatches(), language()));
  const unscheduledMatchesVisibleItems = computed(() =>
    unscheduledMatchesExpanded() ? unscheduledMatches() : unscheduledMatches().slice(0, unscheduledAtFirst),
  );
  const upcomingScheduledMatches = computed(() => listUpcoming(listedMatches(), clock.now(), upcomingMatchesWindow()));

  /** A match with a reschedule request appears only once, even if it also has a result. */
  const matchValidationQueueMatches = computed((): readonly MatchValidationItem[] => {
    // Keys and not objects are compared, because both lists build their own item for the same
    // match.
    const requested = new Set(pendingRescheduleMatches().map(matchKeyOf));
    const results = buildReviewMatches(listedMatches(), ['submitted', 'conflict', 'confirmed'], language());
    // Requests come first, oldest first; the results follow in the order of the season's matches.
    return [...pendingRescheduleMatches(), ...results.filter((item) => !requested.has(matchKeyOf(item)))];
  });

  return {
    pendingRescheduleMatches,
    overdueScheduledMatches,
    unscheduledMatches,
    unscheduledMatchesVisibleItems,
    unscheduledMatchesHiddenCount: computed(
      () => unscheduledMatches().length - unscheduledMatchesVisibleItems().length,
    ),
    unscheduledMatchesExpanded: unscheduledMatchesExpanded.asReadonly(),
    toggleUnscheduledMatchesExpanded: () => unscheduledMatchesExpanded.update((expanded) => !expanded),
    upcomingScheduledMatches,
    upcomingMatchesWindow: upcomingMatchesWindow.asReadonly(),
    setUpcomingMatchesWindow: (days: UpcomingMatchesWindow) => upcomingMatchesWindow.set(days),
    matchValidationQueueMatches,
    allMatchValidationMatches: computed(() => [...matchValidationQueueMatches(), ...overdueScheduledMatches()]),
    // Collapses whatever the current state is, whereas the toggle would expand a list that is
    // already collapsed.
    collapseUnscheduledMatches: () => unscheduledMatchesExpanded.set(false),
  };
}
