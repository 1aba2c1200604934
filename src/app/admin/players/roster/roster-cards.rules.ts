import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { Division } from '../../../core/data/competition/division.record';
import { foldText } from '../../../core/names/text-keys';

/** A division as the roster shows it. A "Sub" fills a place like everybody else. */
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
  /** False while its players are on their way: its numbers say nothing then. */
  readonly isLoaded: boolean;
}

export function divisionRosterCard(
  division: Division,
  everybody: readonly DivisionMember[],
  isLoaded = true,
): DivisionRosterCard {
  const members = everybody.filter(({ leagueStatus }) => leagueStatus === 'active');
  const { id, name, order, maxPlayers = 8 } = division;
  const free = maxPlayers - members.length;
  return {
    id,
    name,
    order,
    members,
    playerCount: members.length,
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

export function matchesDivisionRosterFilter(card: DivisionRosterCard, filter: DivisionRosterFilter): boolean {
  if (filter === 'all') return true;
  if (!card.isLoaded) return false;
  if (filter === 'available') return card.freeSlots > 0;
  return filter === 'full' ? card.isFull : card.isOverCapacity;
}

interface Searchable {
  readonly displayName: string;
  readonly nickname?: string;
  readonly email?: string;
}

/** By what somebody is found, whatever the accents, the case and the blanks between the words. */
export const playerSearchBlob = ({ displayName, nickname, email }: Searchable): string =>
  foldText([displayName, nickname, email].filter(Boolean).join(' '));
