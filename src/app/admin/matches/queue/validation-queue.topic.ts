import { computed, DOCUMENT, inject, signal } from '@angular/core';

import { normalizeMatchValidationSearchTerm } from '../../shared/matches/match-labels.rules';
import { requestedQueueFilter } from '../../shared/matches/requested-queue-filter';
import { injectResultApprovals } from '../../shared/matches/result-approvals';
import type { MatchValidationItem } from '../lists/match-items';
import type { MatchListsTopic } from '../lists/match-lists.topic';
import type { MatchesSeasonTopic } from '../matches-season.topic';
import {
  defaultSort,
  filterOptions,
  getMatchValidationSearchBlob,
  isInFilter,
  matchValidationFilters,
  matchValidationSorts,
  nextSort,
  sortMatchValidationItems,
  type MatchValidationFilter,
} from './validation-queue.rules';

export type QueueTopic = ReturnType<typeof queueTopic>;

/** The queue of matches that need an admin, with its filters and sorting. */
export function queueTopic({ activeSeasonDivisions }: MatchesSeasonTopic, lists: MatchListsTopic) {
  const { defaultView } = inject(DOCUMENT);
  const startSort = () => defaultSort(defaultView?.matchMedia('(max-width: 720px)').matches ?? false);

  const selectedMatchValidationFilter = signal<MatchValidationFilter>('all');
  const selectedMatchValidationDivisionId = signal('all');
  const matchValidationSearchTerm = signal('');
  const selectedMatchValidationSort = signal(startSort());
  const selectedMatchValidationDetail = signal<MatchValidationItem | undefined>(undefined);

  const searched = computed(() =>
    lists.allMatchValidationMatches().map((item) => ({ item, words: getMatchValidationSearchBlob(item) })),
  );
  const scopedMatchValidationQueueMatches = computed(() => {
    const [divisionId, term] = [
      selectedMatchValidationDivisionId(),
      normalizeMatchValidationSearchTerm(matchValidationSearchTerm()),
    ];
    return searched()
      .filter(({ item, words }) => (divisionId === 'all' || item.divisionId === divisionId) && words.includes(term))
      .map(({ item }) => item);
  });
  const inFilter = (filter: MatchValidationFilter) =>
    scopedMatchValidationQueueMatches().filter((item) => isInFilter(item, filter));

  const matchValidationDivisionFilterOptions = computed(() => {
    const isOverdue = selectedMatchValidationFilter() === 'overdue';
    const items = isOverdue ? lists.overdueScheduledMatches() : lists.allMatchValidationMatches();
    const divisions = new Set(activeSeasonDivisions().map(({ id }) => id));
    const options = filterOptions(items, ({ divisionId, divisionName }) => ({ id: divisionId, name: divisionName }));
    return options.filter(({ id }) => divisions.has(id));
  });

  /** Keeps the selected division in the options, even if it has no matches left. */
  const divisionChoices = computed(() => {
    const [options, chosenId] = [matchValidationDivisionFilterOptions(), selectedMatchValidationDivisionId()];
    const chosen = activeSeasonDivisions().find(({ id }) => id === chosenId);
    return chosen && !options.some(({ id }) => id === chosenId) ? [...options, chosen] : options;
  });

  function clearMatchValidationSecondaryFilters(): void {
    selectedMatchValidationDivisionId.set('all');
    matchValidationSearchTerm.set('');
  }

  function startWith(filter: MatchValidationFilter): void {
    selectedMatchValidationFilter.set(filter);
    clearMatchValidationSecondaryFilters();
    selectedMatchValidationDetail.set(undefined);
  }

  function applyRequestedValidationFilterFromSummary(): void {
    const requested = requestedQueueFilter.take();
    const filter = matchValidationFilters.find((known) => known !== 'all' && known === requested);
    if (filter) startWith(filter);
  }
  applyRequestedValidationFilterFromSummary();

  return {
    selectedMatchValidationFilter: selectedMatchValidationFilter.asReadonly(),
    selectedMatchValidationDivisionId: selectedMatchValidationDivisionId.asReadonly(),
    matchValidationSearchTerm: matchValidationSearchTerm.asReadonly(),
    selectedMatchValidationSort: selectedMatchValidationSort.asReadonly(),
    selectedMatchValidationDetail: selectedMatchValidationDetail.asReadonly(),

    filteredMatchValidationQueueMatches: computed(() =>
      sortMatchValidationItems(inFilter(selectedMatchValidationFilter()), selectedMatchValidationSort()),
    ),
    matchValidationFilterCounts: computed(() =>
      matchValidationFilters.map((filter) => ({ filter, count: inFilter(filter).length })),
    ),
    divisionChoices,
    matchValidationSecondaryFiltersActive: computed(
      () =>
        selectedMatchValidationDivisionId() !== 'all' ||
        normalizeMatchValidationSearchTerm(matchValidationSearchTerm()) !== '',
    ),

    approvalsOf: injectResultApprovals(),
    selectMatchValidationFilter: (filter: MatchValidationFilter) => selectedMatchValidationFilter.set(filter),
    selectMatchValidationDivisionFilter: (divisionId: string) =>
      selectedMatchValidationDivisionId.set(divisionId || 'all'),
    updateMatchValidationSearch: (typed: string) => matchValidationSearchTerm.set(typed),
    clearMatchValidationSecondaryFilters,
    selectMatchValidationSort(wanted: string): void {
      const sort = matchValidationSorts.find((known) => known === wanted);
      if (sort) selectedMatchValidationSort.set(sort);
    },
    cycleMobileMatchValidationSort: () => selectedMatchValidationSort.update(nextSort),
    openMatchValidationDetails: (item: MatchValidationItem) => selectedMatchValidationDetail.set(item),
    closeMatchValidationDetails: () => selectedMatchValidationDetail.set(undefined),

    resetQueue(): void {
      startWith('all');
      selectedMatchValidationSort.set(startSort());
    },
  };
}
