import { naturalOrder } from '../../../core/language/text-order';
import { normalizeMatchValidationSearchTerm } from '../../shared/matches/match-labels.rules';
import type { MatchListFilterOption, MatchValidationItem } from '../lists/match-items';
import { byDivisionName, byRoundName, inOrderOf } from '../lists/match-lists.rules';

export const matchValidationFilters = ['all', 'pending', 'conflict', 'overdue'] as const;
export type MatchValidationFilter = (typeof matchValidationFilters)[number];

/** The sort options, in the order of the menu. */
export const matchValidationSorts = ['priority', 'oldest', 'newest', 'division'] as const;
export type MatchValidationSort = (typeof matchValidationSorts)[number];

/** On a phone, each tap on the sort button selects the next of these options. */
const sortsInTurn: readonly MatchValidationSort[] = ['newest', 'oldest', 'division', 'priority'];
export const nextSort = (sort: MatchValidationSort): MatchValidationSort =>
  sortsInTurn[(sortsInTurn.indexOf(sort) + 1) % sortsInTurn.length] ?? 'newest';

/** On a phone the newest results come first, on a desktop the most urgent matches. */
export const defaultSort = (isNarrow: boolean): MatchValidationSort => (isNarrow ? 'newest' : 'priority');

/** All texts of an item, for the search. */
export function getMatchValidationSearchBlob(item: MatchValidationItem): string {
  const { divisionName, roundName, courtName, playersLabel, statusLabel } = item;
  const place = [divisionName, roundName, courtName, playersLabel];
  const words =
    item.status === 'overdue'
      ? [...place, statusLabel, item.currentSlotLabel]
      : item.status === 'reschedule'
        ? [...place, statusLabel, item.currentSlotLabel, item.requestedByName, item.reason]
        : [
            ...place,
            item.scoreLabel,
            statusLabel,
            item.submittedByName,
            item.confirmedByName,
            item.finalizedByName,
            item.conflictMarkedByName,
            item.conflictReason,
          ];
  return normalizeMatchValidationSearchTerm(words.filter(Boolean).join(' '));
}

export const isInFilter = ({ status }: MatchValidationItem, filter: MatchValidationFilter): boolean =>
  ({
    all: true,
    pending: status === 'submitted' || status === 'reschedule',
    conflict: status === 'conflict',
    overdue: status === 'overdue',
  })[filter];

const priorities: Record<MatchValidationItem['status'], number> = {
  reschedule: 0,
  overdue: 1,
  conflict: 1,
  submitted: 2,
  confirmed: 3,
};

function actionTimestamp(item: MatchValidationItem): string | undefined {
  switch (item.status) {
    case 'overdue':
      return item.overdueSince;
    case 'reschedule':
      return item.requestedAt;
    case 'conflict':
      return item.conflictMarkedAt || item.submittedAt || item.confirmedAt;
    case 'confirmed':
      return item.confirmedAt || item.submittedAt;
    case 'submitted':
      return item.submittedAt;
  }
}

interface Dated {
  readonly item: MatchValidationItem;
  /** The time by which the item is sorted; 0 if unknown. */
  readonly time: number;
}

/** Returns a comparison by time. Items without a time come last in both directions. */
const byTime =
  (direction: 1 | -1) =>
  (a: Dated, b: Dated): number =>
    a.time && b.time ? direction * (a.time - b.time) : Number(!a.time) - Number(!b.time);
const byPriority = (a: Dated, b: Dated): number => priorities[a.item.status] - priorities[b.item.status];
const byPlace = (a: Dated, b: Dated): number =>
  inOrderOf(byDivisionName, byRoundName, (x, y) => naturalOrder(x.courtName, y.courtName))(a.item, b.item);

/** Requests for another date stay above the newest results, and the player who has waited longest comes first. */
const byRequest = (a: Dated, b: Dated): number => {
  const isRequest = ({ item }: Dated) => item.status === 'reschedule';
  return Number(isRequest(b)) - Number(isRequest(a)) || (isRequest(a) ? byTime(1)(a, b) : 0);
};

const orders: Record<MatchValidationSort, (a: Dated, b: Dated) => number> = {
  priority: inOrderOf(byPriority, byTime(1), byPlace),
  oldest: inOrderOf(byTime(1), byPriority, byPlace),
  newest: inOrderOf(byRequest, byTime(-1), byPriority, byPlace),
  division: inOrderOf(byPlace, byPriority, byTime(1)),
};

export const sortMatchValidationItems = <Item extends MatchValidationItem>(
  items: readonly Item[],
  sort: MatchValidationSort,
): Item[] =>
  items
    .map((item) => ({ item, time: Date.parse(actionTimestamp(item) ?? '') || 0 }))
    .sort(orders[sort])
    .map(({ item }) => item);

/** One option for each id, sorted by name, with the number of its items. */
export function filterOptions<Item>(
  items: readonly Item[],
  keyOf: (item: Item) => { readonly id: string; readonly name: string },
): MatchListFilterOption[] {
  const options = new Map<string, MatchListFilterOption>();
  for (const { id, name } of items.map(keyOf)) {
    options.set(id, { id, name, count: (options.get(id)?.count ?? 0) + 1 });
  }
  return [...options.values()].sort((a, b) => naturalOrder(a.name, b.name));
}
