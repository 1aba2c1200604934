export const seasonStatuses = ['draft', 'active', 'closed'] as const;
export type SeasonStatus = (typeof seasonStatuses)[number];

export interface Season {
  readonly id: string;
  readonly leagueId: string;
  readonly name: string;
  readonly status: SeasonStatus;
  readonly startDate: string;
  readonly endDate?: string;
  readonly createdAt: string;
  readonly rosterLockedAt?: string;
  readonly rosterLockedByUserId?: string;
  readonly rosterLockedByName?: string;
}
