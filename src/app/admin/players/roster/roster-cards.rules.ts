import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { Division } from '../../../core/data/competition/division.record';
import { takesPlace } from '../../../core/data/competition/taken-places.rules';
import { searchKey } from '../../../core/names/text-keys';

/** A division in the roster. A "Sub" counts as a player, a disabled player doesn't. */
export interface DivisionRosterCard {
  readonly id: string;
  readonly name: string;
  readonly order: number;
  readonly members: readonly DivisionMember[];
  readonly playerCount: number;
  readonly maxPlayers: number;
  readonly freeSlots: number;
  readonly overCapacity: number;
  readonly isFull: boolean;
  readonly isOverCapacity: boolean;
  /** Whether the players are loaded. Until then, the numbers are wrong. */
  readonly isLoaded: boolean;
}

export function divisionRosterCard(
  division: Division,
  places: readonly DivisionMember[],
  isLoaded = true,
): DivisionRosterCard {
  const members = places.filter(({ leagueStatus }) => leagueStatus === 'active');
  const { id, name, order, maxPlayers = 8 } = division;
  const playerCount = members.filter(takesPlace).length;
  const free = maxPlayers - playerCount;
  return {
    id,
    name,
    order,
    members,
    playerCount,
    maxPlayers,
    freeSlots: Math.max(0, free),
    overCapacity: Math.max(0, -free),
    isFull: free === 0,
    isOverCapacity: free < 0,
    isLoaded,
  };
}

export const divisionRosterFilters = ['all', 'available', 'full', 'over_capacity'] as const;
export type DivisionRosterFilter = (typeof divisionRosterFilters)[number];

export const matchesDivisionRosterFilter = (
  { isLoaded, freeSlots, isFull, isOverCapacity }: DivisionRosterCard,
  filter: DivisionRosterFilter,
): boolean =>
  filter === 'all' || (isLoaded && { available: freeSlots > 0, full: isFull, over_capacity: isOverCapacity }[filter]);

interface Searchable {
  readonly displayName: string;
  readonly nickname?: string;
  readonly email?: string;
}

/** The text in which a search looks for a player, without accents, upper case and punctuation. */
export const playerSearchBlob = ({ displayName, nickname, email }: Searchable): string =>
  searchKey([displayName, nickname, email].filter(Boolean).join(' '));
